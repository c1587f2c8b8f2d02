#include "telemetry/HostedAnalyticsService.h"

#include <sstream>

#include "content/ApplicationSettings.h"
#include "content/BuildInfo.h"
#include "content/data/ContentModule.h"
#include "content/data/DataManager.h"
#include "content/records/Season.h"
#include "content/settings/SettingsModel.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Project.h"
#include "framework/models/Store.h"
#include "state/models/GameStateModel.h"

namespace game {

REGISTER_COMPONENT(AnalyticsManagerInitializer)

namespace {

constexpr auto CHANNEL = "Analytics";

/** Where in the story something happened. */
#define CHAPTER "gameID seasonID episodeID chapterID "
#define SCENE CHAPTER "sceneID "

/** All events that there are, each with its fields. They are texts where nothing else is said. */
constexpr std::pair<const char*, const char*> EVENTS[] = {
    {"averageFPS", SCENE "currentStateId averageFPS:int currentFPS:int"},
    {"averageMemory", SCENE "currentStateId averageMemoryUsage:int currentMemoryUsage:int"},
    {"FPSWarning", SCENE "currentStateId averageFPS:int currentFPS:int"},
    {"memoryWarning", SCENE "currentStateId averageMemoryUsage:int currentMemoryUsage:int"},
    {"loadAppStart", "gameID"},
    {"loadAppComplete", "gameID loadTime:int"},
    {"loadGameStart", "gameID"},
    {"loadGameComplete", "gameID loadTime:int"},

    {"startGame", "gameID gameName"},
    {"startSeason", "gameID seasonID seasonName"},
    {"startEpisode", "gameID seasonID episodeID episodeName"},
    {"startChapter", CHAPTER "chapterName"},
    {"endChapter", CHAPTER "chapterName leaderboard1 leaderboard2 leaderboard3"},
    {"startScene", SCENE "sceneName"},
    {"endScene", SCENE "sceneName"},
    {"viewKnot", SCENE "knotID knotString"},
    {"viewStitch", CHAPTER "stitchID stitchString"},
    {"viewCustomEvent", SCENE "customEventID customEventName"},
    {"viewChoice", SCENE "choiceId choiceString"},
    {"selectChoice", SCENE "choiceId answerId answerString"},
    {"updateEntity", SCENE "entityID typeID"},
    {"achievementEarned", SCENE "achievementKey"},
    {"saveAvatar", SCENE "acID timeToSave:float categoriesClicked equipment outfit randomizeClicked:int"},
    {"unlockItem", SCENE "itemID itemString itemType"},

    {"replayChapter", SCENE "replayedChapterID replayedChapterName"},
    {"spendCurrency", SCENE "currencyAmount:int currencyBalance:int itemID itemString itemType"},
    {"gainCurrency", SCENE "currencyAmount:int currencyBalance:int"},
    {"achievementClaimed", SCENE "achievementKey"},
    {"screenShown", SCENE "screenID"},
    {"resetProgress", SCENE},
    {"replayStoryEOG", "gameID seasonID"},
};

/** The log's names for the kinds of values, in the order of AnalyticsValue. */
constexpr const char* KINDS[] = {"null",          "System.String", "System.Int32",
                                 "System.Single", "System.Double", "System.Boolean"};
constexpr size_t TEXT = 1, INT = 2, FLOAT = 3;

/** Escapes the text for JSON, and so that it can also stand in a web page. */
std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        static constexpr std::string_view plain = "\b\t\n\f\r\"\\", letters = "btnfr\"\\";
        if (const size_t place = plain.find(c); place != std::string_view::npos) {
            escaped += {'\\', letters[place]};
        } else if ((c >= 0 && c < 0x20) || c == '\'' || c == '<' || c == '>') {
            constexpr auto digits = "0123456789abcdef";
            escaped += {'\\', 'u', '0', '0', digits[c >> 4], digits[c & 15]};
        } else {
            escaped += c;
        }
    }
    return escaped;
}

}  // namespace

HostedAnalyticsService::HostedAnalyticsService(std::shared_ptr<const AnalyticsConfiguration> configuration,
                                               bool enableLogs, std::shared_ptr<EventsFile> client)
    : configuration_(std::move(configuration)),
      enableLogs_(enableLogs),
      client_(std::move(client)),
      installVersion_(BuildInfoUtils::GetComposedVersion()) {
    for (const auto& [name, fields] : EVENTS) CreateEvent(name, fields);
}

void HostedAnalyticsService::CreateEvent(const std::string& name, const std::string& expectedFields) {
    if (events_.Contains(name)) {
        return Debug::LogWarning("Event " + name + " has already been created.", CHANNEL);
    }
    ExpectedFields& expected = events_[name];
    std::istringstream fields(expectedFields);
    for (std::string field; fields >> field;) {
        const size_t end = field.find(':');
        const std::string kind = end == std::string::npos ? "" : field.substr(end + 1);
        expected.Set(field.substr(0, end), kind == "int" ? INT : kind == "float" ? FLOAT : TEXT);
    }
}

void HostedAnalyticsService::LogEvent(const std::string& eventType, AnalyticsFields fields) {
    const ExpectedFields* const expected = events_.Find(eventType);
    if (!expected) {
        if (enableLogs_) Debug::LogError("Failed to log event of type " + eventType + ". Unknown event", CHANNEL);
        return;
    }
    if (AnalyticsValue* const season = fields.Find("seasonID")) {
        // Those who evaluate the events know only the first season.
        try {
            if (const auto first = Locator::Get<IDataManager>()->GetFirstOrDefault<Season>()) *season = first->TRN;
        } catch (const MissingCollectionError&) {
        }
    }
    if (enableLogs_) {
        std::string text;
        for (const auto& [name, value] : fields) {
            const auto toText = [](const auto& found) -> std::string {
                if constexpr (std::is_same_v<std::decay_t<decltype(found)>, std::monostate>) {
                    return "";
                } else {
                    return ToText(found);
                }
            };
            text += "[" + name + ": " + std::visit(toText, value) + "], ";
        }
        Debug::Log("Logging event of type " + eventType + " with parameters " + text, CHANNEL);
    }
    Validate(eventType, *expected, fields);

    const std::string& stitch = Model<GameStateModel>().CurrentStitch;
    fields.Set("osVersion", Device().OperatingSystem);
    fields.Set("language", EnumName(static_cast<Languages>(Model<SettingsModel>().Language.Value())));
    fields.Set("installVersion", installVersion_);
    fields.Set("latestStitch", stitch.empty() ? "None" : stitch);
    AnalyticsFields parameters;
    for (const auto& [name, value] : fields) {
        if (std::holds_alternative<std::monostate>(value)) {
            Debug::LogError("Null value sent for Analytics event field " + name, CHANNEL);
        } else if (const auto* const text = std::get_if<std::string>(&value)) {
            parameters.Set(name, Escape(*text));
        } else {
            parameters.Set(name, value);
        }
    }
    client_->Record(eventType, parameters);
}

void HostedAnalyticsService::Validate(const std::string& eventName, const ExpectedFields& expected,
                                      const AnalyticsFields& fields) {
    for (const auto& [name, kind] : expected) {
        if (fields.Contains(name)) continue;
        Debug::LogError("Expected to get field " + name + " in analytics event " + eventName + ", but didn't.",
                        CHANNEL);
    }
    for (const auto& [name, value] : fields) {
        const size_t* const kind = expected.Find(name);
        if (!kind) {
            Debug::LogError("Got unexpected analytics event field " + name + " for event " + eventName + ".", CHANNEL);
        } else if (value.index() != 0 && value.index() != *kind) {
            Debug::LogError(Format("Unexpected type sent for Analytics event field {0} for event {1}. Expected {2} but "
                                   "got {3}",
                                   name, eventName, KINDS[*kind], KINDS[value.index()]),
                            CHANNEL);
        }
    }
}

std::string HostedAnalyticsService::GetEnvironmentName(const AnalyticsConfiguration* configuration,
                                                       const std::string& projectName, bool isDevelopmentBuild) {
    if (!configuration) {
        Debug::LogError("The analytics environment configuration or the environment configurations list is null",
                        CHANNEL);
    } else {
        for (const auto& entry : configuration->EnvironmentConfigurations) {
            if (entry.ProjectName != projectName) continue;
            return isDevelopmentBuild ? entry.DevelopmentEnvironmentName : entry.ProductionEnvironmentName;
        }
        Debug::LogError("Failed to get an environment configuration for project " + projectName, CHANNEL);
    }
    return isDevelopmentBuild ? "qa" : "production";
}

Task<> AnalyticsManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto settings = Locator::Get<ApplicationSettings>();
    const auto loading = LoadDataFile<AnalyticsConfiguration, "AnalyticsConfigFilePath">(token);
    co_await loading.End();
    if (token.IsCancelled()) co_return;
    const auto configuration = loading.Failed() ? nullptr : loading.Result();
    const std::string environment = HostedAnalyticsService::GetEnvironmentName(
        configuration.get(), settings->ServicesProjectName, settings->IsDevelopmentBuild);
    Debug::Log("Set analytics environment to " + environment, CHANNEL);

    const auto client = std::make_shared<EventsFile>(GetDirectories().Persistent / EventsFile::FOLDER, environment,
                                                     settings->AnalyticsAddress.Value);
    client->StartSending(sending_.Renew()).Forget();
    const auto service = std::make_shared<HostedAnalyticsService>(configuration, settings->EnableAnalyticsLogs, client);
    service->LogEvent("loadAppStart", {{"gameID", Project::Get().Name}});
    Locator::Register<IAnalyticsService>(service);
    isRegistered_ = true;
}

void AnalyticsManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    sending_.Cancel();
    if (std::exchange(isRegistered_, false)) Locator::Unregister<IAnalyticsService>();
}

}  // namespace game
