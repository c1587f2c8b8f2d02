#pragma once

#include "framework/ui/ScreenIds.h"
#include "stage/actors/ActorsManager.h"
#include "ui/game/common/PlainScreen.h"

namespace game {

/** Props that the story puts in front of everything stand on this screen. */
class ParentActorView : public PlainScreen {
  public:
    game::ActorParentId ActorParentId = game::ActorParentId::None;
    Ref<IActor> Actor;

    std::string Name() const override { return ScreenId::FULL_SCREEN_ACTORS; }
    void OnCreate() override;
    void OnDestroy() override;

  private:
    std::shared_ptr<ActorsManager> actorsManager_;
};
BOOST_DESCRIBE_STRUCT(ParentActorView, (PlainScreen), (ActorParentId, Actor))

}  // namespace game
