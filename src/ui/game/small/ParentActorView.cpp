#include "ui/game/small/ParentActorView.h"

namespace game {

REGISTER_COMPONENT(ParentActorView)

void ParentActorView::OnCreate() {
    actorsManager_ = Locator::Get<ActorsManager>();
    actorsManager_->RegisterActorParent(ActorParentId, *Actor);
}

void ParentActorView::OnDestroy() {
    // Gone already, it is nobody's parent any more.
    if (Actor) actorsManager_->RemoveActorParent(ActorParentId, *Actor);
}

}  // namespace game
