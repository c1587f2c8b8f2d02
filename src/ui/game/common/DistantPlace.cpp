#include "ui/game/common/DistantPlace.h"

#include "engine/core/Until.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/places/SoftPicture.h"

namespace game {

REGISTER_COMPONENT(DistantPlace)

Task<> DistantPlace::Show(std::string pictureTRN, CancellationToken token) {
    const Ref<Texture> picture = co_await Until(SoftPicture(pictureTRN, token), token);
    if (picture) Object().Get<Image>()->Sprite = ConvertToSprite(picture);
}

}  // namespace game
