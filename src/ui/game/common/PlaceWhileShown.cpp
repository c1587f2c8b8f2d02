#include "ui/game/common/PlaceWhileShown.h"

namespace game {

REGISTER_COMPONENT(PlaceWhileShown)

void PlaceWhileShown::OnEnable() {
    if (shownAlong) shownAlong->SetActive(true);
    if (!target || before_) return;
    before_ = Place{target->Anchor, target->Pivot, target->Position, target->Size};
    Put({anchor, pivot, position, {width, target->Height()}});
}

void PlaceWhileShown::OnDisable() {
    if (shownAlong) shownAlong->SetActive(false);
    if (target && before_)
        Put({before_->Anchor, before_->Pivot, before_->Position, {before_->Size.X, target->Size->Y}});
    before_.reset();
}

void PlaceWhileShown::Put(const Place& place) {
    target->Anchor = place.Anchor;
    target->Pivot = place.Pivot;
    target->Size = place.Size;
    target->Position = place.Position;
}

}  // namespace game
