#pragma once

#include <string>

namespace engine {

/** The system's clipboard; without a window one of our own. Main thread. */
class Clipboard {
  public:
    static std::string Text();
    static void SetText(const std::string& text);
};

}  // namespace engine
