#pragma once

#include <stdexcept>

namespace ink {

// What went wrong while a story ran, or in a call to it. The message names the story's file and line where there is
// one.
class Error : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

}  // namespace ink
