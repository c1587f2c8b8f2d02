#pragma once

#include <boost/describe.hpp>

namespace engine {

/** How what is drawn meets what is there already. */
enum class BlendMode {
    Normal,
    /** Adds light. */
    Additive,
    /** Only darkens; does nothing where the target is transparent. */
    Multiply,
    /** Only brightens, without burning out. */
    Screen,
    /** As Normal, but only on what is there: what is transparent stays so. */
    Atop,
    /** Takes the place of what was there, transparent parts too. */
    Replace,
};
BOOST_DESCRIBE_ENUM(BlendMode, Normal, Additive, Multiply, Screen, Atop, Replace)

}  // namespace engine
