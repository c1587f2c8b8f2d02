#include "content/data/GameManifest.h"
#include "engine/core/Screen.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "framework/files/LocalFileSystem.h"
#include "framework/files/TextSerializers.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"
#include "framework/ui/ModalService.h"
#include "state/flow/LoadingScreenConfig.h"

using namespace game;

namespace {

/** Opens the dialogs of tests/app/dialogs.json. Also registers what they need and the content would bring. */
class DialogDesk : public Component, public IInitializableAsync {
  public:
    std::string Texts;
    Ref<Label> Answer;

    Task<> Init(CancellationToken token) override {
        Scenes::Keep(*Object().Parent());
        const auto orientation = Screen::Size().X > Screen::Size().Y ? OrlundScreenOrientation::Landscape
                                                                     : OrlundScreenOrientation::Portrait;
        const auto manifest = std::make_shared<GameManifest>();
        manifest->ScreenOrientations.Set(Device().Platform, orientation);
        manifest->ScreenConfigs.Set(orientation, {orientation, Screen::Size()});
        Locator::Register(manifest);
        Locator::Register(std::make_shared<ModalModel>());
        Locator::Register(std::make_shared<Store>());
        Locator::Register(std::make_shared<LoadingScreenConfig>());

        const auto json = std::make_shared<JsonSerializer>();
        const auto folder = std::make_shared<LocalFileSystem>(Texts);
        const auto files = std::make_shared<FileManager>(json, folder);
        files->RegisterProtocol("texts://", json, folder);
        const auto texts = std::make_shared<LocalizationManager>(std::make_shared<FileManagerFilesLoader>(files),
                                                                 Languages::en_US, true, Languages::en_US);
        for (const Languages language : {Languages::en_US, Languages::de_DE, Languages::ja_JP}) {
            co_await texts->LoadFile(language, "texts://" + EnumName(language) + ".json", token);
        }
        Locator::Register<ILocalizationManager>(texts);
    }

    void Notice() { Modal()->ShowNotification("NoticeTitle", "NoticeText", "NoticeYes", Say("noticed")); }
    void Question() {
        Modal()->ShowDecision(
            "QuestionTitle", "QuestionText", "QuestionYes", "QuestionNo", [this] { Notice(); }, Say("no"));
    }
    void Wait() { Work(false).Forget(); }
    void WaitAndAsk() { Work(true).Forget(); }
    void Travel() { GoOn().Forget(); }
    void English() { Speak(Languages::en_US); }
    void German() { Speak(Languages::de_DE); }
    void Japanese() { Speak(Languages::ja_JP); }

  private:
    static std::shared_ptr<IModalService> Modal() { return Locator::Get<IModalService>(); }
    static void Speak(Languages language) { Locator::Get<ILocalizationManager>()->SetLanguage(language); }
    std::function<void()> Say(std::string answer) {
        return [this, answer] { Answer->Text = answer; };
    }
    Task<> Work(bool asksThen) {
        Modal()->ShowLoading("WaitTitle", "WaitText");
        co_await WaitDelay(2);
        if (asksThen) co_return Question();
        co_await Modal()->Close();
        Answer->Text = "done";
    }
    Task<> GoOn() {
        const auto screens = Locator::Get<IScreenManager>();
        co_await screens->ShowScreen(UIConstants::LOADING_SCREEN_ID);
        Scenes::Load("tests/app/next-stop.json");
        co_await WaitDelay(1);
        co_await screens->CloseScreen(UIConstants::LOADING_SCREEN_ID);
    }
};
BOOST_DESCRIBE_STRUCT(DialogDesk, (Component),
                      (Texts, Answer, Notice, Question, Wait, WaitAndAsk, Travel, English, German, Japanese))
REGISTER_COMPONENT(DialogDesk)

}  // namespace
