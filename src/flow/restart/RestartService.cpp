#include "avatar/look/Wardrobe.h"
#include "avatar/model/AvatarsModel.h"
#include "avatar/model/FindRecord.h"
#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "engine/core/Loop.h"
#include "flow/restart/SavedRecords.h"
#include "framework/models/SavedModels.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenManager.h"
#include "platform/IUserAuthenticationService.h"
#include "stage/entities/EntitiesModel.h"
#include "state/files/ISavePoints.h"
#include "state/flow/IRestartService.h"
#include "state/models/DbModel.h"
#include "state/models/DebugModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/UserModel.h"

namespace game {
namespace {

constexpr auto CHANNEL = DebugChannels::APP_LIFE_CYCLE;

/** What a player who begins again does not lose. */
struct Kept {
    OrderedMap<std::string, std::string> Database;
    /** The outfit that each character wears, but the player, who is somebody new. */
    OrderedMap<std::string, std::string> Outfits;
    /** Flags of all characters but the player, by entity. */
    OrderedMap<std::string, OrderedMap<std::string, std::shared_ptr<Flag>>> Flags;

    static Kept Take() {
        Kept kept{Model<DbModel>().Database, {}, {}};
        const auto& user = Model<UserModel>();
        for (const auto& [trn, outfit] : Model<GameStateModel>().CharacterOutfits) {
            if (outfit != GameStateModel::CHOSEN_BY_TAGS && trn != user.PlayerCharacter->TRN) {
                kept.Outfits.Set(trn, outfit);
            }
        }
        for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
            const auto entity = Model<EntitiesModel>().GetEntity(character->EntityTRN);
            if (!entity || character->EntityTRN == user.PlayerCharacter->EntityTRN) continue;
            kept.Flags.Set(character->EntityTRN, entity->Flags);
        }
        // The partner is a stranger again.
        if (auto* const partner = kept.Flags.Find(user.PartnerCharacter->EntityTRN)) {
            partner->Remove(Locator::Get<InteractiveFictionConfig>()->KnownByPlayerFlagTRN);
        }
        return kept;
    }
    static void PutOn(const std::string& characterTRN, const std::string& outfit) {
        const auto character = FindRecord<Character>(characterTRN);
        const auto person = character ? FindRecord<Avatar>(character->AvatarTRN) : nullptr;
        // Outfits that were saved in the mirror are gone.
        if (!person || !person->Outfits.Contains(outfit)) return;
        Model<GameStateModel>().CharacterOutfits.Set(characterTRN, outfit);
        Avatar dressed = *person;
        Wardrobe(dressed).ChangeInto(dressed.Outfits.At(outfit));
        Model<AvatarsModel>().AddClothes(dressed);
    }
    void Put() const {
        Model<DbModel>().Database = Database;
        for (const auto& [trn, outfit] : Outfits) PutOn(trn, outfit);
        for (const auto& [trn, flags] : Flags) {
            // The content may have changed since.
            const auto entity = Model<EntitiesModel>().GetEntity(trn);
            if (!entity) continue;
            for (const auto& [flagTRN, flag] : flags) {
                const auto* const fresh = entity->Flags.Find(flagTRN);
                fresh ? (void)((*fresh)->CurrentValue = flag->CurrentValue) : entity->Flags.Set(flagTRN, flag);
            }
        }
    }
};

/** Throws when another player has signed in: their game is not restarted, and the caller does not go on in it. */
void StopUnlessPlays(const std::string& player) {
    if (Locator::Get<IUserAuthenticationService>()->ProfileID() != player) throw OperationCancelled();
}

}  // namespace

class RestartService : public IRestartService, public std::enable_shared_from_this<RestartService> {
  public:
    Task<> Restart(CancellationToken token, bool clearScreens, bool fullReset) override;

  private:
    Semaphore place_{1};
};

Task<> RestartService::Restart(CancellationToken token, bool clearScreens, bool fullReset) {
    const std::string player = Locator::Get<IUserAuthenticationService>()->ProfileID();
    const auto place = co_await place_.Enter(token);
    Debug::Log("Restarting...", CHANNEL);
    if (clearScreens) co_await Locator::Get<IScreenManager>()->Clear(token);
    if (token.IsCancelled()) co_return;
    StopUnlessPlays(player);
    const auto savePoints = Locator::Get<ISavePoints>();
    {
        // Saved as a whole: if the game is killed in between, everything is as it was.
        const auto hold = savePoints->HoldProgress();
        co_await SavedRecords::ReloadContent({});
        StopUnlessPlays(player);
        const auto kept = fullReset ? std::nullopt : std::optional(Kept::Take());

        Debug::Log("Start reset of models", CHANNEL);
        for (const auto& model : SavedModel::All()) {
            if (model->Options.IsProgress) model->Reset();
        }
        Model<DebugModel>().Reset();
        EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(Model<EntitiesModel>());
        if (kept) kept->Put();
        SavedRecords::Put();
        SavedRecords::PutEconomy();
        Debug::Log("Finish reset of models", CHANNEL);
    }
    co_await savePoints->Save();
    co_await SavedRecords::TakePictures(token);
    StopUnlessPlays(player);

    OnRestart.Notify();
    std::vector<Task<>> tasks;
    OnRestartTask.Notify(tasks);
    co_await AwaitAll(std::move(tasks));
    Debug::Log("Restart finished", CHANNEL);
}

using RestartServiceInitializer = ServiceModule<IRestartService, RestartService>;
REGISTER_COMPONENT(RestartServiceInitializer)

}  // namespace game
