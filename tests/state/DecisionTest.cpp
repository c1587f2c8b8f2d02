/*
 * Checks Decide, which settles what to do with a device's copy of a saved game and the cloud's,
 * against a table of situations. Each row gives both copies, how they stand to each other and the
 * chosen side, and then the whole decision expected. The files are shared pointers and are
 * compared as such, so a row tells which copy was taken and not merely what text it holds. The
 * fixture points the persistent directory to a temporary folder.
 */
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/device/Preferences.h"
#include "state/files/SaveCopies.h"

using namespace game;

namespace {

using Standing = Copies::Standing;
using Found = Decision::Found;
using State = Copy::State;

const Bytes DEVICE = std::make_shared<std::string>("device"), CLOUD = std::make_shared<std::string>("cloud"),
            NOTHING = nullptr;

// Without a file the state is Missing, whatever was asked for, so a row cannot hold an absent copy
// that counts as whole.
Copy CopyOf(const Bytes& file, State is = State::Whole, bool isStray = false) {
    Copy copy;
    copy.File = file;
    copy.Is = file ? is : State::Missing;
    copy.Write.IsOfMoment = true;
    copy.IsStray = isStray;
    return copy;
}

struct DecisionTest : testing::Test {
    // The folder is declared further down but already has its value here, as members are
    // initialized before the constructor's body runs.
    DecisionTest() { SetDirectories({.Persistent = folder}); }
    ~DecisionTest() override {
        // Flushed first, so that preferences still waiting are not written after the folder has
        // been removed.
        Preferences::Get().Flush();
        std::filesystem::remove_all(folder);
    }

    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("decision-" + std::to_string(getpid()));
};

/** Which file the model is made of, what happens to the others, and where it is written next. */
TEST_F(DecisionTest, FollowsFromBothCopiesAndTheSide) {
    const auto backup = Copies::DeviceState::FromBackup, unreadable = Copies::DeviceState::Unreadable;
    const auto read = Copies::DeviceState::Read;
    const Copy device = CopyOf(DEVICE), cloud = CopyOf(CLOUD), none = CopyOf(NOTHING);
    // The fields up to IsOfUse are what Decide is given, the rest is what it must answer; the rows
    // are filled by position, so the order counts.
    const struct {
        const char* What;
        Copy Device, Cloud;
        // When the disk does not give the file, nothing is taken, replaced or forgotten, even with
        // the cloud ahead: a file that cannot be read now may still be there.
        Copies::DeviceState OnDevice;
        Standing Is;
        Side From;
        bool IsOfUse;
        Found Was;
        // Taken need not come from the side in From: copies that are alike yield the cloud's file
        // with From at Device. Replaced is the device's file where it is damaged or not
        // understood. Forgotten is mostly the copy that lost, but for copies that are alike it is
        // the cloud's, the same one that is taken.
        Bytes Taken, Replaced, Forgotten;
        // In these rows a copy is due only where the device's own file is not the one taken, and
        // writing anew is asked for only after a backup or a stray file.
        bool IsCopyDue, IsWrittenAnew, IsNews;
    } cases[] = {{"a new game", none, none, read, Standing::Same, Side::Device, true, Found::Whole, NOTHING, NOTHING,
                  NOTHING, false, false, false},
                 {"nothing new", device, device, read, Standing::Same, Side::Device, true, Found::Whole, DEVICE,
                  NOTHING, NOTHING, false, false, false},
                 {"alike", device, cloud, read, Standing::Alike, Side::Device, true, Found::Whole, CLOUD, NOTHING,
                  CLOUD, true, false, false},
                 {"played here", device, cloud, read, Standing::DeviceAhead, Side::Device, true, Found::Whole, DEVICE,
                  NOTHING, CLOUD, false, false, false},
                 {"played elsewhere", device, cloud, read, Standing::CloudAhead, Side::Cloud, true, Found::Whole, CLOUD,
                  NOTHING, DEVICE, true, false, true},
                 {"the cloud's journey lacks it", device, none, read, Standing::DeviceAhead, Side::Cloud, true,
                  Found::Whole, NOTHING, NOTHING, DEVICE, true, false, false},
                 {"from the backup", device, cloud, backup, Standing::DeviceAhead, Side::Device, true,
                  Found::FromBackup, DEVICE, NOTHING, CLOUD, false, true, true},
                 {"of another moment", CopyOf(DEVICE, State::Whole, true), none, read, Standing::NoCloud, Side::Device,
                  true, Found::Stray, DEVICE, NOTHING, NOTHING, false, true, true},
                 {"damaged, and the cloud has it", CopyOf(DEVICE, State::Damaged), cloud, read, Standing::CloudAhead,
                  Side::Cloud, true, Found::Whole, CLOUD, DEVICE, DEVICE, true, false, true},
                 {"not understood", device, none, read, Standing::NoCloud, Side::Device, false, Found::Damaged, NOTHING,
                  DEVICE, NOTHING, false, false, false},
                 {"the disk does not give it", none, cloud, unreadable, Standing::CloudAhead, Side::Device, true,
                  Found::Unreadable, NOTHING, NOTHING, NOTHING, false, false, false}};
    for (const auto& one : cases) {
        // Model and Storage stay null, so Decide has to reach its answer from the copies and their
        // standing alone.
        const Copies copies{.Model = nullptr,
                            .Storage = nullptr,
                            .Device = one.Device,
                            .Cloud = one.Cloud,
                            .OnDevice = one.OnDevice,
                            .Is = one.Is};
        const Decision decision = Decide(copies, one.From, false, one.IsOfUse);
        // The checks do not stop at a failure, and the text names the row, so one run shows all
        // rows that differ.
        EXPECT_EQ(decision.Was, one.Was) << one.What;
        EXPECT_EQ(decision.Taken, one.Taken) << one.What;
        EXPECT_EQ(decision.Replaced, one.Replaced) << one.What;
        EXPECT_EQ(decision.Forgotten, one.Forgotten) << one.What;
        EXPECT_EQ(decision.IsCopyDue, one.IsCopyDue) << one.What;
        EXPECT_EQ(decision.IsWrittenAnew, one.IsWrittenAnew) << one.What;
        EXPECT_EQ(decision.IsNews, one.IsNews) << one.What;
    }
}

}  // namespace
