#pragma once

#include "state/database/IDbService.h"
#include "state/economy/ICurrencyService.h"
#include "state/economy/Rewards.h"

namespace game {

enum class AchievementStatus { Available = 0, Claimable = 1, Claimed = 2 };

/** A condition of an achievement, which follows its key of the database. Once met, it stays met. */
class RuntimeCondition;

/** An achievement of this player. Becomes claimable when all its conditions are met. */
class RuntimeAchievement {
  public:
    RuntimeAchievement(std::shared_ptr<const Achievement> data, std::shared_ptr<ICurrencyService> currencyService,
                       std::shared_ptr<IDbService> dbService, bool areDebugMenusEnabled);
    ~RuntimeAchievement();
    RuntimeAchievement(const RuntimeAchievement&) = delete;

    const std::shared_ptr<const Achievement> Data;
    Event<RuntimeAchievement&> OnStatusChanged;

    AchievementStatus Status() const { return status_; }
    void SetTracking(bool isActive);
    /** The parts of all conditions that are met, and how many there are. Both 0 while it is not tracked. */
    float GetProgress() const;
    float GetTargetValue() const;
    /** Pays the reward, once, when it is claimable. */
    void ClaimAchievement();
    /** Does nothing without debug menus. */
    void DebugSetToClaimable();
    /** Ends an achievement that another one replaces: it stays as it is, and cannot be claimed. */
    void Shutdown();

  private:
    void SetStatus(AchievementStatus status);
    void Complete();

    const std::shared_ptr<ICurrencyService> currencyService_;
    const std::shared_ptr<IDbService> dbService_;
    const bool areDebugMenusEnabled_;
    const std::string statusKey_;
    AchievementStatus status_ = AchievementStatus::Available;
    bool isShutDown_ = false;
    std::vector<std::shared_ptr<RuntimeCondition>> conditions_;
};

class IAchievementsService {
  public:
    using Achievements = OrderedMap<std::string, std::shared_ptr<RuntimeAchievement>>;

    virtual ~IAchievementsService() = default;
    /** Raised while the achievements are tracked. */
    Event<RuntimeAchievement&> OnAchievementStatusUpdated;

    virtual std::vector<std::shared_ptr<RuntimeAchievement>> GetAchievements() const = 0;
    virtual void SetTracking(bool isActive) = 0;
    /** None when there is none. */
    virtual std::shared_ptr<RuntimeAchievement> GetAchievement(const std::string& trn) const = 0;
    virtual bool AchievementsAvailableToClaim() const = 0;
    /** Replaces all. The service hears of the new ones from the next SetTracking(true) on. */
    virtual void SetAchievements(Achievements achievementsToSet) = 0;
    virtual void DebugSetAllAvailableAchievementsToClaimable() = 0;
    virtual void DebugSetOneAvailableAchievementToClaimable() = 0;
};

struct AchievementUtils {
    /** All achievements of the content, with what the database says of them. */
    static IAchievementsService::Achievements CreateAchievements();
};

}  // namespace game
