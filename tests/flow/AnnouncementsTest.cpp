/*
 * Checks from which moment on a welcome announcement is due, for several ways of writing its date.
 * Each case stores one record, lets a new service check it, and reads from the shared model
 * whether it was chosen. The process's time zone is replaced meanwhile and put back at the end.
 */
#include <gtest/gtest.h>

#include "../state/Player.h"
#include "content/records/WelcomeInterstitialData.h"
#include "flow/WelcomeInterstitialService.h"
#include "state/database/DbService.h"
#include "state/models/DbModel.h"

namespace game {
namespace {

struct SomeScreens : ScreenManager {
    Task<> ShowScreen(std::string, CancellationToken) override { return {}; }
};

/** Where midnight is skipped when summer time begins. */
TEST(AnnouncementsTest, AreThereFromTheirMomentOn) {
    const char* const zone = std::getenv("TZ");
    // Copied, because setenv may invalidate the text that getenv returned.
    const std::string before = zone ? zone : "";
    // Summer time starts at 24:00 on September's first Saturday. In 2025 clocks therefore jump
    // from midnight to 01:00 on September 7, the day used below.
    setenv("TZ", "<-04>4<-03>,M9.1.6/24,M4.1.6/24", 1);
    tzset();
    const auto folder = std::filesystem::temp_directory_path() / ("announcements-" + std::to_string(getpid()));
    {
        PlayersDevice device({.Data = folder});
        Locator::Register<IScreenManager>(std::make_shared<SomeScreens>());
        Locator::Register<IDbService>(std::make_shared<DbService>(Model<DbModel>().Database));
        const std::time_t twoHoursAgo = std::chrono::system_clock::to_time_t(Time::Date()) - 7200;
        char universal[32];
        std::strftime(universal, sizeof universal, "%Y-%m-%dT%H:%M:%S", std::gmtime(&twoHoursAgo));
        const struct {
            // Without the Z the same text is local time, three or four hours behind universal
            // time, and so still one or two hours ahead.
            std::string Date;
            bool IsDue;
        } cases[] = {{std::string(universal) + "Z", true},
                     {universal, false},
                     {"2025-09-07", true},
                     {"2025-09-07 18:00", true},
                     {"09/07/2025", true},
                     {"2025-02-30", false},
                     {"2025-06-05 soon", false}};
        for (const auto& one : cases) {
            const auto record = std::make_shared<WelcomeInterstitialData>();
            record->Date = one.Date;
            Locator::Get<IDataManager>()->UpdateData(Records<WelcomeInterstitialData>{{"news", record}});
            // Clears the previous case's result, which would otherwise pass for this one's.
            Model<WelcomeInterstitialModel>().Data = nullptr;
            device.Wait(std::make_shared<WelcomeInterstitialService>()->CheckToShowInterstitial({}));
            EXPECT_EQ(Model<WelcomeInterstitialModel>().Data != nullptr, one.IsDue) << one.Date;
        }
    }
    std::filesystem::remove_all(folder);
    before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), 1);
    tzset();
}

}  // namespace
}  // namespace game
