#pragma once

#include <stdexcept>
#include <string>

namespace jsontext {

/** A file that cannot be used. The text names the file, the place in it and the reason. */
class FileError : public std::runtime_error {
  public:
    FileError(const std::string& file, const std::string& place, const std::string& reason)
        : std::runtime_error(file + ": " + place + ": " + reason) {}
};

}  // namespace jsontext
