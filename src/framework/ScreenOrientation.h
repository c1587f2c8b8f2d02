#pragma once

#include <algorithm>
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

/** What was placed on a lying screen of 16:9 comes closer to the middle on a narrower one, and below 4:3 it shrinks. */
struct SidewaysFit {
    float Aside, Size;

    static SidewaysFit Now() {
        const engine::Vec2 screen = engine::Screen::Size();
        const float width = screen.X / screen.Y;
        return {std::min(1.0f, width * 9 / 16), std::min(1.0f, width * 3 / 4)};
    }
};

/** Calls `call` each time that the screen is held the other way from then on. */
template <class Call>
Connection OnTurn(Call call) {
    return engine::Screen::Changed().Subscribe([call, held = CurrentOrientation()]() mutable {
        const auto now = CurrentOrientation();
        if (std::exchange(held, now) != now) call();
    });
}

}  // namespace game
