/*
 * Links the running story to the saved game through subscriptions made in the constructors.
 * GameStateObserver turns events of the runtime and the models into saves and refreshes the
 * stage's copy just before the state is written. UserVariablesObserver copies certain story
 * variables into the player and partner characters. Both need RuntimeSceneService registered
 * before they are built.
 */
#include "flow/chapter/StoryStateObservers.h"

#include "content/assets/IAssetManager.h"
#include "flow/chapter/StageState.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterPresentation.h"
#include "state/files/ISavePoints.h"
#include "state/models/DebugModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/UserModel.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

GameStateObserver::GameStateObserver() {
    const auto runtime = Locator::Get<RuntimeSceneService>();
    const auto savePoints = Locator::Get<ISavePoints>();
    // Takes whatever arguments an event brings, so one function serves them all. Nobody waits for
    // the save.
    const auto save = [savePoints](auto&...) { savePoints->Save().Forget(); };
    auto& state = Model<GameStateModel>();

    // An introduction clears the stage. Who leaves in the middle of it sees it anew, from the stage before.
    auto& introduced = Model<CharacterPresentationModel>().CurrentDisplayedCharacter;
    connections_ += introduced.Subscribe([](const auto& character) {
        if (character) StageState::Store();
    });
    // While someone is introduced, the copy made at the start of the introduction stays untouched;
    // only the timestamp is renewed.
    connections_ += savePoints->OnSaving.Subscribe([&state, &introduced] {
        if (!introduced.Value()) StageState::Store();
        state.ContentTimestamp = Locator::Get<IAssetManager>()->ManifestTimestamp();
    });
    connections_ += Model<DebugModel>().ShowDebug.Subscribe(save);
    connections_ += Model<ProgressModel>().IsGameFinished.Subscribe(save);
    connections_ += runtime->OnDialogueReady.Subscribe(save);
    // Not owned: the runtime calls this.
    connections_ += runtime->OnContinueScene.Subscribe([runtime = runtime.get(), &state, save](const RuntimeScene&) {
        // Stage and story position are taken together before the save, so that they belong to the
        // same moment.
        StageState::Store();
        runtime->StoreState(state);
        save();
    });
    connections_ += state.IsInAvatarCreatorFromGame.Subscribe([this](bool isWanted) { Flush(isWanted).Forget(); });
    connections_ += state.ForceFlush.Subscribe([this](bool isWanted) { Flush(isWanted).Forget(); });
}

Task<> GameStateObserver::Flush(bool isWanted) {
    // Setting ForceFlush to false below notifies this method again; without this check each flush
    // would start another.
    if (!isWanted) co_return;
    // Whoever set ForceFlush waits until it is false, also when saving fails.
    co_await Locator::Get<ISavePoints>()->Save().End();
    Model<GameStateModel>().ForceFlush = false;
}

UserVariablesObserver::UserVariablesObserver() {
    const auto runtime = Locator::Get<RuntimeSceneService>();
    listening_ = runtime->OnInkVariableUpdated.Subscribe(
        [runtime = runtime.get()](const std::string& name) { OnInkVariableUpdated(*runtime, name); });
}

void UserVariablesObserver::OnInkVariableUpdated(const RuntimeSceneService& runtime, const std::string& name) {
    Character& player = *Model<UserModel>().PlayerCharacter;
    Character& partner = *Model<UserModel>().PartnerCharacter;
    const std::pair<const char*, std::string&> copies[] = {
        {"playerPronounObj", player.ObjectPronoun},     {"playerPronounSubj", player.SubjectPronoun},
        {"playerJob", player.OccupationLocKey},         {"partnerPronounObj", partner.ObjectPronoun},
        {"partnerPronounSubj", partner.SubjectPronoun},
    };
    // These members are saved with the line that is being made.
    const auto text = [&] {
        // A variable that the story does not have gives an empty text, which clears the member.
        const auto value = runtime.GetVariable(name);
        return value ? value->ToText() : std::string();
    };
    for (const auto& [variable, member] : copies) {
        if (name == variable) member = text();
    }
    // The two characters hold opposite sides of one ultimatum: "got" for the player makes it
    // "gave" for the partner, and the reverse. With another value both become empty.
    if (name != "playerUltimatumValue") return;
    const std::string ultimatum = text();
    const bool isKnown = ultimatum == "got" || ultimatum == "gave";
    player.UltimatumLocKey = isKnown ? ultimatum : "";
    partner.UltimatumLocKey = !isKnown ? "" : ultimatum == "got" ? "gave" : "got";
}

}  // namespace game
