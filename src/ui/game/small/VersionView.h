#pragma once

#include "engine/ui/Label.h"
#include "framework/Game.h"

namespace game {

/** Says which game and which content this is, for whoever helps the player. */
class VersionView : public Component {
  public:
    Ref<Label> versionText;
    void OnStart() override;
};
BOOST_DESCRIBE_STRUCT(VersionView, (Component), (versionText))

}  // namespace game
