// Plays a little and then changes what is played: another player signs in, a scene that does not count, the chapter
// again from its beginning, an error that the content knows. Tells what is not as it should be.
#include <unistd.h>

#include <iostream>

#include "../../story/SavedGame.h"
#include "../Player.h"
#include "app/App.h"
#include "content/records/Season.h"
#include "flow/restart/RestartBehindDialog.h"
#include "framework/models/SavedModels.h"
#include "framework/ui/ModalModel.h"
#include "framework/ui/ModalService.h"
#include "platform/IUserAuthenticationService.h"
#include "platform/sdk/VarnetGamesSdk.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/IGameSceneService.h"
#include "state/flow/IReplayChapterService.h"
#include "state/models/ProgressSnapshotsModel.h"

using namespace game;

namespace {

bool IsLoading() { return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID); }
bool IsInMenu() {
    return Scenes::Active() == "MainMenu" && Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::MAIN_MENU) &&
           !IsLoading();
}
// A line has to be waiting in at least one conversation; the active scene alone would also hold
// between two lines.
bool IsInStory() {
    if (Scenes::Active() != "Game" || IsLoading()) return false;
    for (const auto& [layer, model] : Model<DialogueConversationsModel>().Conversations) {
        if (model->PendingDialogue) return true;
    }
    return false;
}
size_t ChoicesMade() { return Model<GameStateModel>().SelectedChoices.size(); }

// The map is sorted by file name, so two descriptions can be compared whatever order All() gives
// the models in.
std::string SavedGame() {
    std::map<std::string, std::string> models;
    for (const auto& model : SavedModel::All()) models[model->FileName] = model->ToJson();
    return DescribeSavedGame(models);
}

/** The process ends at once: what follows would only fail as well. */
void Expect(bool holds, const char* what) {
    // std::endl flushes, which _exit would not do: without it the last message could be lost.
    std::cout << (holds ? "ok: " : "FAILED: ") << what << std::endl;
    if (!holds) _exit(1);
}

class Evening {
  public:
    /** Plays until the condition holds after the first second, in which a change begins. Gives up after two minutes. */
    template <class Condition>
    void PlayUntil(const char* what, Condition isReached) {
        // If RunFrame() returns false, the loop ends with isThere still false, so a game that
        // quits fails the step at once. The player keeps still in the main menu, so that leaving
        // it is up to main.
        bool isThere = false;
        for (int frame = 0; frame < 7200 && !isThere && app_.RunFrame(); frame++) {
            isThere = frame > 60 && isReached();
            if (!isThere && Scenes::Active() != "MainMenu") player_.Act();
        }
        Expect(isThere, what);
    }
    void SignIn(const std::string& player) {
        const std::string previous = Locator::Get<IUserAuthenticationService>()->ProfileID();
        // The new player comes first in the pair, then the one signed in until now, which is why
        // the old ID is read before the notification.
        VarnetGamesSdk::Instance().AccessApi->OnPlayerAccessChanged.Notify(
            {varnet::PlayerAccessInfo{player}, varnet::PlayerAccessInfo{previous}});
    }

  private:
    static AppOptions Options() {
        AppOptions options{.Headless = true, .Stepped = true, .Width = 90, .Height = 160};
        options.Data = std::filesystem::temp_directory_path() / "switches";
        // Runs before the App is built, as Options() is called in app_'s initializer, so each run
        // starts with no saved game.
        std::filesystem::remove_all(options.Data);
        return options;
    }

    App app_{Options()};
    Player player_{1};
};

}  // namespace

int main() {
    Evening evening;
    const auto play = [] { Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play); };
    evening.PlayUntil("the menu opens", IsInMenu);
    play();
    evening.PlayUntil("the story is played", [] { return ChoicesMade() >= 3 && IsInStory(); });

    const std::string me = Locator::Get<IUserAuthenticationService>()->ProfileID();
    // Both values are kept from before the switch: the ID to sign in again, the count to tell the
    // restored game from a new one.
    const size_t made = ChoicesMade();
    evening.SignIn("somebody-else");
    evening.PlayUntil("another player comes to the menu", IsInMenu);
    Expect(ChoicesMade() == 0, "with a new game");
    evening.SignIn(me);
    evening.PlayUntil("the first player is back", IsInMenu);
    Expect(ChoicesMade() == made, "with the old game");

    const std::string before = SavedGame();
    const auto config = Locator::Get<GameSceneConfig>();
    config->SetSceneText(
        "INCLUDE trn:game:1:asset:story:header\n~ DbSaveExternal(\"forgotten\", true)\n"
        "~ CheckpointSaveExternal(\"forgotten\")\nMira: Yes?\n* [Yes]\n* [No]\n- "
        "-> END\n");
    config->SetGameSceneType(GameSceneType::OneShotNoSave);
    play();
    evening.PlayUntil("a single scene ends in the menu", IsInMenu);
    Expect(SavedGame() == before, "and is forgotten");
    // Both settings are put back before play(), as the next wait needs the normal story and not
    // the single scene.
    config->SetSceneText({});
    config->SetGameSceneType(GameSceneType::Normal);
    play();
    // Coming back restored exactly the old number of choices, so more than that takes a new one:
    // with 3 made, the wait ends at 4 or later.
    evening.PlayUntil("the story goes on", [=] { return ChoicesMade() > made && IsInStory(); });

    Chapter chapter;
    chapter.TRN = Model<ProgressSnapshotsModel>().Snapshots.begin()->first;
    Locator::Get<IReplayChapterService>()->ReplayChapter(chapter, {}).Forget();
    evening.PlayUntil("the chapter begins again", [=] { return ChoicesMade() < made && IsInStory(); });

    Debug::LogError("Out of memory", "Test");
    evening.PlayUntil("a known error is told",
                      [] { return Locator::Get<IScreenManager>()->IsScreenOpened(UIConstants::MODAL_SCREEN_ID); });
    // Fetched while the dialog is open and called after Close(), so the call does not depend on
    // what the model holds by then.
    const auto confirm = Locator::Get<ModalModel>()->OnPositiveButtonCallback.Value();
    Locator::Get<IModalService>()->Close().Forget();
    confirm();
    evening.PlayUntil("and ends in the menu", IsInMenu);

    RestartBehindDialog("ReplayStoryTitle", "ReplayStoryContent").Forget();
    // Forget() leaves the restart unawaited and no frame runs in between, so the change of player
    // is announced before the restart has had a frame to go on.
    evening.SignIn("somebody-else");
    evening.PlayUntil("another player comes while the story begins again", IsInMenu);
    Expect(!Locator::Get<IScreenManager>()->IsScreenOpened(UIConstants::MODAL_SCREEN_ID), "and is told nothing of it");
    evening.SignIn(me);
    evening.PlayUntil("the first player is back once more", IsInMenu);
    Expect(ChoicesMade() == 0, "at the beginning");
    _exit(0);
}
