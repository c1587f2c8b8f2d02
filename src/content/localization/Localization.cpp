#include "content/localization/Localization.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>

#include "content/ApplicationSettings.h"
#include "content/assets/ContentPicture.h"
#include "content/assets/LaterTries.h"
#include "content/data/ContentModule.h"
#include "framework/TextCase.h"
#include "framework/localization/ToLocalized.h"

namespace game {

REGISTER_COMPONENT(LocalizationManagerInitializer)
REGISTER_COMPONENT(LocalizedImage)
REGISTER_COMPONENT(DisableForLanguage)

static constexpr auto CHANNEL = LocalizationConstants::LOCALIZATION_LOG_CHANNEL;

// ---- LocalizationDirectory

const LocalizationData* LocalizationDirectory::GetLocalizationData(Languages language) const {
    const std::string name = EnumName(language);
    const auto found = std::find_if(localizations.begin(), localizations.end(),
                                    [&](const auto& data) { return data.language == name; });
    return found == localizations.end() ? nullptr : &*found;
}

const LocalizationData* LocalizationDirectory::GetLocalizationDataByCode(const std::string& code) const {
    // Some systems write "pt_BR", others "pt-BR".
    const auto isSame = [&](std::string known) {
        std::ranges::replace(known, '-', '_');
        return EqualsIgnoringCase(known, boost::replace_all_copy(code, "-", "_"));
    };
    const auto found = std::find_if(localizations.begin(), localizations.end(),
                                    [&](const auto& data) { return std::ranges::any_of(data.codes, isSame); });
    return found == localizations.end() ? nullptr : &*found;
}

// ---- LocalizationManagerInitializer

Task<> LocalizationManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto directory = co_await LoadDataFile<LocalizationDirectory, "LocalizationFilePath">(token);
    if (token.IsCancelled()) co_return;
    Locator::Register(std::make_shared<LocalizationDirectory>(*directory));

    auto& settings = Model<SettingsModel>();
    const Languages language = LocalizationUtilities::GetLanguage(
        settings.IsDefaultLanguage ? SettingsModel::DEFAULT_LANGUAGE_VALUE : settings.Language.Value());
    settings.Language = static_cast<int64_t>(language);
    const auto loader = std::make_shared<FileManagerFilesLoader>(Locator::Get<IFileManager>());
    localizationManager_ = std::make_shared<LocalizationManager>(
        loader, language, !Locator::Get<ApplicationSettings>()->IsMissingLocPrefixDisabled, Languages::en_US);
    if (language != Languages::en_US) {
        co_await LocalizationUtilities::UpdateLocalizationMap(Languages::en_US, localizationManager_, token);
    }
    const auto missing = co_await LocalizationUtilities::TakeLanguage(language, localizationManager_, token);
    if (token.IsCancelled()) {
        Locator::Unregister<LocalizationDirectory>();
        co_return;
    }
    listening_ = settings.Language.Subscribe([this](int64_t chosen) {
        ChangeLanguage(LocalizationUtilities::GetLanguage(chosen), changing_.Renew()).Forget();
    });
    Locator::Register<ILocalizationManager>(localizationManager_);
    WaitForTexts(language, missing, changing_.Renew()).Forget();
}

Task<> LocalizationManagerInitializer::ChangeLanguage(Languages language, CancellationToken token) {
    const auto missing = co_await LocalizationUtilities::TakeLanguage(language, localizationManager_, token);
    co_await WaitForTexts(language, missing, token);
}

Task<> LocalizationManagerInitializer::WaitForTexts(Languages language, std::set<std::string> missing,
                                                    CancellationToken token) {
    for (LaterTries tries; !missing.empty() && !token.IsCancelled();) {
        co_await tries.Next(missing);
        if (token.IsCancelled()) co_return;
        missing = co_await LocalizationUtilities::UpdateLocalizationMap(language, localizationManager_, token);
        if (missing.empty() && !token.IsCancelled()) localizationManager_->SetLanguage(language);
    }
}

void LocalizationManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    changing_.Cancel();
    listening_.Disconnect();
    localizationManager_->Shutdown();
    Locator::Unregister<ILocalizationManager>();
    Locator::Unregister<LocalizationDirectory>();
}

// ---- LocalizationUtilities

Languages LocalizationUtilities::GetLanguage(int64_t language) {
    if (language != SettingsModel::DEFAULT_LANGUAGE_VALUE) return static_cast<Languages>(language);
    // "pt_BR" or "pt-BR" first, then "pt".
    const std::string code = Device().Language;
    const auto directory = Locator::Get<LocalizationDirectory>();
    const LocalizationData* data = directory->GetLocalizationDataByCode(code);
    if (!data) data = directory->GetLocalizationDataByCode(code.substr(0, code.find_first_of("_-")));
    const auto preferred = data ? EnumFromName<Languages>(data->language) : std::nullopt;
    if (!preferred) {
        Debug::LogError(Format("Failed to parse varnet language code {0}. Defaulting to {1}", code, "en_US"), CHANNEL);
        return Languages::en_US;
    }
    Debug::Log("Using Varnet preferred language: " + data->language + ". Parsed from code: " + code, CHANNEL);
    return *preferred;
}

std::string LocalizationUtilities::ToLocalizedAssetTRN(const std::string& key) {
    try {
        const auto manager = Locator::Get<ILocalizationManager>();
        if (const auto trn = manager->TryGetLocalizedText(key)) return *trn;
        Debug::LogError(Format("Could not find localized asset for key: {0}. Using fallback language ({1}) instead.",
                               key, EnumName(manager->FallbackLanguage)),
                        DebugChannels::APP_LIFE_CYCLE);
        return manager->GetLocalizedTextForLanguage(key, manager->FallbackLanguage);
    } catch (const std::exception& error) {
        Debug::LogException(error, CHANNEL);
        return "";
    }
}

std::string LocalizationUtilities::ToLocalizedWithPronouns(const std::string& key) {
    return GetPronounReplacement(ToLocalized(key));
}

std::string LocalizationUtilities::GetPronounReplacement(const std::string& localizedText) {
    // A mark is {X("one", "two")}, on one line.
    constexpr std::string_view CLOSING = ")}";
    const std::string_view all = localizedText;
    const auto next = [all](std::string_view what, size_t from) { return std::min(all.find(what, from), all.size()); };
    try {
        std::string text;
        size_t done = 0, end = 0, lineEnd = 0;
        for (size_t start = next("{", 0); start + 3 < all.size(); start = next("{", start + 1)) {
            if (all[start + 1] < 'A' || all[start + 1] > 'Z' || all[start + 2] != '(') continue;
            const size_t inside = start + 3;
            if (end < inside) end = next(CLOSING, inside);
            if (lineEnd < inside) lineEnd = next("\n", inside);
            if (end == all.size()) break;
            if (end > lineEnd) continue;
            std::vector<std::string> arguments;
            const std::string_view inner = all.substr(inside, end - inside);
            for (size_t open = inner.find('"'), close; open != inner.npos; open = inner.find('"', close + 1)) {
                close = inner.find('"', open + 1);
                if (close == inner.npos) break;
                arguments.emplace_back(inner.substr(open + 1, close - open - 1));
            }
            text.append(all.substr(done, start - done));
            text += Locator::Get<IStoryFunctions>()->Evaluate(std::string(all.substr(start + 1, 1)), arguments);
            done = end + CLOSING.size();
            start = done - 1;
        }
        return text.append(all.substr(done));
    } catch (const std::exception& error) {
        Debug::LogException(error, CHANNEL);
        return localizedText;
    }
}

Task<std::set<std::string>> LocalizationUtilities::UpdateLocalizationMap(
    Languages language, std::shared_ptr<ILocalizationManager> localizationManager, CancellationToken token) {
    std::set<std::string> missing;
    const auto* const data = Locator::Get<LocalizationDirectory>()->GetLocalizationData(language);
    if (!data) co_return missing;
    const auto assets = Locator::Get<IAssetManager>();
    std::vector<std::pair<std::string, Task<std::shared_ptr<const LocalizationFile>>>> loads;
    for (const auto& [trn, asset] : assets->GetAssetsDataWithTRNSegment("localization", ".json")) {
        if (ToLower(asset->Path).find(ToLower(data->folder)) == std::string::npos) continue;
        loads.emplace_back(trn, assets->GetAsset<LocalizationFile>(trn, token));
    }
    // In the catalogue's order, so that the same file wins every time.
    for (const auto& [trn, load] : loads) {
        const auto file = co_await load;
        if (token.IsCancelled()) break;
        if (file) localizationManager->AddFile(language, *file);
        // Waiting does not mend a damaged file. A web page cannot tell whether a file is damaged or missing.
        if (!file && (IsAllContentShipped() || !assets->AssetExists(trn))) missing.insert(trn);
    }
    co_return missing;
}

Task<std::set<std::string>> LocalizationUtilities::TakeLanguage(
    Languages language, std::shared_ptr<ILocalizationManager> localizationManager, CancellationToken token) {
    const auto missing = co_await UpdateLocalizationMap(language, localizationManager, token);
    const bool isWhole = missing.empty() && Locator::Get<LocalizationDirectory>()->GetLocalizationData(language);
    const auto standIn = isWhole ? std::nullopt : std::optional(localizationManager->FallbackLanguage);
    if (!token.IsCancelled()) localizationManager->SetLanguage(language, standIn);
    co_return missing;
}

// ---- components

void LocalizedImage::OnCreate() {
    const auto show = [this](auto&&...) {
        ShowPicture(Object().Get<Image>(), LocalizationUtilities::ToLocalizedAssetTRN(entryName)).Forget();
    };
    listening_ = Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe(show);
    show();
}

void DisableForLanguage::OnCreate() {
    const auto manager = Locator::Get<ILocalizationManager>();
    const auto apply = [this](Languages current) { Object().SetActive(current != language); };
    listening_ = manager->OnLanguageChanged.Subscribe(apply);
    apply(manager->CurrentLanguage());
}

}  // namespace game
