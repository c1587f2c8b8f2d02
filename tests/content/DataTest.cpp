#include <gmock/gmock.h>

#include "content/data/DataManager.h"
#include "content/data/DeviceTier.h"
#include "content/data/FeatureToggles.h"
#include "content/data/GameManifest.h"
#include "content/data/ProfanityFilter.h"
#include "content/data/SemanticVersion.h"
#include "content/localization/Localization.h"
#include "content/records/Scene.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

using namespace game;

namespace {

struct Person {
    std::string TRN;
};
BOOST_DESCRIBE_STRUCT(Person, (), (TRN))

struct Place {
    std::string TRN;
};
BOOST_DESCRIBE_STRUCT(Place, (), (TRN))

struct Garment {
    std::string TRN;
};
BOOST_DESCRIBE_STRUCT(Garment, (), (TRN))

struct DataTest : testing::Test {
    DataTest() { Debug::Configure({.LogType = LogType::Exception}); }
    ~DataTest() override {
        Device() = device;
        SetDirectories(directories);
    }
    const Directories directories = GetDirectories();
    const DeviceFacts device = Device();
};

TEST_F(DataTest, MissingRecordsAreReplaced) {
    DataManagerConfig config;
    config.DefaultTRNs[typeid(Person)] = "ana";
    config.Fallbacks[typeid(Place)] = [](const std::string& identifier) {
        const auto place = std::make_shared<Place>();
        place->TRN = "no-" + identifier;
        return place;
    };
    DataManager manager(std::move(config));
    IDataManager& data = manager;
    data.UpdateData(FromJsonText<Records<Person>>(R"({"zoe": {"TRN": "other"}, "ana": {}, "gone": null})", "people"));
    EXPECT_EQ(data.GetByType<Person>().Count(), 2u);
    EXPECT_EQ(data.GetByTRN<Person>("zoe")->TRN, "zoe");
    EXPECT_EQ(data.GetByTRN<Person>("unknown")->TRN, "ana");
    data.RemoveData(data.GetByTRN<Person>("ana"));
    EXPECT_EQ(data.GetByTRN<Person>("unknown")->TRN, "zoe");
    EXPECT_EQ(data.GetByTRN<Place>("station")->TRN, "no-station");
    EXPECT_EQ(data.GetByTRN<Garment>("hat"), nullptr);
    EXPECT_THROW(data.GetByType<Garment>(), MissingCollectionError);
}

TEST_F(DataTest, NewPlatformsAndLanguagesAreNoReasonToStop) {
    const auto manifest = FromJsonText<GameManifest>(
        R"({"ScreenOrientations": {"Wristwatch": 1, "Android": 2}, "GlobalInkTRN": "ink"})", "manifest");
    EXPECT_EQ(manifest.GetPlatformOrientation(Platform::Android), OrlundScreenOrientation::Landscape);
    EXPECT_EQ(manifest.GlobalInkTRN, "ink");
    const auto scene = FromJsonText<Scene>(R"({"InkFiles": {"xx_XX": "a", "en_US": "b"}})", "scene");
    EXPECT_EQ(scene.InkFiles.Count(), 1u);
}

TEST_F(DataTest, CodesOfLanguagesAreOneHoweverTheyAreWritten) {
    const LocalizationDirectory directory{{{"es_ES", {"es", "es-ES"}, ""}, {"es_419", {"es-419", "es-MX"}, ""}}};
    for (const auto& [code, language] : {std::pair("es_MX", "es_419"),
                                         {"es-MX", "es_419"},
                                         {"es_419", "es_419"},
                                         {"es-es", "es_ES"},
                                         {"es", "es_ES"}}) {
        const LocalizationData* const found = directory.GetLocalizationDataByCode(code);
        EXPECT_TRUE(found && found->language == language) << code;
    }
    EXPECT_EQ(directory.GetLocalizationDataByCode("es_AR"), nullptr);
}

TEST_F(DataTest, ForbiddenWordsAreFoundAsWholeWords) {
    const ProfanityFilterService filter({.ProfanitiesToFilter = {"darn", "(", "", "h[e3]ck", "гад"}});
    const std::pair<const char*, bool> cases[] = {
        {"Darn it", true},      {"darning", false},    {"what the H3CK!", true}, {"(", false},       {"", false},
        {"ГАД", true},          {"Nadia \xff", false}, {"a.darn.b", true},       {"x'darn'y", true}, {"_darn_", true},
        {"a.darning.b", false}, {"ｄａｒｎ", true},    {"da\u200Brn", true},     {"darn88", true},   {"D.a-r_n", true},
        {"d4rñ", true},         {"därn", false},       {"I'm Da R. N.", false},  {"d\u0430rn", true}};
    for (const auto& [text, isForbidden] : cases) EXPECT_EQ(filter.FilterProfanity(text), isForbidden) << text;
    EXPECT_FALSE(ProfanityFilterService({}).FilterProfanity("Ana"));
}

TEST_F(DataTest, TheSeasonsForbiddenWordsLeaveRealNamesAlone) {
    const std::string list = *ReadFile("season/records/profanities.json");
    const ProfanityFilterService filter(FromJsonText<ProfanitiesConfiguration>(list, "profanities"));
    for (const char* name : {"Shitty", "Dirty_Kike", "Pakis", "Jackass", "Dumb-Ass", "Ass", "Neger", "Scheißjude",
                             "Hurensohn", "xXFagg0tXx", "s1ut", "8itch", "ｼﾈ", "お前シネ1", "ビッチ"})
        EXPECT_TRUE(filter.FilterProfanity(name)) << name;
    for (const char* name :
         {"Adeola Shittu", "Kike", "Paki", "Jap", "Sambo", "Bimbo", "Mongo", "Ernst Neger", "Jude", "Hurley",
          "Kurt Heeb", "Paul van Ass", "Hennig Gerhard", "いしねあ", "しね子", "ジョコビッチ", "マンコ・カパック"})
        EXPECT_FALSE(filter.FilterProfanity(name)) << name;
}

TEST_F(DataTest, VersionsAreComparedByNumber) {
    const auto parse = [](const char* text) { return SemanticVersion::ParseOrDefault(text, {9, 9, 9}); };
    EXPECT_LT(parse("1.9.3"), parse("1.10.0"));
    EXPECT_EQ(parse("2.0.1.77"), (SemanticVersion{2, 0, 1}));
    for (const char* text : {"", "1.2", "1.2.x", "1.2.3beta", "99999999999.0.0"}) {
        EXPECT_EQ(parse(text).ToText(), "9.9.9") << text;
    }
}

TEST_F(DataTest, TheLowestJudgementOfADeviceCounts) {
    DeviceTierConfiguration configuration;
    configuration.PlatformConfigData.push_back({.PlatformID = "Android", .LowEndMemoryThreshold = 3000});
    configuration.LowEndDevicesList = {"Slow Phone"};
    const struct {
        const char* Model;
        int Memory;
        DeviceTier Tier;
    } cases[] = {{"Fast Phone", 4000, DeviceTier::HighEnd},
                 {"Fast Phone", 3000, DeviceTier::LowEnd},
                 {"Slow Phone", 8000, DeviceTier::LowEnd}};
    Device().Platform = Platform::Android;
    for (const auto& device : cases) {
        Device().Model = device.Model;
        Device().MemoryInMegabytes = device.Memory;
        EXPECT_EQ(DeviceTierService(configuration).DeviceTier(), device.Tier) << device.Model << device.Memory;
    }
}

TEST_F(DataTest, TogglesAreKeptAndRestWhilePaused) {
    const FeatureToggles defaults{.Defaults = {{"Auto Tap", false}, {"Dialogue Animations", true}}};
    const auto folder = std::filesystem::temp_directory_path() / ("toggles-" + std::to_string(getpid()));
    SetDirectories({.Persistent = folder});
    bool isPaused = false;
    {
        FeatureTogglesService toggles(defaults, [&] { return isPaused; });
        toggles.SetFeature("Auto Tap", true);
        toggles.SetFeature("Unknown", true);
        toggles.SetFeatureForNow("Dialogue Animations", false);
        EXPECT_FALSE(toggles.IsFeatureEnabled("Dialogue Animations"));
    }
    const FeatureTogglesService toggles(defaults, [&] { return isPaused; });
    EXPECT_TRUE(toggles.IsFeatureEnabled("Auto Tap"));
    Debug::Configure({.LogType = LogType::Error});
    Debug::AddOutput(std::make_shared<PlatformLogOutput>());
    int errors = 0;
    const auto listening = OnLogMessage([&](const LogMessage&) { ++errors; });
    for (int frame = 0; frame < 3; ++frame) EXPECT_FALSE(toggles.IsFeatureEnabled("Unknown"));
    EXPECT_EQ(errors, 1) << "screens ask in every frame";
    EXPECT_TRUE(toggles.IsFeatureEnabled("Dialogue Animations")) << "that was for one visit";
    isPaused = true;
    EXPECT_FALSE(toggles.IsFeatureEnabled("Auto Tap"));
    Preferences::Get().Flush();
    std::filesystem::remove_all(folder);
}

}  // namespace
