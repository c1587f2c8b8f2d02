#pragma once

#include "framework/models/BaseModel.h"
#include "state/Character.h"

namespace game {

/** The player in the story, and the partner. */
struct UserModel : BaseModel<UserModel> {
    static constexpr int MODEL_VERSION = 1;

    BoxedSubscribableValue<bool> HasPlayedBefore;
    /** The content's own records, so a change reaches everybody. Never null. */
    std::shared_ptr<Character> PlayerCharacter = std::make_shared<Character>(),
                               PartnerCharacter = std::make_shared<Character>();
    bool HasPlayerAvatarBeenCreated = false;

    /** The name that the player has chosen. */
    std::string JourneyPlace() const { return PlayerCharacter ? PlayerCharacter->UnlocalizableName : ""; }
    void Reset();
    void Overwrite(UserModel model);
    void SetInitialPlayerCharacter();
    void SetInitialPartnerCharacter();
    /**
     * After a load: both are the content's records again, and keep what the story and the player have made of them. Who
     * is gone from the content is whoever it names in their place.
     */
    void PutIntoCatalogue();
};
BOOST_DESCRIBE_STRUCT(UserModel, (BaseModel<UserModel>),
                      (HasPlayedBefore, PlayerCharacter, PartnerCharacter, HasPlayerAvatarBeenCreated))

}  // namespace game
