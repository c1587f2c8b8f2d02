#include "ui/game/leaderboard/LoveLeaderboardItem.h"

namespace game {

REGISTER_COMPONENT(LoveLeaderboardItem)

static void Toggle(const Ref<SceneObject>& object, bool isThere) {
    if (object) object->SetActive(isThere);
}

void LoveLeaderboardItem::SetPositionNumber(int position) {
    itemPositionText->Text = std::to_string(position + 1);
    Toggle(firstPlaceHighlightObject, position == 0);
    Toggle(firstPlaceHighlightPositionObject, position == 0);
    relationshipAvatar->ToggleShinyEffect(position == 0);
    relationshipAvatar->ToggleSpecialFrame(position < 3);
}

void LoveLeaderboardItem::SetItemBackgroundColor(const std::string& color) {
    if (const auto parsed = Color::Parse(color)) itemBackground->Color = *parsed;
}

void LoveLeaderboardItem::TogglePartnerHighlight(bool isPartner) { Toggle(partnerHighlightObject, isPartner); }
void LoveLeaderboardItem::ToggleLevelChangeArrow(bool hasClimbed) { Toggle(levelChangeArrow, hasClimbed); }

}  // namespace game
