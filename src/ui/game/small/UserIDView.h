#pragma once

#include "engine/ui/Label.h"
#include "framework/Game.h"

namespace game {

/** Says who plays, by the name that the platform's services know, for whoever helps the player. */
class UserIDView : public Component {
  public:
    Ref<Label> userIDText;
    void OnStart() override;
};
BOOST_DESCRIBE_STRUCT(UserIDView, (Component), (userIDText))

}  // namespace game
