#pragma once

#include <boost/describe.hpp>

#include "engine/core/Screen.h"
#include "framework/Game.h"

namespace game {

enum class OrlundScreenOrientation { Default = 0, Portrait = 1, Landscape = 2 };
BOOST_DESCRIBE_ENUM(OrlundScreenOrientation, Default, Portrait, Landscape)

/** As the screen is held now: a window can be pulled into another shape, whatever the game was started for. */
inline OrlundScreenOrientation CurrentOrientation() {
    const engine::Vec2 size = engine::Screen::Size();
    return size.X > size.Y ? OrlundScreenOrientation::Landscape : OrlundScreenOrientation::Portrait;
}

inline bool IsLying() { return CurrentOrientation() == OrlundScreenOrientation::Landscape; }

/** Calls it each time that the screen is held the other way from then on. */
template <class Call>
Connection OnTurn(Call call) {
    return engine::Screen::Changed().Subscribe([call, held = CurrentOrientation()]() mutable {
        const auto now = CurrentOrientation();
        if (std::exchange(held, now) != now) call();
    });
}

}  // namespace game
