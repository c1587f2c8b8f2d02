/*
 * Exchanges the place on the stage and the sound that belongs to it. SetLocationController looks
 * up the place, waits for its soft picture, and only then replaces the current controller, tells
 * the listeners and starts PlaySound and ShowLater, without waiting for these two. Since both go
 * on by themselves, they check after their waits whether what they work for still exists. The
 * initializer puts the manager into the Locator and takes it out again.
 */
#include "stage/places/LocationControllersManager.h"

#include "content/assets/IAssetManager.h"
#include "content/assets/LaterTries.h"
#include "content/audio/AudioUtils.h"
#include "content/data/DataManager.h"
#include "engine/motion/Tween.h"
#include "framework/services/ServiceModule.h"
#include "stage/places/SoftPicture.h"

namespace game {

REGISTER_COMPONENT(LocationControllersManagerInitializer)

namespace {

constexpr float NEW_LIGHT_SECONDS = 1.2f, SOUND_SECONDS = 1.5f;

Task<> Silence(Ref<AudioSource> source) {
    // Starts at the present volume, so a sound that had not reached its full volume fades from
    // where it is.
    co_await TweenValue<float>(source->Volume, 0, SOUND_SECONDS, [source](float now) { source->Volume = now; },
                               {.Target = source})
        .End();
    if (source) source->Object().Destroy();
}

}  // namespace

Task<> LocationControllersManager::SetLocationController(std::string locationTRN, CancellationToken cancellationToken) {
    if (current_ && current_->Location()->TRN == locationTRN) co_return;
    const std::shared_ptr<const Location> location = Locator::Get<IDataManager>()->GetByTRN<Location>(locationTRN);
    if (!location) co_return;
    const auto picture = co_await SoftPicture(location->BackgroundTRN, cancellationToken);
    // Until here the old place has stayed untouched, so a cancelled or failed change leaves it
    // standing.
    if (cancellationToken.IsCancelled() || !picture || !container_) co_return;

    // Read before the old place goes: if the stage is faded out at this moment, the new place must
    // start just as invisible. The first place starts opaque.
    const float alpha = current_ ? current_->Alpha() : 1;
    if (current_ && current_->Location()->TRN == location->FadesFromTRN) {
        // The old place fades out in front of the new one, which already stands behind it, so the
        // light seems to change within the same view.
        current_->Leave(NEW_LIGHT_SECONDS).Forget();
    } else if (current_) {
        current_->Object().Destroy();
    }
    current_ = Instantiate<LocationController>(template_, container_.Get());
    current_->spriteRenderer->Color = Color().WithAlpha(alpha);
    current_->Setup(location, picture);
    // Comes after Setup, so listeners that ask for the current controller find the new place
    // complete.
    OnLocationControllerChanged.Notify(location);
    PlaySound(location->SoundTRN).Forget();
    ShowLater(current_).Forget();
}

/** Shows the place's picture as soon as it can be had, if a substitute had to stand in for it. */
Task<> LocationControllersManager::ShowLater(Ref<LocationController> place) {
    const std::string trn = place->Location()->BackgroundTRN;
    const auto assets = Locator::Get<IAssetManager>();
    // Asks for the soft picture's own name, because SoftPicture hands out a substitute without
    // registering it there.
    const auto isThere = [&] { return assets->AssetIsLoadedInMemory(SoftTRN(trn)); };
    for (LaterTries tries; place && !isThere() && assets->ContainsAssetData(trn);) {
        co_await tries.Next({trn});
        if (!place) co_return;
        const auto picture = co_await SoftPicture(trn, {});
        if (place && isThere()) place->Show(picture);
    }
}

Task<> LocationControllersManager::PlaySound(std::string soundTRN) {
    // The sound may have been unloaded meanwhile, as nobody had asked to keep it.
    const bool isHeard = sound_ ? bool(sound_->Clip) : soundTRN.empty();
    // Two silent places in a row also end here, as an empty name counts as heard while there is no
    // source.
    if (soundTRN_ == soundTRN && isHeard) co_return;
    // Set before the wait, as a mark of the latest wish. If A is asked for and then B, the file of
    // A may arrive late, finds B here and is dropped.
    soundTRN_ = soundTRN;
    if (sound_) Silence(std::exchange(sound_, {})).Forget();
    if (soundTRN.empty()) co_return;
    // The manager may be destroyed while the file loads, so members are read only after the lock
    // below has succeeded.
    const auto self = weak_from_this();
    const auto file = co_await AudioUtils::GetAudioFileFromManager(soundTRN);
    const auto living = self.lock();
    // A filled sound_ means that another call for the same sound was faster; a second source would
    // play it twice.
    if (!living || soundTRN_ != soundTRN || sound_ || !container_ || !file || !file->Clip) co_return;
    sound_ = Locator::Get<IAudioManager>()->GetAudioSource();
    sound_->Clip = file->Clip, sound_->Group = file->Mixer, sound_->Loop = true, sound_->Volume = 0;
    sound_->Play();
    TweenValue<float>(0, file->Volume, SOUND_SECONDS, [source = sound_](float now) { source->Volume = now; },
                      {.Target = sound_});
}

// Knows only the current place, not one that is still fading out. For any other name it logs an
// error and returns an empty reference, which callers have to expect.
Ref<ILocationController> LocationControllersManager::GetLocationController(const std::string& locationTRN) const {
    if (current_ && current_->Location()->TRN == locationTRN) return current_;
    Debug::LogError("There is no location controller registered under the TRN '" + locationTRN + "'",
                    DebugChannels::APP_LIFE_CYCLE);
    return {};
}

void LocationControllersManagerInitializer::Init() {
    LogLifeCycle(*this, "Init");
    Locator::Register<ILocationControllersManager>(
        std::make_shared<LocationControllersManager>(locationControllerTemplate, container));
}

void LocationControllersManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<ILocationControllersManager>();
}

}  // namespace game
