/*
 * Registers the component through which templates restart tweens by their id.
 */
#include "framework/ui/kit/TweenPlayerById.h"

namespace game {

REGISTER_COMPONENT(TweenPlayerById)

}  // namespace game
