#pragma once

#include "avatar/photos/IAvatarScreenshotService.h"
#include "avatar/photos/Photographer.h"

namespace game {

class AvatarScreenshotService : public IAvatarScreenshotService,
                                public std::enable_shared_from_this<AvatarScreenshotService> {
  public:
    AvatarScreenshotService(std::string indexPath, std::shared_ptr<IAvatarDisplayer> displayer,
                            std::shared_ptr<const AvatarScreenshotConfig> config, Ref<SceneObject> studio);

    Task<> Init(CancellationToken token) override { return album_->Open(token); }

    Task<Screenshots> TakeAndSaveAllAvatarScreenshots(Avatar avatar, CancellationToken token) override;
    Task<Screenshots> TakeAndSaveScreenshots(Avatar avatar, std::string outfitName, bool equipOutfit,
                                             CancellationToken token) override;
    Task<Screenshots> TakeAndSaveEmoteScreenshots(Avatar avatar, std::string outfitName, bool equipOutfit,
                                                  CancellationToken token) override;

    using IAvatarScreenshotService::GetScreenshotTexture;
    Task<Ref<Texture>> GetScreenshotTexture(Avatar avatar, CameraType cameraType, std::string outfitName,
                                            std::string animationName, CancellationToken token,
                                            bool takeScreenshotIfMissing) override;
    std::optional<AvatarScreenshot> GetScreenshot(const Avatar& avatar, CameraType cameraType,
                                                  const std::string& outfitName,
                                                  const std::string& animationName) override;
    std::string GetScreenshotTextureTRN(const Avatar& avatar, CameraType cameraType, const std::string& outfitName,
                                        const std::string& animationName) override;
    Screenshots GetScreenshots(const Avatar& avatar, const std::string& outfitName,
                               const std::string& animationName) override;

  private:
    Task<Screenshots> Take(Avatar avatar, std::vector<Photographer::Session> sessions, CancellationToken token);
    /** Takes pictures that somebody waits for, once the screen has nothing else to do, or after a moment. */
    Task<Screenshots> TakeMissing(Avatar avatar, std::vector<Photographer::Session> sessions);

    const std::shared_ptr<PhotoAlbum> album_;
    const std::shared_ptr<const AvatarScreenshotConfig> config_;
    const std::shared_ptr<Photographer> photographer_;
    Connection saved_;
    /** Pictures that somebody misses and waits for, by avatar with its look, and outfit. */
    std::map<std::pair<std::string, std::string>, std::optional<Task<Screenshots>>> missing_;
};

}  // namespace game
