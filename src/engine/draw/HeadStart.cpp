#include "engine/draw/HeadStart.h"

#include <future>
#include <map>

#include "engine/core/Files.h"

namespace engine {
namespace {

using Begun = std::map<std::string, std::future<std::optional<Picture>>>;

Begun& AllBegun() {
    static Begun begun;
    return begun;
}

std::optional<Picture> Read(const std::filesystem::path& folder, const std::string& name) {
    for (const char* const extension : {".png", ".jpg", ".webp"}) {
        const auto path = folder / (name + extension);
        if (const auto file = ReadFile(path)) return Picture::Decode(*file, path.string());
    }
    return std::nullopt;
}

std::filesystem::path Folder() { return GetDirectories().Assets / "textures"; }

}  // namespace

void ReadTextureAhead(const std::string& name) {
    AllBegun()[name] = std::async(std::launch::async, Read, Folder(), name);
}

std::optional<Picture> ReadTextureFile(const std::string& name) {
    if (auto begun = AllBegun().extract(name)) return begun.mapped().get();
    return DecodeTextureFile(name);
}

std::optional<Picture> DecodeTextureFile(const std::string& name) { return Read(Folder(), name); }

}  // namespace engine
