// Plays the whole game by itself, on the real stage with its real screens, and dies now and then:
//
//     many-lives FILE [SEED [FRAMES [LOSSES [CONTENT...]]]]
//
// It lives for up to so many frames at a time, or for ever without FRAMES, and goes on each time with what is saved. At
// the end FILE holds the saved game as text: the same for the same seed, however often the game died.
//
// With LOSSES, the player has three devices and takes one, then another. Of a hundred requests to their cloud, so many
// fail. In between, they only look at a device without a connection. Each time it is held in another way and speaks
// another language. All begin with the first CONTENT, if such folders are given, and get the next ones as updates. They
// have to end with the same journey, and to ask which one it is at most once for each change; without losses, never.
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <random>

#include "../../story/SavedGame.h"
#include "../Player.h"
#include "../parts/FolderCloud.h"
#include "app/App.h"
#include "engine/core/Files.h"
#include "engine/scene/Scenes.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/SavedModels.h"
#include "framework/ui/ModalModel.h"
#include "state/files/DelayedSavingManager.h"
#include "state/files/ISavePoints.h"
#include "state/models/ProgressSnapshotsModel.h"

using namespace game;

namespace {

constexpr int DONE = 0, FAILED = 2, DIED = 9, DIED_ASKED = 10, DEVICES = 3;

/** One life of the game, in one process. */
class Life {
  public:
    Life(const AppOptions& options, uint32_t seed, std::shared_ptr<FolderCloud> cloud)
        : cloud_(std::move(cloud)), app_(Connected(options)), player_(seed) {
        // Without another seed, each life makes the ids of the one before again.
        Random::Seed(std::random_device()());
    }

    /** Plays until the life ends in the middle, or the story is over. `isLast`: the other device is next. */
    [[noreturn]] void Play(int64_t frames, bool isLast) {
        while (app_.RunFrame()) {
            if (frames-- == 0) {
                if (isLast) Send();
                _exit(wasAsked_ ? DIED_ASKED : DIED);
            }
            Answer("DataConflictCloudButton");
            player_.Act();
            if (Scenes::Active() == "FatalError") _exit(FAILED);
            if (Scenes::Active() != "End") continue;
            Send();
            _exit(DONE);
        }
        _exit(3);
    }

    /** Opens the game and does nothing in it. */
    [[noreturn]] void Look(int64_t frames) {
        while (app_.RunFrame() && frames-- > 0) {
            if (Scenes::Active() == "MainMenu") player_.Act();
        }
        _exit(DIED);
    }

    /** Writes the saved game that the player has here after a start, and how far its journey has come. */
    [[noreturn]] void Tell(const char* button, const std::filesystem::path& file,
                           const std::filesystem::path& journey) {
        const auto isThere = [] { return Scenes::Active() == "MainMenu" || Scenes::Active() == "End"; };
        for (int frames = 0; frames < 300; frames += isThere()) {
            if (!app_.RunFrame()) _exit(3);
            Answer(button);
        }
        Send();
        auto& beginnings = Model<ProgressSnapshotsModel>().Snapshots;
        auto whole = beginnings;
        for (auto& [checkpoint, snapshot] : whole) {
            const auto reading = ProgressSnapshot::Read(snapshot);
            while (!reading.IsDone()) app_.RunFrame();
            snapshot = reading.Result();
        }
        beginnings = whole;
        std::map<std::string, std::string> models;
        std::string steps;
        for (const auto& model : SavedModel::All()) {
            models[model->FileName] = model->ToJson();
            steps += model->JourneyPlace() + "\n";
        }
        WriteFile(journey, steps);
        // The story's random seed differs from run to run.
        static const Pattern chance(R"re(\\*"random\\*":\[\d+,\d+\],)re");
        WriteFile(file, chance.Replace(DescribeSavedGame(models), [](std::string_view) { return ""; }));
        _exit(wasAsked_ ? DIED_ASKED : DONE);
    }

  private:
    const AppOptions& Connected(const AppOptions& options) const {
        if (cloud_) VarnetGamesSdk::Instance().BlobStoreApi = cloud_;
        return options;
    }

    /** Chooses the journey of this button when asked. What cannot be read is tried again. */
    void Answer(const char* button) {
        const auto screens = Locator::GetAll<IScreenManager>();
        if (screens.empty() || !screens.front()->IsScreenOpened(UIConstants::MODAL_SCREEN_ID)) return;
        const auto modal = Locator::Get<ModalModel>();
        const auto texts = Locator::Get<ILocalizationManager>();
        const auto says = [&](const std::string& text, const char* key) {
            return text == texts->GetLocalizedText(key);
        };
        const bool isConflict = says(modal->TitleText, "DataConflictTitle");
        if (!isConflict && !says(modal->TitleText, "DataUnreadableTitle")) return;
        const bool isNegative = isConflict && says(modal->NegativeButtonText, button);
        const auto callback = (isNegative ? modal->OnNegativeButtonCallback : modal->OnPositiveButtonCallback).Value();
        modal->Reset();
        screens.front()->CloseScreen(UIConstants::MODAL_SCREEN_ID).Forget();
        callback();
        wasAsked_ |= isConflict;
    }

    /** The player puts the device away, and it has a good connection for a while. */
    void Send() {
        if (!cloud_) return;
        cloud_->Losses = 0;
        // The game may have started only just now.
        while (Locator::GetAll<ISavePoints>().empty() && app_.RunFrame()) Answer("DataConflictCloudButton");
        const auto wait = [this](const Task<>& task) {
            while (!task.IsDone()) app_.RunFrame();
        };
        // A game that began without the cloud looks for it once a minute.
        for (const double seconds : {61, 3}) {
            for (const double end = Time::Now() + seconds; Time::Now() < end;) app_.RunFrame();
            wait(Locator::Get<ISavePoints>()->Save());
        }
        wait(Locator::Get<DelayedSavingManager>()->FlushTask());
    }

    const std::shared_ptr<FolderCloud> cloud_;
    App app_;
    Player player_;
    bool wasAsked_ = false;
};

/** Runs a life in a process of its own. */
template <class Live>
int ExitCodeOf(Live live) {
    if (fork() == 0) live();
    int status = 0;
    wait(&status);
    return WIFEXITED(status) ? WEXITSTATUS(status) : FAILED;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "many-lives FILE [SEED [FRAMES [LOSSES [CONTENT...]]]]\n";
        return 2;
    }
    const auto number = [&](int place, int otherwise) {
        return count > place ? std::atoi(arguments[place]) : otherwise;
    };
    const uint32_t seed = number(2, 1);
    const int64_t frames = number(3, 0);
    const int losses = number(4, -1);
    const std::filesystem::path file = arguments[1];
    const auto folder = std::filesystem::temp_directory_path() / ("many-lives-" + std::to_string(getpid()));
    std::mt19937 dice(seed);
    int lives = 0, device = 0, changes = 0, questions = 0, code = DIED;
    const std::vector<std::string> contents(arguments + std::min(count, 5), arguments + count);
    std::array<size_t, DEVICES> updates{};
    const auto live = [&](int onDevice, int lost) {
        AppOptions options{.Headless = true,
                           .Stepped = true,
                           .Width = 90,
                           .Height = 160,
                           .Language = "en_US",
                           .Data = folder / std::to_string(onDevice)};
        std::shared_ptr<FolderCloud> cloud;
        if (losses >= 0) {
            cloud = std::make_shared<FolderCloud>(folder / "cloud");
            cloud->Losses = lost;
            cloud->Dice.seed(seed * 10000 + lives);
            std::minstd_rand habits(seed * 10000 + lives);
            if (habits() % 2) {
                std::swap(options.Width, options.Height);
                options.Orientation = OrlundScreenOrientation::Landscape;
            }
            options.Language = std::array{"en_US", "de_DE", "ja_JP"}[habits() % 3];
            if (!contents.empty()) options.Content = contents[updates[onDevice]];
        }
        return Life(options, seed, cloud);
    };
    const auto another = [&] { return (device + 1 + static_cast<int>(dice() % (DEVICES - 1))) % DEVICES; };
    do {
        const int64_t length = frames > 0 ? dice() % frames : -1;
        const bool isLast = losses >= 0 && dice() % 3 == 0;
        code = ExitCodeOf([&] { live(device, losses).Play(length, isLast); });
        questions += code == DIED_ASKED;
        if (isLast && code != DONE) device = another(), ++changes;
        if (losses < 0 || dice() % 2) continue;
        const int looked = another();
        if (updates[looked] + 1 < contents.size() && dice() % 4 == 0) ++updates[looked];
        ExitCodeOf([&] { live(looked, 100).Look(dice() % 2000); });
    } while (++lives < 10000 && (code == DIED || code == DIED_ASKED));
    bool isWell = code == DONE;
    std::vector<std::string> told;
    for (int i = 0; i < DEVICES; ++i) {
        if (!isWell || (losses < 0 && i > 0)) continue;
        const int teller = (device + i) % DEVICES;
        const char* const button = teller == device ? "DataConflictLocalButton" : "DataConflictCloudButton";
        code = ExitCodeOf([&] { live(teller, 0).Tell(button, file, folder / "journey"); });
        questions += code == DIED_ASKED;
        isWell = code == DONE || code == DIED_ASKED;
        told.push_back(ReadFile(folder / "journey").value_or(""));
    }
    isWell = isWell && std::ranges::count(told, told.front()) == std::ssize(told);
    isWell = isWell && questions <= (losses > 0 ? changes : 0);
    std::filesystem::remove_all(folder);
    std::cout << lives << " lives, " << changes << " changes of the device, " << questions << " questions, "
              << (isWell ? "done" : "failed") << "\n";
    return !isWell;
}
