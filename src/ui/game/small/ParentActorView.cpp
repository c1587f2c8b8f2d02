#include "ui/game/small/ParentActorView.h"

namespace game {

REGISTER_COMPONENT(ParentActorView)

void ParentActorView::OnCreate() {
    actorsManager_ = Locator::Get<ActorsManager>();
    actorsManager_->RegisterActorParent(ActorParentId, *Actor);
}

void ParentActorView::OnDestroy() {
    // An actor that is already destroyed is nobody's parent.
    if (Actor) actorsManager_->RemoveActorParent(ActorParentId, *Actor);
}

}  // namespace game
