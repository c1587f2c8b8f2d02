/*
 * Puts the store's modal model into the locator and takes it out.
 */
#include "state/Store.h"

#include "framework/Locator.h"

namespace game {

Store::Store() { Locator::Register(ModalModel); }

void Store::Shutdown() { Locator::Unregister<game::ModalModel>(); }

}  // namespace game
