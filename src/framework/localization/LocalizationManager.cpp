#include "framework/localization/LocalizationManager.h"

#include "engine/core/Format.h"
#include "engine/ui/Label.h"

namespace game {

static constexpr auto CHANNEL = LocalizationConstants::LOCALIZATION_LOG_CHANNEL;

Task<LocalizationFile> FileManagerFilesLoader::LoadFile(std::string fileUri, CancellationToken token) {
    if (!co_await fileManager_->Exists(fileUri, token)) {
        Debug::LogError("Cannot load file " + fileUri + " because it does not exist", CHANNEL);
        co_return LocalizationFile();
    }
    auto file = co_await fileManager_->Read<LocalizationFile>(fileUri, token);
    co_return std::move(file.Data);
}

LocalizationManager::LocalizationManager(std::shared_ptr<ILocalizationFilesLoader> filesLoader,
                                         Languages startingLanguage, bool useMissingLogPrefix,
                                         Languages fallbackLanguage)
    : filesLoader_(std::move(filesLoader)),
      useMissingLogPrefix_(useMissingLogPrefix),
      currentLanguage_(startingLanguage) {
    FallbackLanguage = fallbackLanguage;
    Debug::Log("Initialized on " + EnumName(startingLanguage), CHANNEL);
    Label::SetLanguage(EnumName(startingLanguage));
}

void LocalizationManager::SetLanguage(Languages language, std::optional<Languages> standIn) {
    currentLanguage_ = language;
    standIn_ = standIn;
    Debug::Log("Language changed to " + EnumName(language), CHANNEL);
    Label::SetLanguage(EnumName(TextLanguage()));
    OnLanguageChanged.Notify(language);
}

Task<> LocalizationManager::LoadFile(Languages language, std::string fileUri, CancellationToken token) {
    const LocalizationFile file = co_await filesLoader_->LoadFile(fileUri, token);
    Debug::Log(Format("Localization file loaded {0} for language {1}", fileUri, EnumName(language)), CHANNEL);
    AddFile(language, file);
}

void LocalizationManager::AddFile(Languages language, const LocalizationFile& file) {
    if (file.entries.IsEmpty()) return;
    auto& entries = files_[language].entries;
    for (const auto& [key, text] : file.entries) {
        if (!entries.Contains(key)) entries.Set(key, text);
    }
}

std::optional<std::string> LocalizationManager::TryGetLocalizedTextForLanguage(std::string_view entryName,
                                                                               Languages language) const {
    const LocalizationFile* const file = files_.Find(language);
    const std::string* const text = file ? file->entries.Find(entryName) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

std::optional<std::string> LocalizationManager::TryGetLocalizedText(std::string_view entryName) const {
    auto text = TryGetLocalizedTextForLanguage(entryName, currentLanguage_);
    return text || !standIn_ ? text : TryGetLocalizedTextForLanguage(entryName, *standIn_);
}

std::string LocalizationManager::GetLocalizedTextForLanguage(std::string_view entryName, Languages language) const {
    if (auto text = TryGetLocalizedTextForLanguage(entryName, language)) return *std::move(text);
    throw std::runtime_error(
        files_.Contains(language)
            ? Format("The file for {0} does not contain an entry for {1}", EnumName(language), entryName)
            : Format("No localization file loaded for language: {0}", EnumName(language)));
}

}  // namespace game
