#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "ui/game/common/LoveBar.h"
#include "ui/game/common/RelationshipAvatar.h"

namespace game {

/** A row that tells how much a character likes the player, and which place that is. */
class LoveLeaderboardItem : public Component {
  public:
    Required<Image> itemBackground;
    Required<RelationshipAvatar> relationshipAvatar;
    Required<Label> itemPositionText, characterName, relationshipDetails;
    Required<LoveBar> loveBar;
    /** These may be missing. */
    Ref<SceneObject> partnerHighlightObject, firstPlaceHighlightObject, firstPlaceHighlightPositionObject,
        levelChangeArrow;
    Ref<Selectable> selectable;

    /**
     * Shows the place, from 0. The first one shines, the first three have another frame. To be called when the avatar
     * is set up.
     */
    void SetPositionNumber(int position);
    /** Nothing when it is no colour. */
    void SetItemBackgroundColor(const std::string& color);
    void TogglePartnerHighlight(bool isPartner);
    void ToggleLevelChangeArrow(bool hasClimbed);
    /** Shows the name of the tier. */
    void ToggleRelationshipDetails() { relationshipDetails->Object().SetActive(true); }
};
BOOST_DESCRIBE_STRUCT(LoveLeaderboardItem, (Component),
                      (itemBackground, relationshipAvatar, itemPositionText, characterName, relationshipDetails,
                       loveBar, partnerHighlightObject, firstPlaceHighlightObject, firstPlaceHighlightPositionObject,
                       levelChangeArrow, selectable))

}  // namespace game
