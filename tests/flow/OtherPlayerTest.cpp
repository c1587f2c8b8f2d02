/*
 * Checks that a replay or restart begun by one player leaves alone the game of another who signs
 * in meanwhile. BusyScreens causes the change: as soon as a service shows or clears a screen, ben
 * is signed in and moved to his own chapter. The test then looks whether that chapter survived.
 */
#include <gtest/gtest.h>

#include "../state/Player.h"
#include "state/flow/IReplayChapterService.h"
#include "state/flow/IRestartService.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {
namespace {

/** Somebody else signs in while screens come and go. */
struct BusyScreens : ScreenManager {
    explicit BusyScreens(std::shared_ptr<SimpleUserAuthenticationService> signIn) : SignIn(std::move(signIn)) {}
    Task<> ShowScreen(std::string, CancellationToken) override { return Clear({}); }
    Task<> Clear(CancellationToken) override {
        // The sign-in comes first, so that the move lands in ben's progress.
        SignIn->ChangeUser("ben");
        Model<ProgressModel>().MoveToChapter("chapter:bens");
        return {};
    }
    std::shared_ptr<SimpleUserAuthenticationService> SignIn;
};

TEST(OtherPlayerTest, KeepsTheirGameWhenTheFirstOneBeginsAgain) {
    const auto folder = std::filesystem::temp_directory_path() / ("other-player-" + std::to_string(getpid()));
    {
        PlayersDevice device({.Data = folder});
        Locator::Register<IScreenManager>(std::make_shared<BusyScreens>(device.SignIn));
        SceneObject* const modules = Instantiate(Assets::Add(std::make_unique<Template>(json::value{
            {"name", "modules"},
            {"components",
             {{"RestartServiceInitializer", json::object()}, {"ReplayChapterServiceInitializer", json::object()}}}})));
        for (const auto& module : modules->GetAll<IInitializable>()) module->Init();

        Chapter chapter;
        chapter.TRN = "chapter:1";
        Model<ProgressModel>().MoveToChapter(chapter.TRN);
        // The snapshot holds chapter:1. Put back after the change of player, it would overwrite
        // chapter:bens.
        Model<ProgressSnapshotsModel>().Snapshots.Set(chapter.TRN, ProgressSnapshot::Take());
        device.Wait(Locator::Get<IReplayChapterService>()->ReplayChapter(chapter, {}));
        EXPECT_EQ(Model<ProgressModel>().CurrentChapterTRN.Value(), "chapter:bens");

        device.SignIn->ChangeUser("anna");
        // anna asks for the restart, but the screens bring ben back, so it ends as cancelled.
        EXPECT_THROW(device.Wait(Locator::Get<IRestartService>()->Restart({}, true, true)), OperationCancelled);
        EXPECT_EQ(Model<ProgressModel>().CurrentChapterTRN.Value(), "chapter:bens");
    }
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace game
