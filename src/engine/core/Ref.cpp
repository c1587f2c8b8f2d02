#include "engine/core/Ref.h"

#include <string>

namespace engine {

/** The type's name in what the compiler says of a function: "Label" in "... [T = engine::Label]". */
static std::string TypeIn(std::string_view function) {
    function.remove_suffix(std::min<size_t>(function.size(), 1));
    const size_t name = function.rfind("T = "), space = function.rfind("::");
    if (name == std::string_view::npos) return "object";
    return std::string(function.substr(space != std::string_view::npos && space > name ? space + 2 : name + 4));
}

DestroyedError::DestroyedError(const char* function)
    : std::logic_error("There is no " + TypeIn(function) + " (any more) where one is needed") {}

}  // namespace engine
