#include "engine/draw/HeadStart.h"

#include <future>
#include <map>

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

/** A picture in both sizes that may be needed; which of them, only the screen tells. */
struct Ahead {
    Picture Whole, Half;
};
using Begun = std::map<std::string, std::future<std::optional<Ahead>>>;

Begun& AllBegun() {
    static Begun begun;
    return begun;
}

std::optional<Picture> Read(const std::filesystem::path& folder, const std::string& name,
                            const Picture::Needed& needed) {
    for (const char* const extension : {".png", ".jpg", ".webp"}) {
        const auto path = folder / (name + extension);
        if (const auto file = ReadFile(path)) return Picture::Decode(*file, path.string(), needed);
    }
    return std::nullopt;
}

std::optional<Ahead> ReadBoth(const std::filesystem::path& folder, const std::string& name) {
    std::optional<Picture> whole = Read(folder, name, {});
    if (!whole) return std::nullopt;
    Picture half = whole->Halved();
    return Ahead{std::move(*whole), std::move(half)};
}

std::filesystem::path Folder() { return GetDirectories().Assets / "textures"; }

}  // namespace

void ReadTextureAhead(const std::string& name) {
    if (Assets::IsLoaded<Texture>(name) || AllBegun().contains(name)) return;
    AllBegun()[name] = std::async(std::launch::async, ReadBoth, Folder(), name);
}

std::optional<Picture> ReadTextureFile(const std::string& name, const Picture::Needed& needed) {
    auto begun = AllBegun().extract(name);
    if (!begun) return DecodeTextureFile(name, needed);
    std::optional<Ahead> ahead = begun.mapped().get();
    if (!ahead) return std::nullopt;
    const bool isWhole = !needed || needed(ahead->Whole.Width(), ahead->Whole.Height()) > 0.5f;
    return std::move(isWhole ? ahead->Whole : ahead->Half);
}

std::optional<Picture> DecodeTextureFile(const std::string& name, const Picture::Needed& needed) {
    return Read(Folder(), name, needed);
}

}  // namespace engine
