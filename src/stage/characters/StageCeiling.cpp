#include "stage/characters/StageCeiling.h"

#include "engine/core/Screen.h"
#include "framework/ScreenOrientation.h"
#include "stage/characters/ISceneCharactersManager.h"

namespace game {

REGISTER_COMPONENT(StageCeiling)

/** Does nothing when the scene ends, since there is no stage. */
static void SetCeiling(float part) {
    if (const auto stage = Locator::Find<ISceneCharactersManager>()) stage->SetCeiling(part);
}

void StageCeiling::OnEnable() {
    turning_ = Screen::Changed().Subscribe([] { SetCeiling(0); });
}

/** Reports where the element will stand, not where it is while it moves. Of two elements, the lower one counts. */
void StageCeiling::OnLateUpdate() {
    const bool isInTheWay = !isNarrow || !IsLying();
    const bool wasThere = std::exchange(isThere_, isInTheWay && (!group || *group->Alpha > 0.5f));
    if (wasThere && !isThere_) SetCeiling(0);
    if (!isThere_) return;
    const Ref<Element> element = Element::On(Object());
    // An element that was destroyed in this frame has no parent.
    const Element* const above = element->ParentElement();
    if (!above) return;
    const float edge = above->Bounds().Max.Y + element->Position->Y - element->Height() - gap;
    const float part = 1 - edge * Canvas::Of(Object())->PixelScale() / Screen::Size().Y;
    const auto stage = Locator::Find<ISceneCharactersManager>();
    if (stage && part > stage->GetCeiling() + 0.001f) stage->SetCeiling(part);
}

void StageCeiling::OnDisable() { SetCeiling(0); }

}  // namespace game
