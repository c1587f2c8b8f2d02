#include <gmock/gmock.h>

#include "app/App.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "framework/models/Store.h"
#include "stage/actors/ActorsManager.h"
#include "stage/characters/CharacterPresentation.h"
#include "stage/entities/RelationshipAdjuster.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/GameStates.h"
#include "state/flow/IGameSceneService.h"
#include "state/models/GameStateModel.h"

using namespace game;

namespace {

/** Props in the running game, which waits in its menu. */
class PropsTest : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        data = std::filesystem::temp_directory_path() / ("props-" + std::to_string(getpid()));
        app = std::make_unique<App>(
            AppOptions{.Headless = true, .Stepped = true, .Width = 90, .Height = 160, .Data = data});
        Run(600);
    }
    static void TearDownTestSuite() {
        app = nullptr;
        std::filesystem::remove_all(data);
    }
    static void Run(int frames) {
        for (int i = 0; i < frames; ++i) app->RunFrame();
    }
    static inline std::unique_ptr<App> app;
    static inline std::filesystem::path data;
};

std::string TextOf(SceneObject& object) { return *object.Get<Label>()->Text; }
template <class T>
std::string HasPicture(SceneObject& object) {
    return object.Get<T>()->Sprite.Get() ? "picture" : "";
}
std::string Round(float value) { return std::to_string(std::lround(value * 100)); }

/** Each child understands one signal. After a restart, all look as they did. */
TEST_F(PropsTest, DoWhatTheyAreTold) {
    static constexpr auto everything =
        R"({"name": "Everything", "components": {"Element": {}, "Canvas": {}, "Actor": {}, "DummyActorVisibility": {}}, "children": [
        {"name": "text", "components": {"Element": {}, "Label": {"Text": "old"}, "TextSignalHandler": {"key": "Text", "text": "."}}},
        {"name": "key", "components": {"Element": {}, "Label": {}, "TextSignalHandler": {"key": "key", "text": ".", "localize": true}}},
        {"name": "name", "components": {"Element": {}, "Label": {}, "CharacterNameUpdateSignalHandler": {"key": "name", "text": "."}}},
        {"name": "lamp", "components": {"SetComponentActiveSignalHandler": {"key": "lamp"}}},
        {"name": "curtain", "components": {"Element": {}, "CanvasGroup": {}, "CanvasFader": {"canvasGroupToFade": "."}, "CanvasFaderSignalHandler": {"key": "curtain", "canvasFader": ".", "startInactive": true}}},
        {"name": "image", "components": {"Element": {}, "Image": {}, "ImageChangeSignalHandler": {"key": "image", "image": ".", "delay": 0.1}}},
        {"name": "sprite", "components": {"SpriteRenderer": {}, "SpriteChangeSignalHandler": {"key": "sprite", "spriteRenderer": "."}}},
        {"name": "confetti", "components": {"Element": {}, "Particles": {}, "ParticleSpriteChangeSignalHandler": {"key": "confetti", "particles": "."}}},
        {"name": "emoji", "components": {"Element": {}, "Image": {}, "RelationshipEmojiChangeSignalHandler": {"key": "emoji", "image": "."}}},
        {"name": "gauge", "components": {"Element": {}, "Image": {"Mode": "Filled"}, "RelationshipImageFillSignalHandler": {"key": "gauge", "image": ".", "duration": 0.1}}},
        {"name": "face", "components": {"Element": {}, "Image": {}, "CharacterSpriteSignalHandler": {"key": "face", "image": "."}}},
        {"name": "photo", "components": {"Element": {}, "Image": {}, "SpicyPicSpriteSignalHandler": {"key": "photo", "image": "."}}},
        {"name": "door", "components": {"Animator": {"Clips": {"Open": {"Motions": [{"Property": "Rotation", "To": 90, "Seconds": 0.1}]}}}, "AnimatorTriggerSignalHandler": {"key": "door", "Animator": ".", "waitForAnimation": true}}},
        {"name": "bell", "components": {"TweenPlayer": {"Id": "ring", "AutoPlay": false, "Property": "Rotation", "To": 45, "Seconds": 0.1}, "TweenTriggerSignalHandler": {"key": "bell", "onlyOwnObject": true}}}
    ]})";
    const struct {
        std::string Key, Data, Seen;
        std::string (*Look)(SceneObject&);
    } signals[] = {
        {"TEXT", "Ding #uuid=17", "Ding", TextOf},
        {"key", "CHARACTER_MIRA_NAME", "Mira", TextOf},
        {"name", "trn:game:1:data:character:robin", "Robin", TextOf},
        {"lamp", " FALSE ", "off", [](SceneObject& lamp) -> std::string { return lamp.IsActiveSelf() ? "on" : "off"; }},
        {"curtain", "true", "100", [](SceneObject& curtain) { return Round(*curtain.Get<CanvasGroup>()->Alpha); }},
        {"image", "trn:game:1:asset:emojis:sparkles", "picture", HasPicture<Image>},
        {"sprite", "trn:game:1:asset:emojis:sparkles", "picture", HasPicture<SpriteRenderer>},
        {"confetti", "trn:game:1:asset:emojis:sparkles", "picture", HasPicture<Particles>},
        {"emoji", "trn:game:1:data:character:robin", "picture", HasPicture<Image>},
        {"gauge", "trn:game:1:data:character:robin", "25",
         [](SceneObject& gauge) { return Round(*gauge.Get<Image>()->FillAmount); }},
        {"face", "trn:game:1:data:character:robin", "picture", HasPicture<Image>},
        {"photo", "trn:game:1:data:item:photo-dinner", "picture", HasPicture<Image>},
        {"door", "Open", "9000", [](SceneObject& door) { return Round(door.Rotation()); }},
        {"bell", "ring", "4500", [](SceneObject& bell) { return Round(bell.Rotation()); }},
    };
    const auto robin = Model<EntitiesModel>().GetEntity("trn:game:1:data:entitydefinition:robin");
    EntityExtensions::SetTraitValue(robin, "trn:game:1:data:traitdefinition:love-points", 25);

    const auto makeStage = [] {
        const auto stage = std::make_shared<ActorsManager>(
            ActorTemplates{{"everything", Assets::Add(std::make_unique<Template>(ParseJson(everything, "test")))}});
        Locator::Register(stage);
        return stage;
    };
    const auto look = [&](ActorsManager& stage) {
        std::vector<std::string> seen;
        for (const auto& signal : signals) {
            const std::string name = signal.Key == "TEXT" ? "text" : signal.Key;
            seen.push_back(signal.Key + " " + signal.Look(*stage.GetActor("all")->GetSceneNode().Find(name)));
        }
        return seen;
    };
    std::vector<std::string> expected;
    const auto before = makeStage();
    before->CreateActor("All", "everything");
    for (const auto& signal : signals) {
        before->GetActor("all")->ProcessSignal(signal.Key, signal.Data, {}).Forget();
        expected.push_back(signal.Key + " " + signal.Seen);
    }
    Run(60);
    EXPECT_EQ(look(*before), expected);

    const std::string saved = ToJson(before->GetActorsState());
    before->DestroyActor("all");
    Locator::Unregister<ActorsManager>();
    const auto after = makeStage();
    after->SetActorsState(FromJsonText<ActorStates>(saved, "saved"));
    Run(60);
    EXPECT_EQ(look(*after), expected);
    EXPECT_EQ(ToJson(after->GetActorsState()), saved);
    after->DestroyActor("all");
    Locator::Unregister<ActorsManager>();
}

TEST_F(PropsTest, LovePointsCanBeAdjusted) {
    auto* const canvas = SceneObject::Create("Tools");
    canvas->Add<Element>();
    canvas->Add<Canvas>();
    auto& panel = *Instantiate<RelationshipAdjuster>("stage/relationship-adjuster", canvas);
    panel.Show();
    const auto names = *panel.charactersDropdown->Options;
    const auto mira = std::find(names.begin(), names.end(), "Mira");
    ASSERT_NE(mira, names.end());
    EXPECT_EQ(std::count(names.begin(), names.end(), "Passenger"), 0);
    panel.charactersDropdown->Value = static_cast<int>(mira - names.begin());
    const auto points = [&] { return *panel.currentPointsText->Text; };
    const auto type = [&](const char* text) {
        panel.pointsInput->Text = text;
        panel.setValueButton->Click();
    };
    type(" 95 ");
    EXPECT_EQ(points(), "95.00");
    panel.stepButtons[3]->Click();
    EXPECT_EQ(points(), "145.00");
    panel.stepButtons[0]->Click();
    type("much");
    EXPECT_EQ(points(), "144.00");
    panel.clearButton->Click();
    EXPECT_EQ(points(), "0.00");
    panel.Show();
    EXPECT_EQ(names[*panel.charactersDropdown->Value], "Mira");
    canvas->Destroy();
}

/** An introduction takes people elsewhere. Whoever leaves meanwhile comes back to where the story was. */
TEST_F(PropsTest, AreNotLeftWhereSomebodyWasIntroduced) {
    Locator::Get<GameSceneConfig>()->SetSceneText(R"(INCLUDE trn:game:1:asset:story:header
-> go
=== go
~ LocationSetExternal(dining_car)
~ CharacterShowExternal(Robin, "left", true)
~ PresentationShowExternal(Mira, platform, Default)
Mira: Here I am.
-> END)");
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
    const auto& introduction = Model<CharacterPresentationModel>();
    for (int i = 0; i < 3000 && !introduction.IsStartCharacterDataEnabled; ++i) Run(1);
    ASSERT_TRUE(introduction.IsStartCharacterDataEnabled);
    IGameSceneService::Running()->Exit(GameTriggers::GoToMenu);
    Run(600);
    const auto& left = Model<GameStateModel>();
    EXPECT_EQ(left.CurrentLocationTRN.Value(), "trn:game:1:data:location:dining-car");
    ASSERT_EQ(left.DisplayedCharacters.size(), 1u);
    EXPECT_EQ(left.DisplayedCharacters[0].CharacterTRN, "trn:game:1:data:character:robin");
}

}  // namespace
