#include "flow/WelcomeInterstitialService.h"

#include <iomanip>
#include <sstream>

#include "content/data/DataManager.h"
#include "engine/core/Time.h"
#include "framework/models/SavedModels.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "state/database/IDbService.h"
#include "state/models/DbModel.h"

namespace game {
namespace {

constexpr auto LAST_SEEN_KEY = "welcomeInterstitial";

/**
 * As in "2026-01-15T18:00:00", "2026-01-15 18:00", "2026-01-15" or "01/15/2026": the player's time, or with a "Z"
 * behind it the same moment everywhere.
 */
std::optional<std::time_t> ParseDate(const std::string& text) {
    for (const char* const format : {"%Y-%m-%dT%H:%M:%S", "%Y-%m-%dT%H:%M", "%Y-%m-%d %H:%M:%S", "%Y-%m-%d %H:%M",
                                     "%Y-%m-%d", "%m/%d/%Y %H:%M:%S", "%m/%d/%Y"}) {
        std::tm date{};
        std::istringstream stream(text);
        stream >> std::get_time(&date, format);
        if (stream.fail()) continue;
        const std::string rest(std::istreambuf_iterator<char>(stream), {});
        std::tm universal = date;
        const std::time_t time = timegm(&universal);
        // There is no 30 February.
        if ((!rest.empty() && rest != "Z") || universal.tm_mday != date.tm_mday) continue;
        date.tm_isdst = -1;
        return rest.empty() ? std::mktime(&date) : time;
    }
    return {};
}

}  // namespace

Task<> WelcomeInterstitialService::CheckToShowInterstitial(CancellationToken token) {
    try {
        const auto& records = Locator::Get<IDataManager>()->GetByType<WelcomeInterstitialData>();
        if (records.IsEmpty()) co_return;
        const std::string lastSeen = Locator::Get<IDbService>()->Load<std::string>(LAST_SEEN_KEY);
        std::optional<std::time_t> latest = ParseDate(lastSeen);
        const std::time_t now = std::chrono::system_clock::to_time_t(Time::Date());
        std::shared_ptr<const WelcomeInterstitialData> due;
        for (const auto& [trn, record] : records) {
            const auto date = ParseDate(record->Date);
            if (!date) {
                Debug::LogError("Cannot parse Welcome Interstitial data. Value: " + record->Date, "Menu");
            } else if ((!latest || *date > *latest) && *date < now) {
                due = record;
                latest = date;
            }
        }
        if (!due) co_return;
        Model<WelcomeInterstitialModel>().Data = due;
        co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::WELCOME_INTERSTITIAL, token);
    } catch (const std::exception& error) {
        Debug::LogException("Error trying to show Welcome Interstitial", "AppLifeCycle", error);
    }
}

Task<> WelcomeInterstitialService::MarkAsSeen(WelcomeInterstitialData welcomeInterstitialData) {
    Locator::Get<IDbService>()->Save(LAST_SEEN_KEY, welcomeInterstitialData.Date);
    co_await Locator::Get<IModelFileHandler<DbModel>>()->SaveModel();
}

using WelcomeInterstitialServiceInitializer = ServiceModule<WelcomeInterstitialService, WelcomeInterstitialService>;
REGISTER_COMPONENT(WelcomeInterstitialServiceInitializer)

}  // namespace game
