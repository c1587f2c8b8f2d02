#include "ui/game/common/ColorByPlace.h"

namespace game {

REGISTER_COMPONENT(ColorByPlace)

}  // namespace game
