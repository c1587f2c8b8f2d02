#pragma once

/** The game. It speaks the engine's language. */
namespace engine {}
namespace game {
using namespace engine;
}
