/*
 * Copies the live stage into GameStateModel and builds it up again from there. Store gathers
 * place, people, camera, listeners and open screens from their services; Restore hands the same
 * values back, then runs the function queue to its end. What has no field of its own in the model
 * travels in ScreenStates, where a missing key means that there is nothing to bring back. Restore
 * works in a fixed order, place before camera before people before screens, and stops after a wait
 * if its token was cancelled, so a cancelled call leaves the stage half built.
 */
#include "flow/chapter/StageState.h"

#include "avatar/IAvatarManager.h"
#include "content/data/DataManager.h"
#include "content/records/AudioConfig.h"
#include "engine/core/Loop.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "stage/actors/ActorsManager.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/flow/GameSceneModel.h"
#include "state/flow/IDependenciesManager.h"
#include "state/models/GameStateModel.h"
#include "story/functions/ISceneFunctionsService.h"
#include "story/models/DramaMeterModel.h"
#include "story/models/EmojiBombModel.h"
#include "story/models/TutorialModel.h"
#include "story/playing/IInkListenerService.h"

namespace game {
namespace {

// Keys inside the saved ScreenStates, shared by Store and Restore. Renaming one makes Restore pass
// over that part of the games already saved, without an error, because a key that is not found is
// skipped.
constexpr auto DRAMA_METER = "DramaMeter", TUTORIAL = "Tutorial", IS_TUTORIAL_OPEN = "IsTutorialOpen",
               EMOJI_BOMB = "EmojiBomb", BEHIND_PLACE = "BehindPlace", IN_THE_DARK = "InTheDark", CAMERA = "Camera",
               IN_SIGHT = "InSight";

template <class T>
json::value ToValue(const T& value) {
    // The value takes a detour through JSON text, so whatever ToJson can write can be kept in
    // ScreenStates, and FromJson reads it back in Restore.
    return ParseJson(ToJson(value), "The stage");
}

}  // namespace

void StageState::Store() {
    auto& state = Model<GameStateModel>();
    // Before the story's first place there is none.
    const auto place = Locator::Get<ILocationControllersManager>()->CurrentLocationController();
    // Without a place the model keeps its former place and alpha; nothing is cleared here.
    if (place) {
        state.CurrentLocationTRN = place->Location()->TRN;
        state.BackgroundAlpha = place->Alpha();
    }
    state.AvatarAnimations = Locator::Get<IAvatarManager>()->GetAllAvatarAnimations();
    const auto people = Locator::Get<ISceneCharactersManager>();
    state.DisplayedCharacters = people->GetCurrentDisplayedCharacters();
    state.LastKnownPositionsForCharacters = people->GetLastKnownPositionsForCharacters();
    state.LastFacingDirectionsForCharacters = people->GetLastCharactersFacingDirections();
    state.CurrentActors = Locator::Get<ActorsManager>()->GetActorsState();
    state.InkListeners = Locator::Get<IInkListenerService>()->GetListeners();
    const auto view = Locator::Get<ICameraService>()->GetFinalView();
    state.CurrentCameraX = view.Position.X;
    state.CurrentCameraY = view.Position.Y;
    state.CurrentZoomAmount = view.Size;
    // The whole map is replaced, which also drops the two optional keys below from the save
    // before. They come back only if their screens are open now.
    state.ScreenStates = {{DRAMA_METER, ToValue(Model<DramaMeterModel>())},
                          {TUTORIAL, ToValue(Model<TutorialModel>().TutorialDataList.ToList())},
                          {BEHIND_PLACE, ToValue(Locator::Get<ICameraService>()->GetBackgroundColor())},
                          {IN_THE_DARK, ToValue(people->GetDarkenedStates())},
                          {CAMERA, ToValue(Locator::Get<ICameraService>()->GetAim())},
                          {IN_SIGHT, json::value(people->GetPositionInSight())}};
    const auto screens = Locator::Get<IScreenManager>();
    // Restore looks only for the presence of this key, so a closed tutorial has to leave it out;
    // storing false would open the screen again.
    if (screens->IsScreenOpened(ScreenId::TUTORIAL)) state.ScreenStates.Set(IS_TUTORIAL_OPEN, json::value(true));
    const auto& emojis = Model<EmojiBombModel>();
    // An emoji that does not stay is left out, even while its screen is open, so Restore will not
    // bring it back.
    if (emojis.Stays && screens->IsScreenOpened(ScreenId::EMOJI_BOMB)) {
        state.ScreenStates.Set(EMOJI_BOMB, json::value(emojis.EmojiTRN.Value()));
    }
}

// Expects the model to be filled, by Store or from a saved game. The task ends when the queued
// functions have run, so whoever awaits it finds the stage complete unless the token was
// cancelled.
Task<> StageState::Restore(CancellationToken token) {
    auto& state = Model<GameStateModel>();
    const auto data = Locator::Get<IDataManager>();
    const auto dependencies = Locator::Get<IDependenciesManager>();
    const auto functions = Locator::Get<ISceneFunctionsService>();

    Locator::Get<IInkListenerService>()->SetListeners(state.InkListeners);
    Locator::Get<ActorsManager>()->SetActorsState(state.CurrentActors);
    const std::string music = state.CurrentMusicTRN;
    if (!music.empty()) {
        // The record and its clip have different TRNs: the clip's is marked to be kept in memory,
        // while the queued function gets the record's. The function waits in the queue until
        // ExecuteQueue at the end, so the rest of the stage is restored before it runs.
        if (const auto config = data->GetByTRN<AudioConfig>(music)) {
            dependencies->TryToMarkDependencyAsQueueablePersistent(config->ClipTRN, DependenciesConstants::MUSIC_TYPE);
        }
        functions->InsertFunctionToQueue("MusicClipPlayExternal", 0, {music});
    }

    const std::string placeTRN = state.CurrentLocationTRN;
    const auto places = Locator::Get<ILocationControllersManager>();
    if (!placeTRN.empty()) {
        dependencies->TryToMarkDependencyAsQueueablePersistent(data->GetByTRN<Location>(placeTRN)->BackgroundTRN,
                                                               DependenciesConstants::LOCATION_TYPE);
        co_await places->SetLocationController(placeTRN, token);
        if (token.IsCancelled()) co_return;
        // The alpha belongs to the controller that the call above has just put in place, so it
        // can't be set any earlier.
        if (const auto place = places->CurrentLocationController()) place->SetAlpha(state.BackgroundAlpha);
    }
    const auto camera = Locator::Get<ICameraService>();
    if (const auto* const color = state.ScreenStates.Find(BEHIND_PLACE)) {
        camera->SetBackgroundColor(FromJson<Color>(*color));
    }
    // Zero stands for no stored size, and the camera then keeps the one it has.
    if (state.CurrentZoomAmount > 0) camera->SetCameraSize(state.CurrentZoomAmount);
    camera->SetPosition(state.CurrentCameraX, state.CurrentCameraY);
    if (const auto* const aim = state.ScreenStates.Find(CAMERA)) camera->SetAim(FromJson<CameraAim>(*aim));

    // Animations, positions, directions and darkness are handed over before
    // SetDisplayedCharacters, so that they are already known when the people are put on stage.
    Locator::Get<IAvatarManager>()->SetAvatarAnimations(state.AvatarAnimations);
    const auto people = Locator::Get<ISceneCharactersManager>();
    people->SetLastKnownPositionsForCharacters(state.LastKnownPositionsForCharacters);
    people->SetLastCharactersFacingDirections(state.LastFacingDirectionsForCharacters);
    if (const auto* const dark = state.ScreenStates.Find(IN_THE_DARK)) {
        for (const auto& [person, isDarkened] : FromJson<OrderedMap<std::string, bool>>(*dark)) {
            people->SetCharacterDarkenedState(person, isDarkened);
        }
    }
    // On a screen of another form they stand elsewhere.
    if (const auto* const position = state.ScreenStates.Find(IN_SIGHT); position && *position != "")
        people->LookAt(FromJson<std::string>(*position));
    co_await people->SetDisplayedCharacters(state.DisplayedCharacters, token, true);
    if (token.IsCancelled()) co_return;

    // The pages go into the model before the screen is opened, because the condition below counts
    // them: an open tutorial without pages stays closed.
    if (const auto* const pages = state.ScreenStates.Find(TUTORIAL)) {
        Model<TutorialModel>().TutorialDataList.Overwrite(FromJson<std::vector<TutorialData>>(*pages));
    }
    // The player was still reading, and only the story would open its own lessons again.
    if (state.ScreenStates.Contains(IS_TUTORIAL_OPEN) && Model<TutorialModel>().TutorialDataList.Count() > 0) {
        co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::TUTORIAL, token);
        if (token.IsCancelled()) co_return;
    }
    if (const auto* const meter = state.ScreenStates.Find(DRAMA_METER)) ReadJson(*meter, Model<DramaMeterModel>());
    // The roster is restored also while it is hidden, since the story may show it again.
    Model<GameSceneModel>().RosterCharacters = state.RosterCharacters;
    if (state.IsRosterActive) {
        co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::ROSTER, token);
        if (token.IsCancelled()) co_return;
    }
    if (const auto* const emoji = state.ScreenStates.Find(EMOJI_BOMB)) {
        // Copied before the wait: a Store during it would replace ScreenStates and leave the
        // pointer dangling.
        const std::string emojiTRN = FromJson<std::string>(*emoji);
        co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::EMOJI_BOMB, token);
        if (token.IsCancelled()) co_return;
        // Set only once the screen is open, so a cancelled opening leaves the model as it was.
        Model<EmojiBombModel>().Stays = true;
        Model<EmojiBombModel>().EmojiTRN.ForceValueChange(emojiTRN);
    }
    functions->ExecuteQueue();
    co_await WaitUntil([functions] { return !functions->IsQueueExecuting(); }, token);
}

}  // namespace game
