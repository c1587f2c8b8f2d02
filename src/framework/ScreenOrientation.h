#pragma once

#include <boost/describe.hpp>

#include "framework/Game.h"

namespace game {

enum class OrlundScreenOrientation { Default = 0, Portrait = 1, Landscape = 2 };
BOOST_DESCRIBE_ENUM(OrlundScreenOrientation, Default, Portrait, Landscape)

}  // namespace game
