/*
 * Plays a character's presentation as four steps in a row, with CharacterPresentationModel between
 * the story and the screen. TriggerCharacterPresentation fills the model, raises one flag after
 * the other and waits each time until the screen has lowered it. The settings depend on whether
 * the screen lies or stands and whether a couple is shown, and are chosen anew when it turns
 * meanwhile. Shutdown ends the listening for turns and empties the model.
 */
#include "stage/characters/CharacterPresentationService.h"

#include "avatar/IAvatarManager.h"
#include "content/data/DataManager.h"
#include "framework/ScreenOrientation.h"
#include "framework/models/Store.h"
#include "stage/actors/ActorsManager.h"

namespace game {
namespace {

std::shared_ptr<Character> FindCharacter(const std::string& trn, const std::string& who) {
    if (const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(trn)) return character;
    LogError("Could not get the character data for " + who + "'" + trn + "'. Creating a default one.");
    const auto unknown = std::make_shared<Character>();
    unknown->NameLocKey = trn;
    return unknown;
}

/** Nobody is presented in the dark. */
void Brighten(const Character& character) {
    const auto avatar = Locator::Get<IAvatarManager>()->GetAvatar(character.AvatarTRN);
    if (avatar) avatar->SetColor(Color().WithAlpha(0));
}

}  // namespace

// The flags go down before the people, the place and the settings are emptied, so no step is asked
// for while those are null.
void CharacterPresentationModel::Reset() {
    IsStartCharacterPresentationEnabled = false;
    IsStartCharacterNameEnabled = false;
    IsStartCharacterDataEnabled = false;
    IsCharacterPresentationEndEnabled = false;
    CurrentDisplayedCharacter = nullptr;
    CurrentDisplayedCouple = nullptr;
    CurrentLocation = std::string();
    CurrentDatabase = nullptr;
}

CharacterPresentationService::Databases::Databases(CharacterPresentationDatabase database)
    : One(std::make_shared<CharacterPresentationDatabase>(database)) {
    // X alone decides. With 0.8 there, the couple gets both its own scale and its own position;
    // with 0 it keeps the values for one person, even if a couple's position is filled in.
    if (database.CoupleAvatarScale.X > 0) {
        database.AvatarScale = database.CoupleAvatarScale;
        database.AvatarViewportPosition = database.CoupleAvatarViewportPosition;
    }
    Couple = std::make_shared<CharacterPresentationDatabase>(std::move(database));
}

CharacterPresentationService::CharacterPresentationService(CharacterPresentationDatabase upright,
                                                           CharacterPresentationDatabase sideways)
    : upright_(std::move(upright)), sideways_(std::move(sideways)) {
    Model<CharacterPresentationModel>().Reset();
    turning_ = OnTurn([this] {
        // Without settings nobody is being presented, and a turn must not put any into the empty
        // model.
        if (Model<CharacterPresentationModel>().CurrentDatabase.Value()) ChooseDatabase();
    });
}

void CharacterPresentationService::Shutdown() {
    turning_.Disconnect();
    Model<CharacterPresentationModel>().Reset();
}

void CharacterPresentationService::ChooseDatabase() {
    auto& model = Model<CharacterPresentationModel>();
    const Databases& databases = IsLying() ? sideways_ : upright_;
    // Reads the couple from the model, so that must be set before this is called.
    model.CurrentDatabase = model.CurrentDisplayedCouple.Value() ? databases.Couple : databases.One;
}

// The strings are taken by value because the coroutine outlives the caller's expression.
Task<> CharacterPresentationService::TriggerCharacterPresentation(std::string characterTRN, std::string locationTRN,
                                                                  CancellationToken cancellationToken,
                                                                  std::string coupleTRN) {
    auto& model = Model<CharacterPresentationModel>();
    model.Reset();
    const auto character = FindCharacter(characterTRN, "");
    const auto couple = coupleTRN.empty() ? nullptr : FindCharacter(coupleTRN, "couple ");
    Brighten(*character);
    if (couple) Brighten(*couple);
    model.CurrentDisplayedCharacter = character;
    model.CurrentDisplayedCouple = couple;
    ChooseDatabase();
    model.CurrentLocation = locationTRN;

    // The screen sets props aside, and may be closed before it brings them back.
    struct PropsBack {
        // The destructor runs on every way out, also when the token is cancelled or the waiting
        // coroutine is destroyed.
        std::shared_ptr<ActorsManager> Actors = Locator::Get<ActorsManager>();
        ~PropsBack() { Actors->SetAside(false); }
    } const propsBack;
    for (auto* const step : {&model.IsStartCharacterPresentationEnabled, &model.IsStartCharacterNameEnabled,
                             &model.IsStartCharacterDataEnabled, &model.IsCharacterPresentationEndEnabled}) {
        *step = true;
        co_await WaitUntil([step] { return !*step; }, cancellationToken);
        // This leaves without the Reset below; the model keeps its contents until the next
        // presentation or Shutdown.
        if (cancellationToken.IsCancelled()) co_return;
    }
    model.Reset();
}

}  // namespace game
