#include "story/playing/InkUtils.h"

#include <boost/algorithm/string.hpp>
#include <filesystem>

#include "content/assets/IAssetManager.h"
#include "content/data/DataManager.h"
#include "content/data/GameManifest.h"
#include "content/records/InteractiveFictionConfig.h"
#include "content/records/Scene.h"
#include "engine/core/Loop.h"
#include "engine/core/Pattern.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "framework/IsBlank.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"

namespace game {
namespace {

constexpr auto CHANNEL = "Ink";

/** Texts by the names that stand after INCLUDE. */
struct InkIncludes {
    std::shared_ptr<const std::map<std::string, std::string>> Texts =
        std::make_shared<std::map<std::string, std::string>>();
};

/** The latest story: whoever comes back from the menu finds it ready. */
struct CompiledStory {
    std::string Text;
    InkIncludes Includes;
    std::shared_ptr<const ink::Program> Program;
};

class IncludeHandler : public ink::IncludeHandler {
  public:
    explicit IncludeHandler(const std::map<std::string, std::string>& texts) : texts_(texts) {}
    std::string Load(const std::string& name) override {
        const auto found = texts_.find(boost::to_lower_copy(name));
        if (found != texts_.end()) return found->second;
        Debug::LogError("Could not get ink include item for file name " + name + ".", "FileSystem");
        return "";
    }

  private:
    const std::map<std::string, std::string>& texts_;
};

bool FailedWithoutAnswer(const Task<std::shared_ptr<const std::string>>& loading) {
    try {
        loading.Result();
    } catch (const HttpError&) {
        return true;
    } catch (const std::exception&) {
    }
    return false;
}

/** Without this text there is no story: while the connection is lost, this tries again, for ten minutes at most. */
Task<std::string> LoadText(std::string trn, bool again, CancellationToken token) {
    constexpr double secondsBetweenTries = 2, longest = 600;
    const auto flags = LoadAssetFlags::TryToLoad | LoadAssetFlags::LazyLoad |
                       (again ? LoadAssetFlags::ForceReload : LoadAssetFlags::None);
    for (const double began = Time::Now();;) {
        const auto loading = Locator::Get<IAssetManager>()->GetAsset<std::string>(trn, token, flags);
        co_await loading.End();
        token.ThrowIfCancelled();
        if (!loading.Failed() && loading.Result()) co_return *loading.Result();
        if (!FailedWithoutAnswer(loading) || Time::Now() - began > longest) {
            throw std::runtime_error("The story's text " + trn + " cannot be loaded");
        }
        co_await WaitDelay(secondsBetweenTries, token);
    }
}

/** The scene's file in this language; other names stand for files themselves. */
std::string FileOf(const std::string& name, Languages language) {
    const auto data = Locator::Get<IDataManager>();
    if (!data->ContainsTRN<Scene>(name)) return name;
    return SceneExtensions::GetInkFileTRN(*data->GetByTRN<Scene>(name), language);
}

Languages PlayersLanguage() { return Locator::Get<ILocalizationManager>()->CurrentLanguage(); }

/** The player's language, or the one that every story has, if only its files can be had now. */
Task<Languages> LanguageToTell(std::vector<std::string> names, CancellationToken token) {
    const auto assets = Locator::Get<IAssetManager>();
    const auto missingIn = [&](Languages language) {
        std::vector<std::string> files;
        for (const auto& name : names) {
            const std::string file = FileOf(name, language);
            if (!assets->AssetExists(file)) files.push_back(file);
        }
        return files;
    };
    const Languages language = PlayersLanguage();
    constexpr Languages other = SceneExtensions::DEFAULT_SCENE_LANGUAGE;
    if (language == other || missingIn(language).empty() || !missingIn(other).empty()) co_return language;
    co_await assets->LoadAssets<std::string>(missingIn(language), token);
    co_return missingIn(language).empty() ? language : other;
}

/** The line that begins a knot. */
struct KnotHeader {
    std::string Name;
    size_t Begin = 0, End = 0;
};

/** The first knot where a story could begin: no function, and without parameters. */
std::optional<KnotHeader> FindFirstKnot(const std::string& text) {
    constexpr std::string_view marks = "===";
    for (size_t begin = 0, end; begin < text.size(); begin = end + 1) {
        end = std::min(text.find('\n', begin), text.size());
        const std::string line = boost::trim_copy(text.substr(begin, end - begin));
        if (line.size() <= 2 * marks.size() || !line.starts_with(marks) || !line.ends_with(marks)) continue;
        const std::string name = boost::trim_copy(line.substr(marks.size(), line.size() - 2 * marks.size()));
        if (name.find("function") == name.npos && name.find('(') == name.npos) return KnotHeader{name, begin, end};
    }
    return std::nullopt;
}

/**
 * A story that tells the player of a problem. Its texts come in by variables, so that nothing in an error acts as ink.
 */
constexpr auto FALLBACK_SOURCE = R"(
VAR conversationLayerBlobId = ""
VAR apology = "This page of the story is damaged, so it cannot go on here."
VAR farewell = "Then I'll come back later. Nothing is lost."
VAR problem = ""
VAR defaultTRN = ""
VAR playerTRN = ""
LIST CHARACTER = Default, Player
Default: {apology}
Default: <color=red>{problem}</color>
Player: {farewell}
-> END
=== function GetTRN(character)
{ character == Player:
    ~ return playerTRN
}
~ return defaultTRN
)";

}  // namespace

std::string InkUtils::CreateGlobalInkStringForKnot(const std::string& startKnot,
                                                   const std::vector<std::string>& inkScenes) {
    std::string text = "INCLUDE " + Locator::Get<GameManifest>()->InkHeaderTRN + "\n";
    for (const auto& scene : inkScenes) text += "INCLUDE " + scene + "\n";
    return text + "-> " + startKnot + "\n-> END\n";
}

Task<std::string> InkUtils::GetGlobalSceneText(CancellationToken token, std::string globalSceneText) {
    if (!boost::trim_copy(globalSceneText).empty()) return globalSceneText;
    return LoadRootText(Locator::Get<GameManifest>()->GlobalInkTRN, std::move(token));
}

Task<std::string> InkUtils::LoadRootText(std::string rootTRN, CancellationToken token) {
    return LoadText(std::move(rootTRN), false, std::move(token));
}

Task<> InkUtils::LoadGlobalSceneDependencies(std::string globalInkText, CancellationToken token) {
    const std::string header = co_await LoadText(Locator::Get<GameManifest>()->InkHeaderTRN, false, token);
    std::vector<std::string> names = GetInkIncludeScenes(globalInkText, false);
    for (auto& name : GetInkIncludeScenes(header, false)) names.push_back(std::move(name));
    const Languages language = co_await LanguageToTell(names, token);
    std::vector<Task<std::string>> loading;
    for (const auto& name : names) loading.push_back(LoadText(FileOf(name, language), true, token));
    auto texts = co_await AwaitAll(std::move(loading));
    const auto includes = std::make_shared<std::map<std::string, std::string>>();
    for (size_t i = 0; i < names.size(); ++i) includes->emplace(boost::to_lower_copy(names[i]), std::move(texts[i]));
    Model<InkIncludes>().Texts = includes;
}

Task<std::shared_ptr<RuntimeScene>> InkUtils::GetGlobalScene(CancellationToken token, std::string globalSceneText) {
    const std::string text = co_await GetGlobalSceneText(token, std::move(globalSceneText));
    if (token.IsCancelled()) co_return nullptr;
    const InkIncludes includes = Model<InkIncludes>();
    auto& last = Model<CompiledStory>();
    if (last.Program && last.Text == text && *last.Includes.Texts == *includes.Texts) {
        co_return std::make_shared<RuntimeScene>(text, last.Program);
    }
    last = {};
    const ink::Compilation compilation = co_await RunOnPool([text, includes = includes.Texts] {
        IncludeHandler handler(*includes);
        return ink::Compile(text, handler);
    });
    if (token.IsCancelled()) co_return nullptr;
    std::string firstError;
    for (const auto& problem : compilation.Problems) {
        const std::string message = GetParsedMessage(problem.ToText());
        if (problem.What != ink::Problem::Kind::Error) {
            Debug::LogWarning(message, CHANNEL);
            continue;
        }
        Debug::LogError(message, CHANNEL);
        if (firstError.empty()) firstError = message;
    }
    if (!compilation.Program) co_return CreateFallbackInkScene(firstError);
    Model<CompiledStory>() = {text, includes, compilation.Program};
    co_return std::make_shared<RuntimeScene>(text, compilation.Program);
}

std::shared_ptr<RuntimeScene> InkUtils::CompileSceneFile(const std::string& text, const std::string& name) {
    IncludeHandler handler(*Model<InkIncludes>().Texts);
    const ink::Compilation compilation = ink::Compile(text, handler);
    if (compilation.Program) return std::make_shared<RuntimeScene>(text, compilation.Program);
    for (const auto& problem : compilation.Problems) {
        if (problem.What == ink::Problem::Kind::Error) throw std::runtime_error(name + ": " + problem.ToText());
    }
    throw std::runtime_error(name + " is no story");
}

std::shared_ptr<RuntimeScene> InkUtils::CreateFallbackInkScene(const std::string& error) {
    const std::map<std::string, std::string> noTexts;
    IncludeHandler none(noTexts);
    const auto scene = std::make_shared<RuntimeScene>(FALLBACK_SOURCE, ink::Compile(FALLBACK_SOURCE, none).Program);
    const auto config = Locator::Get<InteractiveFictionConfig>();
    scene->IsFallback = true;
    const auto localization = Locator::Get<ILocalizationManager>();
    for (const auto& [variable, key] : {std::pair("apology", "StoryDamaged"), {"farewell", "StoryDamagedAnswer"}}) {
        const auto text = localization->TryGetLocalizedText(key);
        if (text) scene->Story()->SetVariable(variable, *text);
    }
    scene->Story()->SetVariable("problem", PlainText(GetParsedMessage(error)));
    scene->Story()->SetVariable("defaultTRN", config->DefaultCharacterTRN);
    scene->Story()->SetVariable("playerTRN", config->PlayerTRN);
    return scene;
}

std::vector<std::string> InkUtils::GetInkIncludeScenes(const std::string& inkText, bool excludeHeader) {
    constexpr std::string_view include = "INCLUDE";
    std::vector<std::string> lines, names;
    boost::split(lines, inkText, boost::is_any_of("\n"));
    for (auto& line : lines) {
        boost::trim(line);
        if (line.starts_with(include)) names.push_back(boost::trim_copy(line.substr(include.size())));
    }
    if (excludeHeader && !names.empty()) names.erase(names.begin());
    return names;
}

std::string InkUtils::GetParsedMessage(const std::string& wholeMessage) {
    // No screen shows all of a longer message, and the search for TRNs could not cope with it.
    const std::string errorMessage = wholeMessage.substr(0, 4000);
    static const Pattern sceneTRN(R"(trn:game:\d+:data:scene:[\w-]+)");
    return sceneTRN.Replace(errorMessage, [](std::string_view place) {
        const std::string trn(place);
        if (!Locator::Get<IDataManager>()->ContainsTRN<Scene>(trn)) return trn;
        const auto file = Locator::Get<IAssetManager>()->GetAssetData(FileOf(trn, PlayersLanguage()));
        return file ? file->Path : trn;
    });
}

std::string InkUtils::Where(const ink::Story& story) { return GetParsedMessage(" (" + story.Where() + ")"); }

std::string InkUtils::PlainText(std::string text) {
    // An invisible letter, which is enough to keep what follows from being a tag.
    constexpr auto joiner = "\u2060";
    for (char& c : text) {
        if (static_cast<unsigned char>(c) < ' ') c = ' ';
    }
    boost::replace_all(text, "<", std::string("<") + joiner);
    return text.starts_with('(') ? joiner + text : text;
}

std::string InkUtils::StripUUIDTag(const std::string& data) {
    const size_t tag = data.find("#uuid=");
    return tag == data.npos ? data : boost::trim_copy(data.substr(0, tag));
}

std::string InkUtils::GetAssetsPath(std::string path) {
    const size_t end = path.rfind('.');
    return end == path.npos ? path : path.insert(end, "-assets");
}

// ---- Coming soon

std::string InkUtils::GetFirstKnotFromSceneFile(const std::string& sceneFileContent) {
    const auto header = FindFirstKnot(sceneFileContent);
    return header ? header->Name : "";
}

bool InkUtils::HasComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    return !IsBlank(comingSoonContent) && content.find(comingSoonContent) != content.npos;
}

std::string InkUtils::AddComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    if (content.empty()) return comingSoonContent;
    if (HasComingSoonContent(content, comingSoonContent)) return content;
    const auto header = FindFirstKnot(content).value_or(KnotHeader());
    std::string text = content.substr(0, header.Begin);
    if (!header.Name.empty()) text += "=== " + header.Name + " ===\n\n";
    return boost::trim_copy(text + comingSoonContent + "\n\n" + boost::trim_left_copy(content.substr(header.End)));
}

std::string InkUtils::RemoveComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    if (!HasComingSoonContent(content, comingSoonContent)) return content;
    constexpr auto lineEnds = "\r\n";
    std::string rest = content;
    for (size_t place; (place = rest.find(comingSoonContent)) != rest.npos;) {
        const size_t before = rest.find_last_not_of(lineEnds, place == 0 ? 0 : place - 1);
        const size_t begin = place == 0 || before == rest.npos ? 0 : before + 1;
        const size_t end = std::min(rest.find_first_not_of(lineEnds, place + comingSoonContent.size()), rest.size());
        rest.replace(begin, end - begin, "\n");
    }
    return boost::trim_copy(rest);
}

Task<std::vector<SceneComingSoonData>> InkUtils::GetSceneComingSoonDataList(std::string comingSoonContent,
                                                                            CancellationToken token) {
    std::vector<SceneComingSoonData> scenes;
    for (const auto& trn : GetInkIncludeScenes(co_await GetGlobalSceneText(token, ""), true)) {
        const auto scene = Locator::Get<IDataManager>()->GetByTRN<Scene>(trn);
        const std::string file = SceneExtensions::GetInkFileTRN(*scene, SceneExtensions::DEFAULT_SCENE_LANGUAGE);
        const std::string text = co_await LoadText(file, false, token);
        const auto asset = Locator::Get<IAssetManager>()->GetAssetData(file);
        scenes.push_back({scene, std::filesystem::path(asset ? asset->Path : file).stem().string(),
                          HasComingSoonContent(text, comingSoonContent)});
    }
    co_return scenes;
}

}  // namespace game
