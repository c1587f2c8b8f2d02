/*
 * Takes achievements from available through claimable to claimed and pays their reward. Each
 * RuntimeAchievement stores its status as a text in the database and, while tracked, watches its
 * conditions there; once all are met it becomes claimable, and ClaimAchievement pays through the
 * currency service. AchievementsService holds the set and passes status changes on as one event.
 * Currency service, database, settings and data manager must be in the locator before
 * CreateAchievements runs.
 */
#include "state/economy/AchievementsService.h"

#include <numeric>

#include "content/ApplicationSettings.h"
#include "content/data/DataManager.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "state/economy/Conditions.h"
#include "state/models/BadgeModel.h"

namespace game {
namespace {

constexpr auto CHANNEL = "ActorSystem";
// The order must follow the values of the enum, because SetStatus uses the status as an index.
constexpr std::pair<AchievementStatus, const char*> STATUSES[] = {{AchievementStatus::Available, "available"},
                                                                  {AchievementStatus::Claimable, "claimable"},
                                                                  {AchievementStatus::Claimed, "claimed"}};

// An empty text means a new achievement and is no error. An unknown text is logged and counts as
// available too.
AchievementStatus ParseStatus(const std::string& text) {
    for (const auto& [status, name] : STATUSES) {
        if (text == name) return status;
    }
    if (!text.empty()) Debug::LogError("Invalid status type: " + text, CHANNEL);
    return AchievementStatus::Available;
}

}  // namespace

// ---- RuntimeAchievement

RuntimeAchievement::RuntimeAchievement(std::shared_ptr<const Achievement> data,
                                       std::shared_ptr<ICurrencyService> currencyService,
                                       std::shared_ptr<IDbService> dbService, bool areDebugMenusEnabled)
    : Data(std::move(data)),
      currencyService_(std::move(currencyService)),
      dbService_(std::move(dbService)),
      areDebugMenusEnabled_(areDebugMenusEnabled),
      statusKey_("achievements.status." + Data->TRN) {
    const std::string saved = dbService_->Exists(statusKey_) ? dbService_->Load<std::string>(statusKey_) : "";
    status_ = ParseStatus(saved);
    // Gives a new achievement its key at once, so the database lists it before anything has
    // happened to it.
    if (saved.empty()) dbService_->Save(statusKey_, STATUSES[0].second);
    // May complete the achievement right here if the database already meets the conditions. Nobody
    // can have subscribed to OnStatusChanged yet, but the status is saved.
    SetTracking(true);
}

RuntimeAchievement::~RuntimeAchievement() = default;

void RuntimeAchievement::SetTracking(bool isActive) {
    // Each call starts afresh, so tracking twice does not double the conditions. After Shutdown
    // the list stays empty for good.
    conditions_.clear();
    if (!isActive || isShutDown_) return;
    const auto complete = [this] {
        const bool isMet = std::all_of(conditions_.begin(), conditions_.end(),
                                       [](const auto& condition) { return condition->IsCompleted(); });
        // The status check keeps an achievement that was claimable or claimed in an earlier
        // session from completing again when its conditions are met on loading.
        if (status_ == AchievementStatus::Available && isMet) Complete();
    };
    // All conditions are in the list before the first Init. Otherwise the first of two, if met,
    // would find itself alone and complete the achievement. With no conditions nothing calls
    // `complete`, so the achievement stays available.
    for (const auto& condition : Data->Conditions) {
        conditions_.push_back(std::make_shared<RuntimeCondition>(condition, dbService_, complete));
    }
    // Goes through a copy because completing notifies listeners, and one that calls SetTracking
    // would clear the list during the loop.
    for (const auto& condition : std::vector(conditions_)) condition->Init();
}

void RuntimeAchievement::Shutdown() {
    isShutDown_ = true;
    conditions_.clear();
}

float RuntimeAchievement::GetProgress() const {
    return std::accumulate(conditions_.begin(), conditions_.end(), 0.0f,
                           [](float sum, const auto& condition) { return sum + condition->Progress(); });
}
float RuntimeAchievement::GetTargetValue() const { return static_cast<float>(conditions_.size()); }

void RuntimeAchievement::SetStatus(AchievementStatus status) {
    // Set before the save, whose listeners may come back here and must meet the new status.
    // OnStatusChanged is left to the callers, who raise it when their own work is done.
    status_ = status;
    dbService_->Save(statusKey_, STATUSES[static_cast<int>(status)].second);
}

void RuntimeAchievement::Complete() {
    SetStatus(AchievementStatus::Claimable);
    Debug::Log("Achievement completed: " + Data->NameLocKey, CHANNEL);
    OnStatusChanged.Notify(*this);
}

void RuntimeAchievement::ClaimAchievement() {
    if (status_ != AchievementStatus::Claimable || isShutDown_) return;
    // Changed before the reward is paid: a second claim made from within Save or Adjust is then
    // turned away by the check above.
    SetStatus(AchievementStatus::Claimed);
    currencyService_->Adjust(Data->Reward);
    // This achievement is claimed by now, so the badge is set only if another one is waiting.
    if (Locator::Get<IAchievementsService>()->AchievementsAvailableToClaim()) {
        Model<BadgeModel>().SetBadge("RewardBadge", true);
    }
    Debug::Log("Achievement claimed: " + Data->NameLocKey, CHANNEL);
    OnStatusChanged.Notify(*this);
}

void RuntimeAchievement::DebugSetToClaimable() {
    if (areDebugMenusEnabled_ && !isShutDown_ && status_ == AchievementStatus::Available) Complete();
}

// ---- AchievementsService

AchievementsService::AchievementsService(Achievements achievementsToSet) {
    SetAchievements(std::move(achievementsToSet));
    SetTracking(true);
}

std::vector<std::shared_ptr<RuntimeAchievement>> AchievementsService::GetAchievements() const {
    std::vector<std::shared_ptr<RuntimeAchievement>> all;
    for (const auto& [trn, achievement] : achievements_) all.push_back(achievement);
    return all;
}

void AchievementsService::SetTracking(bool isActive) {
    listening_.Clear();
    // GetAchievements returns a copy, so a listener may replace the set while this loop runs.
    for (const auto& achievement : GetAchievements()) {
        if (isActive) {
            listening_ += achievement->OnStatusChanged.Subscribe(
                [this](RuntimeAchievement& changed) { OnAchievementStatusUpdated.Notify(changed); });
        }
        // Comes after the subscription because tracking may complete an achievement at once, and
        // that change has to be passed on too.
        achievement->SetTracking(isActive);
    }
}

std::shared_ptr<RuntimeAchievement> AchievementsService::GetAchievement(const std::string& trn) const {
    const auto* const achievement = achievements_.Find(trn);
    return achievement ? *achievement : nullptr;
}

bool AchievementsService::AchievementsAvailableToClaim() const {
    return std::any_of(achievements_.begin(), achievements_.end(),
                       [](const auto& entry) { return entry.second->Status() == AchievementStatus::Claimable; });
}

void AchievementsService::SetAchievements(Achievements achievementsToSet) {
    // Somebody may still hold an old achievement, whose reward must not be paid a second time.
    listening_.Clear();
    // The new set is in place before the old achievements are shut down. It is not subscribed to
    // here: SetTracking(true) has to follow, as in the constructor, for its changes to be passed
    // on.
    for (const auto& [trn, achievement] : std::exchange(achievements_, std::move(achievementsToSet))) {
        achievement->Shutdown();
    }
}

void AchievementsService::DebugSetAllAvailableAchievementsToClaimable() {
    for (const auto& achievement : GetAchievements()) achievement->DebugSetToClaimable();
}

void AchievementsService::DebugSetOneAvailableAchievementToClaimable() {
    for (const auto& achievement : GetAchievements()) {
        // Takes the first one in the order of the set. With debug menus off the call changes
        // nothing.
        if (achievement->Status() == AchievementStatus::Available) return achievement->DebugSetToClaimable();
    }
    Debug::LogError("No available achievement found.", CHANNEL);
}

IAchievementsService::Achievements AchievementUtils::CreateAchievements() {
    const auto currency = Locator::Get<ICurrencyService>();
    const auto database = Locator::Get<IDbService>();
    const bool areDebugMenusEnabled = Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled;
    IAchievementsService::Achievements achievements;
    for (const auto& [trn, achievement] : Locator::Get<IDataManager>()->GetByType<Achievement>()) {
        achievements.Set(trn,
                         std::make_shared<RuntimeAchievement>(achievement, currency, database, areDebugMenusEnabled));
    }
    return achievements;
}

class AchievementServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        // Kept as the concrete type because Shutdown below calls a method that class declares
        // itself.
        service_ = std::make_shared<AchievementsService>(AchievementUtils::CreateAchievements());
        Locator::Register<IAchievementsService>(service_);
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        service_->Shutdown();
        Locator::Unregister<IAchievementsService>();
    }

  private:
    std::shared_ptr<AchievementsService> service_;
};
REGISTER_COMPONENT(AchievementServiceInitializer)

}  // namespace game
