// Plays the whole game by itself, on the real stage with its real screens, and dies now and then:
//
//     many-lives FILE [SEED [FRAMES]]
//
// It lives for up to so many frames at a time, or for ever without FRAMES, and goes on each time with what is saved. At
// the end FILE holds the saved game as text: the same for the same seed, however often the game died.
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <random>

#include "../../story/SavedGame.h"
#include "app/App.h"
#include "content/ScreenIds.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Scenes.h"
#include "framework/SavedModels.h"
#include "framework/ui/ScreenManager.h"
#include "stage/characters/CharacterPresentation.h"
#include "state/IItemsService.h"
#include "state/flow/GameStates.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "story/RuntimeSceneService.h"
#include "story/TagUtils.h"
#include "story/models/TutorialModel.h"

using namespace game;

namespace {

/** Decides by the dice, the same at the same place of the story. */
class Player {
  public:
    explicit Player(uint32_t seed) : seed_(seed) {}

    /** Half a second after something wants an answer, it gets one. */
    void Act() {
        if (Time::Frame() % 30 != 0) return;
        const auto screens = Locator::Get<IScreenManager>();
        if (screens->IsScreenOpened(ScreenId::LOADING_SCREEN_ID)) return;
        if (Scenes::Active() == "MainMenu") {
            if (screens->IsScreenOpened(ScreenId::MAIN_MENU)) Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
            return;
        }
        if (Scenes::Active() != "Game") return;
        for (const char* const id : {ScreenId::TUTORIAL, ScreenId::LOVE_LEADERBOARD, ScreenId::LOVE_TRIANGLE}) {
            if (!screens->IsScreenOpened(id)) continue;
            screens->CloseScreen(id).Forget();
            Model<TutorialModel>().TutorialDataList.Clear();
            return;
        }
        auto& presentation = Model<CharacterPresentationModel>();
        for (auto* const step :
             {&presentation.IsStartCharacterPresentationEnabled, &presentation.IsStartCharacterNameEnabled,
              &presentation.IsStartCharacterDataEnabled, &presentation.IsCharacterPresentationEndEnabled}) {
            if (*step) return step->SetValue(false);
        }
        for (const auto& [layer, model] : Model<DialogueConversationsModel>().Conversations) {
            if (model->PendingDialogue) return Answer(*model);
        }
    }

  private:
    void Answer(DialogueModel& model) {
        std::vector<SceneChoice> choices;
        for (const auto& choice : model.Choices) {
            const auto tags = TagUtils::ParseTags(choice.Tags);
            const std::string* const item = tags.Find("requires");
            if (!item || Locator::Get<IItemsService>()->GetItem(*item)->IsOwned()) choices.push_back(choice);
        }
        if (!choices.empty()) {
            // Who has seen that there is no more yet does not ask again.
            const bool isContent = Model<ProgressModel>().IsComingSoonContentReached;
            const size_t made = Model<GameStateModel>().SelectedChoices.size();
            const size_t picked = isContent ? 0 : std::mt19937(seed_ * 7919 + made)() % choices.size();
            Locator::Get<RuntimeSceneService>()->SelectChoice(choices[picked].Index);
        }
        model.PendingDialogue = false;
    }

    const uint32_t seed_;
};

/** Only in a process of its own. */
[[noreturn]] void Live(const AppOptions& options, uint32_t seed, int64_t frames, const std::filesystem::path& file) {
    App app(options);
    Player player(seed);
    while (app.RunFrame()) {
        if (frames-- == 0) _exit(9);
        player.Act();
        if (Scenes::Active() == "FatalError") _exit(2);
        if (Scenes::Active() != "End") continue;
        std::map<std::string, std::string> models;
        for (const auto& model : SavedModel::All()) models[model->FileName] = model->ToJson();
        WriteFile(file, DescribeSavedGame(models));
        _exit(0);
    }
    _exit(3);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "many-lives FILE [SEED [FRAMES]]\n";
        return 2;
    }
    const uint32_t seed = count > 2 ? std::atoi(arguments[2]) : 1;
    const int64_t frames = count > 3 ? std::atoi(arguments[3]) : 0;
    AppOptions options{.Headless = true, .Stepped = true, .Width = 90, .Height = 160};
    options.Data = std::filesystem::temp_directory_path() / ("many-lives-" + std::to_string(getpid()));
    std::mt19937 dice(seed);
    int lives = 0, status = 0;
    do {
        const int64_t length = frames > 0 ? dice() % frames : -1;
        if (fork() == 0) Live(options, seed, length, arguments[1]);
        wait(&status);
    } while (++lives < 10000 && WIFEXITED(status) && WEXITSTATUS(status) == 9);
    std::filesystem::remove_all(options.Data);
    std::cout << lives << " lives, " << (WIFEXITED(status) && WEXITSTATUS(status) == 0 ? "done" : "failed") << "\n";
    return status != 0;
}
