/*
 * Makes sprites from textures, takes pictures with a camera, clears an object of its children and
 * moves a scroll view to one of its entries. The functions are independent of each other and keep
 * no state here. Sprites are shared through Assets, where a name made of the area and the
 * texture's address finds them again.
 */
#include "framework/ui/kit/EngineExtensions.h"

#include <ctime>

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "framework/Debug.h"

namespace game {

Ref<Sprite> ConvertToSprite(const Ref<Texture>& texture, std::optional<SpriteArea> area) {
    if (!texture) {
        Debug::LogError("Could not convert null texture into sprite", DebugChannels::TEXTURES);
        return {};
    }
    const auto make = [&] {
        // The area is part of the name, so two parts of one texture get two sprites: "0 0 64 32 of
        // " and the address for one, "all of " and the same address for the whole.
        const std::string what =
            area ? Format("{0} {1} {2} {3}", area->Left, area->Top, area->Width, area->Height) : "all";
        return Assets::FindOrMake<Sprite>(what + " of " + std::to_string(reinterpret_cast<uintptr_t>(texture.Get())),
                                          [&] {
                                              auto sprite = std::make_unique<Sprite>(texture);
                                              sprite->Area = area;
                                              return sprite;
                                          });
    };
    // A sprite that was made for an older texture at the same address has the same name, but shows nothing any more.
    if (const auto sprite = make(); sprite->Texture == texture) return sprite;
    // This make() finds the outdated sprite by its name. It has to go first, or the next make()
    // would find it again instead of building a new one.
    Assets::Destroy(make());
    return make();
}

Ref<Texture> TakeScreenShot(Camera& camera, int width, int height) {
    const std::time_t now = std::chrono::system_clock::to_time_t(Time::Date());
    std::tm local;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", localtime_r(&now, &local));
    const Ref<Texture> texture = camera.Render(width, height);
    texture->Name = std::string("Screenshot ") + text;
    Debug::Log("Took screenshot to: " + texture->Name, DebugChannels::CAMERA);
    return texture;
}

void DestroyAllChildren(SceneObject& object) {
    // Goes through a copy: the children of an object that is being destroyed itself stay in its list.
    const std::vector children(object.Children().begin(), object.Children().end());
    for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->Destroy();
}

void ScrollTo(ScrollView& scrollRect, const Element& content, const Element& target) {
    // The bounds below are read from the layout, so it has to be up to date before they are
    // measured.
    Layout::RebuildNow(*scrollRect.Content);
    const auto siblings = content.Object().Children();
    const Rect all = content.Bounds();
    // 1 is the top and 0 the bottom: in content from Y 0 to 400, a target with its centre at 300
    // gives 1 - 100 / 400 = 0.75.
    float place = 1 - (all.Max.Y - target.Bounds().Center().Y) / all.Height();
    // The centre of an outer child lies inside the content and would not give exactly 0 or 1. An
    // only child is both last and first, and ends at the top.
    if (siblings.back().get() == &target.Object()) place = 0;
    if (siblings.front().get() == &target.Object()) place = 1;
    scrollRect.SetNormalizedPosition({scrollRect.NormalizedPosition().X, std::clamp(place, 0.0f, 1.0f)});
}

}  // namespace game
