#include "stage/places/SoftPicture.h"

#include "content/assets/ContentPicture.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DataManager.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "framework/services/Locator.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/Location.h"

namespace game {
namespace {

constexpr float BRIGHTNESS = 0.92f;

/** The mean of four views of the source, each moved by so many pixels of the result along both diagonals. */
std::unique_ptr<Texture> Blur(const Texture& source, int width, int height, float distance, float brightness) {
    const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    const auto part = static_cast<uint8_t>(std::lround(brightness * 255 / 4));
    DrawList list;
    for (const Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{1, 1}}) {
        const Vec2 moved = side * distance / size;
        list.AddQuad({.Texture = &source, .Blend = BlendMode::Additive}, {{{0, 0}, {0, size.Y}, size, {size.X, 0}}},
                     {DrawList::WholeTexture.Min + moved, DrawList::WholeTexture.Max + moved}, {part, part, part});
    }
    auto result = std::make_unique<Texture>(width, height);
    Renderer& renderer = Display::Get()->GetRenderer();
    const Renderer::Into into(*result);
    renderer.Clear({0, 0, 0, 1});
    renderer.Draw(list, View::OfPixels(width, height));
    return result;
}

void Add(DrawList& list, const std::string& sprite, const Rect& area, Color32 color) {
    const auto found = Assets::Find<Sprite>(sprite);
    if (!found) return;
    const Vec2 low = area.Min, high = area.Max;
    list.AddQuad({.Texture = found->Texture}, {{low, {low.X, high.Y}, high, {high.X, low.Y}}}, found->Uv(), color);
}

/** Location::Night of the place with this picture. */
float NightOf(const std::string& pictureTRN) {
    for (const auto& [trn, location] : Locator::Get<IDataManager>()->GetByType<Location>()) {
        if (location->BackgroundTRN == pictureTRN) return location->Night;
    }
    return 1;
}

/** Darkens the picture's edges, and paints a lamp behind where heads are. */
void Light(Texture& picture, float night) {
    const Vec2 size{static_cast<float>(picture.Width()), static_cast<float>(picture.Height())};
    DrawList list;
    Add(list, "vignette", {{}, size}, {255, 255, 255, static_cast<uint8_t>(255 * night)});
    Add(list, "glow", {size * Vec2{0, 0.3f}, size * Vec2{1, 1.1f}}, {255, 182, 92, static_cast<uint8_t>(115 * night)});
    const Renderer::Into into(picture);
    Display::Get()->GetRenderer().Draw(list, View::OfPixels(picture.Width(), picture.Height()));
}

std::unique_ptr<Texture> Soften(const Texture& picture, float night) {
    // Odd like most pictures' sides: drivers that draw on the processor compile anew for powers of two.
    const int width = picture.Width() / 4 | 1, height = picture.Height() / 4 | 1;
    const auto quarter = Blur(picture, width, height, 0.4f, 1);
    auto soft = Blur(*quarter, width, height, 0.75f, 1 - (1 - BRIGHTNESS) * night);
    Light(*soft, night);
    return soft;
}

/** False when somebody else still needs it. */
bool TryToUnload(IAssetManager& assets, const std::string& pictureTRN) {
    constexpr int oursAndTheManagers = 2;
    const Ref<Texture> picture = assets.GetLoadedAssetFromCache<Texture>(pictureTRN, LoadAssetFlags::None);
    if (picture) {
        // A sprite that was made to show the picture keeps it in memory, though nobody may need the sprite.
        const Ref<Sprite> sprite = ConvertToSprite(picture);
        if (sprite->RefCount() == 1) Assets::Destroy(sprite);
    }
    if (picture && picture->RefCount() > oursAndTheManagers) return false;
    if (picture) assets.UnloadAsset(pictureTRN);
    return true;
}

}  // namespace

std::string SoftTRN(const std::string& pictureTRN) { return pictureTRN + ":soft"; }

/**
 * Waits a frame for who has just loaded the picture, then up to half a minute for a screen that shows it, as the menu
 * does.
 */
Task<> LetGo(std::string pictureTRN) {
    const auto assets = Locator::Get<IAssetManager>();
    co_await WaitFrame();
    constexpr int seconds = 30;
    for (int i = 0; i < seconds && !TryToUnload(*assets, pictureTRN); ++i) co_await WaitDelay(1);
}

void LetGo(const Ref<Image>& image) {
    const auto* const picture = image->Object().Get<ContentPicture>();
    if (picture && !picture->TRN.empty()) LetGo(picture->TRN).Forget();
}

Task<Ref<Texture>> SharpPicture(std::string pictureTRN, CancellationToken token) {
    const auto assets = Locator::Get<IAssetManager>();
    const Ref<Texture> picture = co_await assets->PreloadAsset<Texture>(pictureTRN, token);
    co_return assets->AssetIsLoadedInMemory(pictureTRN) ? picture : Ref<Texture>();
}

Task<Ref<Texture>> SoftPicture(std::string pictureTRN, CancellationToken token, bool isLazy) {
    const auto assets = Locator::Get<IAssetManager>();
    const std::string trn = SoftTRN(pictureTRN);
    const auto known = [&] { return assets->GetLoadedAssetFromCache<Texture>(trn, LoadAssetFlags::None); };
    if (const Ref<Texture> soft = known()) co_return soft;

    const auto began = static_cast<float>(Time::Real());
    const Ref<Texture> sharp = co_await assets->PreloadAsset<Texture>(pictureTRN, token);
    LetGo(pictureTRN).Forget();
    // Somebody else may have made the soft picture meanwhile. A substitute for a missing picture is shown as it is.
    if (const Ref<Texture> soft = known()) co_return soft;
    if (token.IsCancelled() || !assets->AssetIsLoadedInMemory(pictureTRN)) co_return sharp;
    const Ref<Texture> soft = Assets::Add(Soften(*sharp, NightOf(pictureTRN)));
    assets->RegisterLoadedAsset({.TRN = trn,
                                 .Asset = soft,
                                 .AssetData = assets->GetAssetData(pictureTRN),
                                 .WasLazyLoaded = isLazy,
                                 .StartToLoadTimeSinceStartup = began,
                                 .FinishToLoadTimeSinceStartup = static_cast<float>(Time::Real())},
                                isLazy);
    co_return soft;
}

}  // namespace game
