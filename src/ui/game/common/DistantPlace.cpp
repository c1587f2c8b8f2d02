#include "ui/game/common/DistantPlace.h"

#include "content/assets/IAssetManager.h"
#include "engine/core/Until.h"
#include "framework/Locator.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/places/SoftPicture.h"

namespace game {

REGISTER_COMPONENT(DistantPlace)

Task<> DistantPlace::Show(std::string pictureTRN, CancellationToken token) {
    const auto loading = Locator::Get<IAssetManager>()->GetAsset<Texture>(pictureTRN, token);
    const Ref<Texture> sharp = co_await Until(loading, token);
    if (!sharp || picture_) co_return;
    picture_ = Soften(*sharp);
    Object().Get<Image>()->Sprite = ConvertToSprite(picture_);
}

void DistantPlace::OnDestroy() {
    if (picture_) Assets::Destroy(picture_);
}

}  // namespace game
