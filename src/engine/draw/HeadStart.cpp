#include "engine/draw/HeadStart.h"

#include <atomic>
#include <future>
#include <map>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/Files.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

/** A picture in both sizes that may be needed; which of them, only the screen tells. */
struct Ahead {
    Picture Whole, Half;
};
struct Reading {
    /** Set by the thread that reads the picture: the one that was started for it, or the one that needs it earlier. */
    std::shared_ptr<std::atomic_flag> IsTaken = std::make_shared<std::atomic_flag>();
    std::future<std::optional<Ahead>> Result;
};
using Begun = std::map<std::string, Reading>;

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

bool IsKnown(const std::string& name) { return Assets::IsLoaded<Texture>(name) || AllBegun().contains(name); }

std::filesystem::path Folder() { return GetDirectories().Assets / "textures"; }

}  // namespace

void ReadTextureAhead(const std::string& name) {
    if (IsKnown(name)) return;
    Reading& reading = AllBegun()[name];
    reading.Result = std::async(std::launch::async, [isTaken = reading.IsTaken, folder = Folder(), name] {
        return isTaken->test_and_set() ? std::nullopt : ReadBoth(folder, name);
    });
}

Task<> ReadTexturesAhead(std::vector<std::string> names) {
    const auto read = [](std::string name) -> Task<> {
        // A damaged picture is an error for whoever needs it, and for nobody else.
        std::packaged_task<std::optional<Ahead>()> work([folder = Folder(), name] { return ReadBoth(folder, name); });
        auto result = work.get_future();
        co_await RunOnPool(std::move(work));
        if (IsKnown(name)) co_return;
        Reading& reading = AllBegun()[name];
        reading.IsTaken->test_and_set();
        reading.Result = std::move(result);
    };
    std::vector<Task<>> all;
    for (std::string& name : names) {
        if (!IsKnown(name)) all.push_back(read(std::move(name)));
    }
    co_await AwaitAll(std::move(all));
}

std::optional<Picture> ReadTextureFile(const std::string& name, const Picture::Needed& needed) {
    auto begun = AllBegun().extract(name);
    if (!begun) return DecodeTextureFile(name, needed);
    Reading& reading = begun.mapped();
    if (!reading.IsTaken->test_and_set()) {
        // Browsers start no thread while this one waits for it, as it would when the result is destroyed.
        static std::vector<std::future<std::optional<Ahead>>> abandoned;
        abandoned.push_back(std::move(reading.Result));
        return DecodeTextureFile(name, needed);
    }
    std::optional<Ahead> ahead = reading.Result.get();
    if (!ahead) return std::nullopt;
    const bool isWhole = !needed || needed(ahead->Whole.Width(), ahead->Whole.Height()) > 0.5f;
    return std::move(isWhole ? ahead->Whole : ahead->Half);
}

std::optional<Picture> DecodeTextureFile(const std::string& name, const Picture::Needed& needed) {
    return Read(Folder(), name, needed);
}

}  // namespace engine
