#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/photos/AvatarScreenshot.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/draw/Texture.h"

namespace game {

/**
 * Pictures of avatars: taken once for each outfit, kept on the device, and found by avatar, outfit, size and animation.
 * An empty animation name stands for any. Whoever looks different by now is photographed again when somebody wants to
 * see them. Nothing here fails: what cannot be had is logged, and none.
 */
class IAvatarScreenshotService {
  public:
    using Screenshots = std::vector<AvatarScreenshot>;

    virtual ~IAvatarScreenshotService() = default;

    /** Raised when a picture was taken and written. */
    Event<const AvatarScreenshot&> OnScreenshotSaved;

    virtual Task<> Init(CancellationToken token) = 0;

    // ---- Taking, one after the other. With `equipOutfit` the avatar is dressed in the outfit first.

    virtual Task<Screenshots> TakeAndSaveAllAvatarScreenshots(Avatar avatar, CancellationToken token) = 0;
    virtual Task<Screenshots> TakeAndSaveScreenshots(Avatar avatar, std::string outfitName, bool equipOutfit,
                                                     CancellationToken token) = 0;
    virtual Task<Screenshots> TakeAndSaveEmoteScreenshots(Avatar avatar, std::string outfitName, bool equipOutfit,
                                                          CancellationToken token) = 0;

    // ---- Finding

    virtual Task<Ref<Texture>> GetScreenshotTexture(Avatar avatar, CameraType cameraType, std::string outfitName,
                                                    std::string animationName, CancellationToken token,
                                                    bool takeScreenshotIfMissing) = 0;
    virtual std::optional<AvatarScreenshot> GetScreenshot(const Avatar& avatar, CameraType cameraType,
                                                          const std::string& outfitName,
                                                          const std::string& animationName) = 0;
    /** The TRN of the picture's asset; empty when there is none. */
    virtual std::string GetScreenshotTextureTRN(const Avatar& avatar, CameraType cameraType,
                                                const std::string& outfitName,
                                                const std::string& animationName = {}) = 0;
    virtual Screenshots GetScreenshots(const Avatar& avatar, const std::string& outfitName,
                                       const std::string& animationName) = 0;

    Task<Ref<Texture>> GetScreenshotTexture(Avatar avatar, CameraType cameraType, std::string outfitName,
                                            CancellationToken token, bool takeScreenshotIfMissing) {
        return GetScreenshotTexture(std::move(avatar), cameraType, std::move(outfitName), std::string(),
                                    std::move(token), takeScreenshotIfMissing);
    }
};

}  // namespace game
