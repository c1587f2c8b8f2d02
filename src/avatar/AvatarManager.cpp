/*
 * Keeps avatars by TRN: creates them through the displayer, shows, hides, parks and destroys them,
 * and remembers their animations. DisplayAvatar records a creation before it starts, so that later
 * callers for the same TRN wait for that task instead of building a second avatar. Create makes a
 * new avatar and ShowAgain brings back a live one; both look at the token after waiting. Create
 * also compares the generation counter, which DestroyAllAvatars raises. An avatar whose scene
 * object is gone is missing for every lookup through GetAvatar.
 */
#include "avatar/AvatarManager.h"

#include "avatar/model/AvatarSettings.h"
#include "content/data/DataManager.h"
#include "framework/TextCase.h"

namespace game {

namespace {

constexpr auto CHANNEL = "RuntimeAvatar";

void SetActive(const IRuntimeAvatar& avatar, bool active) {
    if (const auto object = avatar.AvatarSceneObject()) object->SetActive(active);
}

}  // namespace

// ---- Animations

void AvatarManager::SetAvatarAnimations(const OrderedMap<std::string, std::string>& animations) {
    for (const auto& [avatar, animation] : animations) SetAvatarAnimation(avatar, animation);
}

void AvatarManager::SetAvatarAnimation(const std::string& avatarTRN, const std::string& animationName) {
    // Names are stored in lower case, so "Wave" after "wave" is a repeat and changes nothing.
    const std::string name = ToLower(animationName);
    const std::string* const known = animations_.Find(avatarTRN);
    if (known && *known == name) return;
    Debug::Log((known ? "Avatar animation updated. TRN: " : "New avatar animation. TRN: ") + avatarTRN +
                   ". Animation: " + animationName,
               CHANNEL);
    animations_.Set(avatarTRN, name);
    const auto avatar = GetAvatar(avatarTRN);
    // GetAvatar gives only avatars that have an object, so the object needs no check. A hidden
    // avatar just has the name stored; Animate can pick it up at the next showing.
    if (avatar && avatar->AvatarSceneObject()->IsActive()) {
        avatar->ChangeAnimation(name, PlaybackParameters(false, false)).Forget();
    }
}

std::string AvatarManager::GetAvatarAnimation(const std::string& avatarTRN) const {
    const std::string* const name = animations_.Find(avatarTRN);
    return name ? *name : std::string();
}

/** Lets the avatar play its animation, without waiting for the loop. */
void AvatarManager::Animate(IRuntimeAvatar& avatar, bool restoreAnimation) {
    // A reference into the map, so falling back to "neutral" also replaces the stored name.
    std::string& name = animations_[avatar.Data().TRN];
    if (!restoreAnimation || name.empty()) name = "neutral";
    avatar.ChangeAnimation(name, PlaybackParameters(true, true)).Forget();
}

// ---- Showing

IAvatarManager::AvatarTask AvatarManager::DisplayAvatar(std::string avatarTRN, CancellationToken token,
                                                        bool restoreAnimation, bool ignoreIfAlreadyDisplayed,
                                                        bool isLazyLoad) {
    std::shared_ptr<const Avatar> data = Locator::Get<IDataManager>()->GetByTRN<Avatar>(avatarTRN);
    return DisplayAvatar(std::move(data), std::move(token), restoreAnimation, ignoreIfAlreadyDisplayed, isLazyLoad);
}

IAvatarManager::AvatarTask AvatarManager::DisplayAvatar(std::shared_ptr<const Avatar> data, CancellationToken token,
                                                        bool restoreAnimation, bool ignoreIfAlreadyDisplayed,
                                                        bool isLazyLoad) {
    if (!data) co_return nullptr;
    const std::string trn = data->TRN;
    // Null here means that nothing new was displayed, not that something failed. A hidden avatar
    // counts as displayed too, as long as its object exists.
    if (ignoreIfAlreadyDisplayed && GetAvatar(trn)) co_return nullptr;
    while (const auto running = GetAvatarInstantiationTask(trn)) {
        // Copied before the wait, because the entry may be gone once the wait is over. The loop
        // then looks again, as another waiter may have begun its own creation meanwhile.
        const CancellationToken theirs = creations_.At(trn).Token;
        const auto avatar = co_await *running;
        if (avatar) SetActive(*avatar, true);
        // Whoever began to make the avatar may have given up; then this caller makes it.
        if (avatar || token.IsCancelled() || !theirs.IsCancelled()) co_return avatar;
    }

    creations_.Set(trn, {data, token, std::nullopt});
    const auto live = GetAvatar(trn);
    const AvatarTask displaying =
        live ? ShowAgain(live, token, restoreAnimation, isLazyLoad) : Create(data, token, restoreAnimation, isLazyLoad);
    creations_[trn].Result = displaying;
    // Waiting for End alone lets the entry be removed before the result is read, even after a
    // failure; an entry left behind would keep IsAvatarBeingCreated true.
    co_await displaying.End();
    creations_.Remove(trn);
    co_return displaying.Result();
}

IAvatarManager::AvatarTask AvatarManager::Create(std::shared_ptr<const Avatar> data, CancellationToken token,
                                                 bool restoreAnimation, bool isLazyLoad) {
    // Noted before the wait. If DestroyAllAvatars runs meanwhile and raises it from 3 to 4, the
    // avatar just made is outdated: it is destroyed and built again from data looked up afresh.
    const int generation = generation_;
    const auto avatar = co_await displayer_->DisplayAvatar(*data, token);
    if (!avatar) co_return nullptr;
    if (token.IsCancelled()) {
        // The avatar is not in avatars_ yet, so DestroyAllAvatars would not reach it.
        avatar->Destroy();
        co_return nullptr;
    }
    if (generation != generation_) {
        avatar->Destroy();
        data = Locator::Get<IDataManager>()->GetByTRN<Avatar>(data->TRN);
        co_return co_await Create(data, token, restoreAnimation, isLazyLoad);
    }
    Animate(*avatar, restoreAnimation);
    // Stored before listeners are notified, so that they can find it by TRN. The return looks it
    // up once more and gives null if a listener destroyed it.
    AddAvatar(data->TRN, avatar);
    OnAvatarInstantiated.Notify(*data, isLazyLoad);
    co_return GetAvatar(data->TRN);
}

IAvatarManager::AvatarTask AvatarManager::ShowAgain(std::shared_ptr<IRuntimeAvatar> avatar, CancellationToken token,
                                                    bool restoreAnimation, bool isLazyLoad) {
    SetActive(*avatar, true);
    // Read before Activate, since it decides afterwards whether listeners hear of a reactivation.
    // An avatar that was merely hidden comes back without one.
    const bool wasDeactivated = avatar->IsDeactivated();
    if (wasDeactivated) co_await avatar->Activate(token);
    if (token.IsCancelled()) {
        // Giving up only hides the avatar again; it stays stored for the next request.
        SetActive(*avatar, false);
        co_return nullptr;
    }
    Animate(*avatar, restoreAnimation);
    if (wasDeactivated) OnAvatarReactivated.Notify(avatar, isLazyLoad);
    co_return avatar;
}

IAvatarManager::AvatarTask AvatarManager::PreloadAvatar(std::string avatarTRN, CancellationToken token,
                                                        bool ignoreIfAlreadyDisplayed, bool deactivate) {
    // Whoever has it made already may want to see it.
    while (const auto running = GetAvatarInstantiationTask(avatarTRN)) {
        const auto avatar = co_await *running;
        if (avatar || token.IsCancelled()) co_return avatar;
    }
    const auto avatar = co_await DisplayAvatar(avatarTRN, token, true, ignoreIfAlreadyDisplayed, false);
    // With ignoreIfAlreadyDisplayed, a live avatar ends up here as null and is neither deactivated
    // nor hidden.
    if (!avatar) co_return nullptr;
    if (deactivate) avatar->Deactivate();
    SetActive(*avatar, false);
    co_return avatar;
}

void AvatarManager::HideAvatar(const std::string& avatarTRN) {
    if (const auto avatar = GetAvatar(avatarTRN)) SetActive(*avatar, false);
}

void AvatarManager::RefreshRelatives(const std::string& avatarTRN) {
    for (const auto& [trn, relation] : Locator::Get<AvatarRelationships>()->AvatarRelations) {
        // Relations are keyed by the dependent avatar: an entry that names avatarTRN as its
        // related one has the avatar under its own key initialised anew.
        const auto relative = relation.RelatedAvatarTrn == avatarTRN ? GetAvatar(trn) : nullptr;
        if (relative) relative->Init({}).Forget();
    }
}

void AvatarManager::Park(IRuntimeAvatar& avatar) {
    const auto spawnObject = displayer_->GetSpawnObject();
    const auto object = avatar.AvatarSceneObject();
    if (!spawnObject || !object) return;
    // The parent comes first because position and scale are local: zero then means the spawn
    // object's own place.
    object->SetParent(spawnObject.Get());
    object->SetLocalPosition({});
    object->SetLocalScale({1, 1});
    object->SetActive(false);
}

void AvatarManager::ResetAllAvatarsToSpawnPosition() {
    for (const auto& avatar : GetInstantiatedAvatars()) Park(*avatar);
}

void AvatarManager::ResetAvatarToSpawnPosition(const std::string& avatarTRN) {
    if (const auto avatar = GetAvatar(avatarTRN)) Park(*avatar);
}

// ---- What there is

/** An avatar whose object went with its scene counts as none. */
std::shared_ptr<IRuntimeAvatar> AvatarManager::GetAvatar(const std::string& avatarTRN) const {
    const auto* const avatar = avatars_.Find(avatarTRN);
    return avatar && (*avatar)->AvatarSceneObject() ? *avatar : nullptr;
}

std::vector<std::shared_ptr<IRuntimeAvatar>> AvatarManager::GetInstantiatedAvatars() const {
    // A separate list, so callers may add or remove avatars while they walk it.
    std::vector<std::shared_ptr<IRuntimeAvatar>> all;
    for (const auto& [trn, avatar] : avatars_) {
        if (avatar->AvatarSceneObject()) all.push_back(avatar);
    }
    return all;
}

std::vector<std::shared_ptr<const Avatar>> AvatarManager::GetAvatarsBeingCreated() const {
    std::vector<std::shared_ptr<const Avatar>> all;
    for (const auto& [trn, creation] : creations_) all.push_back(creation.Data);
    return all;
}

std::optional<IAvatarManager::AvatarTask> AvatarManager::GetAvatarInstantiationTask(
    const std::string& avatarTRN) const {
    const Creation* const creation = creations_.Find(avatarTRN);
    return creation ? creation->Result : std::nullopt;
}

// ---- Coming and going

void AvatarManager::AddAvatar(const std::string& avatarTRN, std::shared_ptr<IRuntimeAvatar> runtimeAvatar) {
    // Only a live avatar blocks the new one; an entry whose object is gone is overwritten.
    if (GetAvatar(avatarTRN)) return Debug::LogError("Failed to add avatar " + avatarTRN, CHANNEL);
    avatars_.Set(avatarTRN, std::move(runtimeAvatar));
}

void AvatarManager::RemoveAvatar(const std::string& avatarTRN) {
    // This forgets the avatar and its animation but does not destroy it. It checks the entry
    // itself, so one whose object is gone can be removed too.
    if (!avatars_.Remove(avatarTRN)) return Debug::LogError("Failed to remove avatar " + avatarTRN, CHANNEL);
    animations_.Remove(avatarTRN);
}

bool AvatarManager::DestroyAvatar(const std::string& avatarTRN) {
    const auto avatar = GetAvatar(avatarTRN);
    if (!avatar) return false;
    // Removed first, so that nothing finds the avatar by TRN during Destroy; the local pointer
    // keeps it alive until then.
    RemoveAvatar(avatarTRN);
    avatar->Destroy();
    return true;
}

bool AvatarManager::DeactivateAvatar(const std::string& avatarTRN) {
    const auto avatar = GetAvatar(avatarTRN);
    if (!avatar) return false;
    if (!avatar->IsDeactivated()) {
        avatar->Deactivate();
        SetActive(*avatar, false);
    }
    return true;
}

void AvatarManager::DestroyAllAvatars() {
    ++generation_;
    // The exchange empties avatars_ before the first Destroy, so a call back into the manager
    // cannot change the map being walked. Animation names stay, unlike after DestroyAvatar.
    for (const auto& [trn, avatar] : std::exchange(avatars_, {})) avatar->Destroy();
}

}  // namespace game
