#pragma once

#include "avatar/IRuntimeAvatar.h"
#include "engine/core/Event.h"

namespace game {

/**
 * The avatars that exist, shown or hidden, by the TRN of their record. Each is made once, however many ask for it, and
 * stays until it is destroyed here.
 *
 *     const auto avatar = co_await avatars->DisplayAvatar(character->AvatarTRN, token, true, false, true);
 *     if (!avatar || token.IsCancelled()) co_return;
 *     avatar->AvatarSceneObject()->SetParent(place);
 */
class IAvatarManager {
  public:
    using AvatarTask = Task<std::shared_ptr<IRuntimeAvatar>>;

    virtual ~IAvatarManager() = default;

    /** Tells of a new avatar, and whether it was made because somebody needed it at once. */
    Event<const Avatar&, bool> OnAvatarInstantiated;
    /** A deactivated one is shown again. */
    Event<const std::shared_ptr<IRuntimeAvatar>&, bool> OnAvatarReactivated;

    // ---- What each avatar plays, also while it does not exist. Names in lower case.

    virtual void ClearAvatarAnimations() = 0;
    virtual void SetAvatarAnimations(const OrderedMap<std::string, std::string>& animations) = 0;
    /** Plays at once when the avatar is seen, else when it is displayed the next time. */
    virtual void SetAvatarAnimation(const std::string& avatarTRN, const std::string& animationName) = 0;
    virtual OrderedMap<std::string, std::string> GetAllAvatarAnimations() const = 0;
    /** Empty when nothing is known. */
    virtual std::string GetAvatarAnimation(const std::string& avatarTRN) const = 0;

    // ---- Showing

    /**
     * Shows the avatar where it is, a new one at the spawn object. It plays its remembered animation if
     * `restoreAnimation`, else "neutral". None when it is cancelled, and for one that exists if
     * `ignoreIfAlreadyDisplayed`.
     */
    virtual AvatarTask DisplayAvatar(std::string avatarTRN, CancellationToken token, bool restoreAnimation,
                                     bool ignoreIfAlreadyDisplayed, bool isLazyLoad) = 0;
    virtual AvatarTask DisplayAvatar(std::shared_ptr<const Avatar> data, CancellationToken token, bool restoreAnimation,
                                     bool ignoreIfAlreadyDisplayed, bool isLazyLoad) = 0;
    /**
     * Makes the avatar ahead of time and hides it; with `deactivate` it also gives its pictures free until it is
     * displayed. The animation that it is to play stays as it was set. One that is being made is only waited for.
     */
    virtual AvatarTask PreloadAvatar(std::string avatarTRN, CancellationToken token, bool ignoreIfAlreadyDisplayed,
                                     bool deactivate) = 0;
    virtual void HideAvatar(const std::string& avatarTRN) = 0;
    /** To be called when this avatar's record has changed: avatars that take over from it are dressed anew. */
    virtual void RefreshRelatives(const std::string& avatarTRN) = 0;
    /** Puts all avatars back under the spawn object, hidden. To be called before their parents are destroyed. */
    virtual void ResetAllAvatarsToSpawnPosition() = 0;
    virtual void ResetAvatarToSpawnPosition(const std::string& avatarTRN) = 0;

    // ---- What there is

    virtual bool AvatarIsInstantiated(const std::string& avatarTRN) const = 0;
    virtual bool IsAvatarBeingCreated(const std::string& avatarTRN) const = 0;
    /** None when it does not exist (yet). */
    virtual std::shared_ptr<IRuntimeAvatar> GetAvatar(const std::string& avatarTRN) const = 0;
    virtual std::vector<std::shared_ptr<IRuntimeAvatar>> GetInstantiatedAvatars() const = 0;
    virtual std::vector<std::shared_ptr<const Avatar>> GetAvatarsBeingCreated() const = 0;
    virtual std::optional<AvatarTask> GetAvatarInstantiationTask(const std::string& avatarTRN) const = 0;

    // ---- Coming and going. These answer whether there was such an avatar.

    virtual bool DestroyAvatar(const std::string& avatarTRN) = 0;
    /** Hides it and gives its pictures free. */
    virtual bool DeactivateAvatar(const std::string& avatarTRN) = 0;
    /** Avatars that are being made are made again, from the records as they are by then. */
    virtual void DestroyAllAvatars() = 0;
    /** Adds an avatar that was made elsewhere. The first one under its TRN stays. */
    virtual void AddAvatar(const std::string& avatarTRN, std::shared_ptr<IRuntimeAvatar> runtimeAvatar) = 0;
    /** Forgets the avatar, and what it plays, without destroying it. */
    virtual void RemoveAvatar(const std::string& avatarTRN) = 0;
};

}  // namespace game
