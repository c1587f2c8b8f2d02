#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "ink/Program.h"

// Places in the code as a writer, a host and a saved state know them: by body, statement, and part of the statement.

namespace ink {

// The body that holds the instruction.
uint32_t BodyAt(const Program& program, uint32_t code);
// The last spot up to the instruction.
const Spot& SpotAt(const Program& program, uint32_t code);
// Where the flow really goes on from here.
uint32_t BehindJumps(const Program& program, uint32_t code);
std::string PathAt(const Program& program, uint32_t code);
// The spot at a path or, when the story has changed, the next one in the same body, else its last; null when there is
// none. `body` gets the body. With `held`, only spots count where a line that was left half-way holds so many values.
const Spot* FindSpot(const Program& program, std::string_view path, uint32_t& body, std::optional<size_t> held = {});

}  // namespace ink
