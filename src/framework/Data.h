#pragma once

#include <concepts>
#include <string>

namespace game {

/** A record of the content catalogue is any described type with a member `TRN` that identifies it. */
template <class T>
concept IData = requires(T record) {
    { record.TRN } -> std::same_as<std::string&>;
};

}  // namespace game
