#pragma once

#include "avatar/IAvatarDisplayer.h"
#include "avatar/photos/PhotoAlbum.h"
#include "engine/draw/Camera.h"

namespace game {

/** Takes pictures of people where nobody sees them, one avatar after the other. The next one dresses meanwhile. */
class Photographer : public std::enable_shared_from_this<Photographer> {
  public:
    /** Pictures of one outfit in one mood, one for each camera type. */
    struct Session {
        std::string OutfitName;
        /** Whether to put the outfit on first. Otherwise the avatar stays as it is dressed. */
        bool Dress = false;
        std::string AnimationName;
        std::vector<CameraType> CameraTypes;
    };
    /** The studio is an object of its own, far from everything else. */
    Photographer(std::shared_ptr<IAvatarDisplayer> displayer, std::shared_ptr<PhotoAlbum> album,
                 std::shared_ptr<const AvatarScreenshotConfig> config, Ref<SceneObject> studio);
    ~Photographer();

    Event<const AvatarScreenshot&> OnSaved;

    /**
     * Gives the pictures that were taken, also when it had to stop on the way. Nobody is photographed half dressed:
     * then also the old picture goes, and is taken anew when somebody wants it.
     */
    Task<std::vector<AvatarScreenshot>> Take(Avatar avatar, std::vector<Session> sessions, CancellationToken token);

  private:
    struct Run {
        std::vector<AvatarScreenshot> Taken;
        std::vector<Task<>> Saves;
    };
    Task<> Take(std::shared_ptr<IRuntimeAvatar> model, Avatar avatar, Session session, std::shared_ptr<Run> run,
                CancellationToken token);
    Task<> Save(AvatarScreenshot screenshot, Ref<Texture> picture);
    void Shoot(const IRuntimeAvatar& model, const CameraConfig& preset, Texture& picture);

    const std::shared_ptr<IAvatarDisplayer> displayer_;
    const std::shared_ptr<PhotoAlbum> album_;
    const std::shared_ptr<const AvatarScreenshotConfig> config_;
    const Ref<SceneObject> studio_;
    const Ref<Camera> camera_;
    const int layer_;
    Semaphore studioIsFree_{1}, mayDress_{2};
};

}  // namespace game
