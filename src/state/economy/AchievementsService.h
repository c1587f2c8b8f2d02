/*
 * Declares the service that holds the achievements by TRN and forwards their status changes.
 */
#pragma once

#include "state/economy/IAchievementsService.h"

namespace game {

class AchievementsService : public IAchievementsService {
  public:
    explicit AchievementsService(Achievements achievementsToSet);
    std::vector<std::shared_ptr<RuntimeAchievement>> GetAchievements() const override;
    void SetTracking(bool isActive) override;
    std::shared_ptr<RuntimeAchievement> GetAchievement(const std::string& trn) const override;
    bool AchievementsAvailableToClaim() const override;
    void SetAchievements(Achievements achievementsToSet) override;
    void DebugSetAllAvailableAchievementsToClaimable() override;
    void DebugSetOneAvailableAchievementToClaimable() override;
    // An empty set shuts down every achievement held so far, so none can be completed or claimed
    // afterwards.
    void Shutdown() { SetAchievements({}); }

  private:
    Achievements achievements_;
    // Subscriptions to the achievements in the set; they have to be cleared whenever it is
    // replaced.
    Connections listening_;
};

}  // namespace game
