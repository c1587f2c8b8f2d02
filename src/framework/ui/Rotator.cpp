#include "framework/ui/Rotator.h"

namespace game {

REGISTER_COMPONENT(Rotator)

}  // namespace game
