#include "state/flow/InitialStartupDialog.h"

namespace game {

REGISTER_COMPONENT(InitialStartupDialog)

}  // namespace game
