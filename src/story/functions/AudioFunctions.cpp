#include "content/audio/AudioUtils.h"
#include "content/data/DataManager.h"
#include "content/records/AudioConfig.h"
#include "engine/core/AtMost.h"
#include "engine/core/Time.h"
#include "engine/core/Until.h"
#include "engine/motion/Tween.h"
#include "framework/Debug.h"
#include "framework/models/Store.h"
#include "state/flow/IDependenciesManager.h"
#include "state/models/GameStateModel.h"
#include "story/functions/FunctionTable.h"

namespace game {

namespace {

/** Seconds for which the story waits for a sound that the device does not have yet. */
constexpr double PATIENCE = 1;

/** The story plays one piece of music at a time. */
struct StoryMusic {
    Ref<AudioSource> Source;
    /** What the story has asked for last; empty for silence. It may still be on its way. */
    std::string Wanted;
    Tween Fade;

    /** Takes the place of a fade that is under way. */
    Tween FadeTo(float volume, float seconds) {
        Fade.Kill();
        Fade = TweenValue(Source->Volume, volume, seconds, [source = Source](float now) { source->Volume = now; },
                          {.Target = Source});
        return Fade;
    }
};

void Load(AudioSource& source, const AudioFile& file) {
    source.Group = file.Mixer;
    source.Clip = file.Clip;
    source.Loop = file.Loop;
    source.Volume = file.Volume;
}

Task<> DestroyAtEnd(Ref<AudioSource> source) {
    co_await WaitUntil([source] { return !source || !source->IsPlaying(); });
    if (source) source->Object().Destroy();
}

Task<> PlayOnce(std::string trn, CancellationToken token) {
    const double asked = Time::Now();
    const auto file = co_await Until(AudioUtils::GetAudioFileFromManager(trn, token), token);
    // A sound that comes much later than what makes it is worse than none.
    if (!file || !file->Clip || Time::Now() > asked + PATIENCE) co_return;
    const Ref<AudioSource> source = Locator::Get<IAudioManager>()->GetAudioSource();
    Load(*source, *file);
    source->Play();
    DestroyAtEnd(source).Forget();
}

Task<> PlayMusic(std::string trn, float seconds, CancellationToken token) {
    Model<StoryMusic>().Wanted = trn;
    const auto file = co_await Until(AudioUtils::GetAudioFileFromManager(trn, token), token);
    StoryMusic& music = Model<StoryMusic>();
    if (!file || music.Wanted != trn) co_return;
    Debug::Log("Play music: " + trn, "SceneFunctions");
    if (!music.Source) music.Source = Locator::Get<IAudioManager>()->GetAudioSource();
    music.Fade.Kill();
    Load(*music.Source, *file);
    if (seconds > 0) music.Source->Volume = 0;
    music.Source->Play();
    Model<GameStateModel>().CurrentMusicTRN = trn;
    if (seconds > 0) co_await music.FadeTo(file->Volume, seconds).End(token);
}

/** Keeps the music in memory until its fade has ended. */
Task<> HoldUntil(Tween fade, std::string musicTRN) {
    const auto data = Locator::Get<IDataManager>();
    if (!data->ContainsTRN<AudioConfig>(musicTRN)) co_return;
    const std::string clip = data->GetByTRN<AudioConfig>(musicTRN)->ClipTRN;
    const auto dependencies = Locator::Get<IDependenciesManager>();
    dependencies->MarkDependencyAsPersistent(clip, DependenciesConstants::MUSIC_TYPE);
    co_await fade.End();
    dependencies->RemovePersistentAsset(clip);
}

const FunctionTable TABLE{
    Queued("AudioClipPlayExternal", {"audio"},
           [](Trn audio, CancellationToken token) -> Task<> {
               if (audio == Locator::Get<AudioTRNConfig>()->DefaultAudioTRN) {
                   Debug::LogWarning("The audio trn is 'default'. Currently we are not playing the default audio",
                                     "SceneFunctions");
                   co_return;
               }
               co_await AtMost(PATIENCE, PlayOnce(audio, token), token);
           }),

    // Takes an item of the story's list, or a TRN: so the game itself goes on with the music after a restart.
    Queued("MusicClipPlayExternal", {"audio", "time"},
           [](StoryValue audio, std::optional<float> time, CancellationToken token) -> Task<> {
               const std::string trn = audio.Is(StoryValue::Type::String) ? audio.AsString() : ReadTrn(audio, "audio");
               const float seconds = time.value_or(0);
               if (seconds < 0) throw std::invalid_argument("Start and end should be between 0 and 1");
               co_await AtMost(PATIENCE + seconds, PlayMusic(trn, seconds, token), token);
               // Also music that is still loading has to be in the save.
               if (!token.IsCancelled() && Model<StoryMusic>().Wanted == trn) {
                   Model<GameStateModel>().CurrentMusicTRN = trn;
               }
           }),

    Queued("MusicFadeOutExternal", {"start value"},
           [](float time) {
               if (time <= 0) throw std::invalid_argument("Time needs to be a positive number");
               StoryMusic& music = Model<StoryMusic>();
               auto& current = Model<GameStateModel>().CurrentMusicTRN;
               if (music.Source) HoldUntil(music.FadeTo(0, time), current).Forget();
               // Saved, so that there is silence after a restart, too.
               current = "";
               music.Wanted = "";
           }),
};

}  // namespace

}  // namespace game
