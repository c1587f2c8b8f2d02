#include "state/models/UserModel.h"

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(UserModel, "user", {.IsInSnapshots = true})

namespace {

std::shared_ptr<Character> FindCharacter(const std::string& trn) {
    const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(trn);
    return character ? character : std::make_shared<Character>();
}

}  // namespace

void UserModel::Reset() {
    BaseModel::Reset();
    SetInitialPlayerCharacter();
    SetInitialPartnerCharacter();
}

void UserModel::Overwrite(UserModel model) {
    for (auto* const character : {&model.PlayerCharacter, &model.PartnerCharacter}) {
        if (!*character) *character = std::make_shared<Character>();
    }
    BaseModel::Overwrite(std::move(model));
}

void UserModel::SetInitialPlayerCharacter() {
    PlayerCharacter = FindCharacter(Locator::Get<InteractiveFictionConfig>()->PlayerTRN);
}
void UserModel::SetInitialPartnerCharacter() {
    PartnerCharacter = FindCharacter(Locator::Get<InteractiveFictionConfig>()->PlayerPartnerTRN);
}

}  // namespace game
