#pragma once

#include "avatar/model/Avatar.h"
#include "framework/models/BaseModel.h"

namespace game {

/**
 * What the dice would take away from who is in the mirror, until the player says that it is them: the look from before
 * the first throw, and what was made of a later one by hand. Saved.
 */
struct OtherLooksModel : BaseModel<OtherLooksModel> {
    static constexpr int MODEL_VERSION = 1;

    /** The first one comes next. */
    SubscribableValue<std::vector<std::shared_ptr<Avatar>>> Looks;
    /** The mirror shows the look from before the dice, not what they have led to. */
    bool IsBack = true;
    /** Who is shown was left before, and has come back in exchange for that look. */
    bool HasReturned = false;
    /** Looks that nobody has made: the one that new players find, if this is one, and the last throw. */
    std::shared_ptr<Avatar> Found, Thrown;

    /** Before a throw. */
    void Keep(const Avatar& shown);
    /** The look that comes next, in exchange for the one that is shown. There has to be one. */
    Avatar Exchange(const Avatar& shown);
    /** The stored outfits do not count. */
    static bool IsSameLook(const Avatar& one, Avatar other);
    /** Takes out the empty ones of a damaged file. */
    void Loaded();

  private:
    bool IsMade(const Avatar& look) const;
};
BOOST_DESCRIBE_STRUCT(OtherLooksModel, (BaseModel<OtherLooksModel>), (Looks, IsBack, HasReturned, Found, Thrown))

}  // namespace game
