#include "content/assets/AssetData.h"

#include "engine/device/Device.h"

namespace game {

bool IsContentPath(std::string_view path) {
    // Backslashes and colons mean something on some systems, and nothing good here.
    if (path.find_first_of(std::string_view("\\:\0", 3)) != std::string_view::npos) return false;
    while (true) {
        const std::string_view part = path.substr(0, path.find('/'));
        if (part.empty() || part == "." || part == "..") return false;
        if (part.size() == path.size()) return true;
        path.remove_prefix(part.size() + 1);
    }
}

bool IsAllContentShipped() {
    return Device().Platform == Platform::LinuxPlayer || Device().Platform == Platform::WebGLPlayer;
}

}  // namespace game
