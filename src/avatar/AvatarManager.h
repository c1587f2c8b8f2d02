/*
 * Holds the state behind showing avatars: maps keyed by TRN for finished avatars, for displays
 * under way and for animation names. Display and preload calls are asynchronous and pass through
 * the map of creations; a new avatar joins the finished ones when its creation succeeds. Lookups
 * answer from these maps at once, so while a live avatar is being shown again it is both
 * instantiated and being created.
 */
#pragma once

#include "avatar/IAvatarDisplayer.h"
#include "avatar/IAvatarManager.h"

namespace game {

class AvatarManager : public IAvatarManager, public std::enable_shared_from_this<AvatarManager> {
  public:
    explicit AvatarManager(std::shared_ptr<IAvatarDisplayer> displayer) : displayer_(std::move(displayer)) {}

    void ClearAvatarAnimations() override { animations_.Clear(); }
    void SetAvatarAnimations(const OrderedMap<std::string, std::string>& animations) override;
    void SetAvatarAnimation(const std::string& avatarTRN, const std::string& animationName) override;
    // Returns a copy; later changes do not reach the caller.
    OrderedMap<std::string, std::string> GetAllAvatarAnimations() const override { return animations_; }
    std::string GetAvatarAnimation(const std::string& avatarTRN) const override;

    AvatarTask DisplayAvatar(std::string avatarTRN, CancellationToken token, bool restoreAnimation,
                             bool ignoreIfAlreadyDisplayed, bool isLazyLoad) override;
    AvatarTask DisplayAvatar(std::shared_ptr<const Avatar> data, CancellationToken token, bool restoreAnimation,
                             bool ignoreIfAlreadyDisplayed, bool isLazyLoad) override;
    AvatarTask PreloadAvatar(std::string avatarTRN, CancellationToken token, bool ignoreIfAlreadyDisplayed,
                             bool deactivate) override;
    void HideAvatar(const std::string& avatarTRN) override;
    void RefreshRelatives(const std::string& avatarTRN) override;
    void ResetAllAvatarsToSpawnPosition() override;
    void ResetAvatarToSpawnPosition(const std::string& avatarTRN) override;

    bool AvatarIsInstantiated(const std::string& avatarTRN) const override { return GetAvatar(avatarTRN) != nullptr; }
    bool IsAvatarBeingCreated(const std::string& avatarTRN) const override { return creations_.Contains(avatarTRN); }
    std::shared_ptr<IRuntimeAvatar> GetAvatar(const std::string& avatarTRN) const override;
    std::vector<std::shared_ptr<IRuntimeAvatar>> GetInstantiatedAvatars() const override;
    std::vector<std::shared_ptr<const Avatar>> GetAvatarsBeingCreated() const override;
    // Empty when nothing is under way, and also in the short span before the entry has its Result.
    std::optional<AvatarTask> GetAvatarInstantiationTask(const std::string& avatarTRN) const override;

    bool DestroyAvatar(const std::string& avatarTRN) override;
    bool DeactivateAvatar(const std::string& avatarTRN) override;
    void DestroyAllAvatars() override;
    void AddAvatar(const std::string& avatarTRN, std::shared_ptr<IRuntimeAvatar> runtimeAvatar) override;
    void RemoveAvatar(const std::string& avatarTRN) override;

  private:
    // One display under way, kept from just before its task begins until that task has ended.
    struct Creation {
        std::shared_ptr<const Avatar> Data;
        // Belongs to the caller who began; waiters use it to tell a creation given up from one
        // that gave nothing.
        CancellationToken Token;
        // Set once Create or ShowAgain has returned its task.
        std::optional<AvatarTask> Result;
    };
    AvatarTask Create(std::shared_ptr<const Avatar> data, CancellationToken token, bool restoreAnimation,
                      bool isLazyLoad);
    AvatarTask ShowAgain(std::shared_ptr<IRuntimeAvatar> avatar, CancellationToken token, bool restoreAnimation,
                         bool isLazyLoad);
    void Animate(IRuntimeAvatar& avatar, bool restoreAnimation);
    void Park(IRuntimeAvatar& avatar);

    const std::shared_ptr<IAvatarDisplayer> displayer_;
    // May hold avatars whose scene object is gone, so look them up with GetAvatar.
    OrderedMap<std::string, std::shared_ptr<IRuntimeAvatar>> avatars_;
    OrderedMap<std::string, Creation> creations_;
    // May name avatars that do not exist yet: an animation can be chosen before the first showing.
    OrderedMap<std::string, std::string> animations_;
    /** How often DestroyAllAvatars was called. */
    int generation_ = 0;
};

}  // namespace game
