#include "avatar/photos/Photographer.h"

#include "avatar/model/AvatarExtensions.h"
#include "engine/core/Random.h"

namespace game {

Photographer::Photographer(std::shared_ptr<IAvatarDisplayer> displayer, std::shared_ptr<PhotoAlbum> album,
                           std::shared_ptr<const AvatarScreenshotConfig> config, Ref<SceneObject> studio)
    : displayer_(std::move(displayer)),
      album_(std::move(album)),
      config_(std::move(config)),
      studio_(std::move(studio)),
      camera_(SceneObject::Create("ThumbnailCamera", studio_.Get())->Add<Camera>()),
      layer_(std::max(SceneObject::LayerNamed("AvatarThumbnail"), 0)) {
    camera_->Background = {0, 0, 0, 0};
    camera_->Depth = -100;
    camera_->Layers = {LayerMask::BitOf(layer_)};
    camera_->Object().SetActive(false);  // it can take pictures all the same
}

Photographer::~Photographer() {
    if (camera_) camera_->Object().Destroy();
}

Task<std::vector<AvatarScreenshot>> Photographer::Take(Avatar avatar, std::vector<Session> sessions,
                                                       CancellationToken token) {
    const auto taken = std::make_shared<std::vector<AvatarScreenshot>>();
    std::shared_ptr<IRuntimeAvatar> model;
    try {
        const auto place = co_await studioIsFree_.Enter(token);
        if (!sessions.empty() && sessions.front().Dress && avatar.Outfits.Contains(sessions.front().OutfitName)) {
            // Dressed once in place of twice.
            avatar.Equipments = AvatarExtensions::GetEquipmentsWithOutfit(avatar, sessions.front().OutfitName);
            sessions.front().Dress = false;
        }
        model = co_await displayer_->DisplayAvatar(avatar, token);
        token.ThrowIfCancelled();
        if (!model || !studio_) throw std::runtime_error("There is nobody to take a picture of");
        model->Data().TRN = "screenshot-" + std::to_string(Random::Between(0, 999999));
        model->Data().IsDefault = false;
        SceneObject& object = *model->AvatarSceneObject();
        object.SetLayer(layer_, true);
        object.SetParent(studio_.Get());
        object.SetLocalPosition({});
        const auto scale = static_cast<float>(config_->AvatarScreenshotScale);
        object.SetLocalScale({scale, scale});
        for (const Session& session : sessions) co_await Take(model, avatar, session, taken, token);
    } catch (const std::exception& error) {
        Debug::LogException("Could not take all screenshots for avatar " + avatar.TRN, "Screenshots", error);
    }
    if (model) model->Destroy();
    co_return *taken;
}

Task<> Photographer::Take(std::shared_ptr<IRuntimeAvatar> model, Avatar avatar, Session session,
                          std::shared_ptr<std::vector<AvatarScreenshot>> taken, CancellationToken token) {
    if (session.Dress && model->Data().Outfits.Contains(session.OutfitName)) {
        co_await model->EquipOutfit(session.OutfitName, token);
    }
    co_await model->ChangeAnimation(session.AnimationName, PlaybackParameters(true, true), token);
    for (const CameraType type : session.CameraTypes) {
        // The pose settles, and no frame pays for more than one picture.
        co_await WaitFrames(4, token);
        token.ThrowIfCancelled();
        const Ref<Texture> picture = Shoot(*model, config_->CameraConfigs.At(type));
        const AvatarScreenshot screenshot = album_->RecordOf(avatar, type, session.OutfitName, session.AnimationName);
        taken->push_back(screenshot);
        // Whoever reads a picture while it is being drawn holds up the game.
        co_await WaitFrame();
        const bool isSaved = co_await album_->Keep(screenshot, picture);
        if (isSaved) OnSaved.Notify(screenshot);
        token.ThrowIfCancelled();
    }
}

Ref<Texture> Photographer::Shoot(const IRuntimeAvatar& model, const CameraConfig& preset) {
    Vec3 head = model.GetHeadPosition() - model.AvatarSceneObject()->Position();
    if (!preset.FaceCentered) head.Y = head.Z = 0;
    camera_->Object().SetPosition(studio_->Position() + preset.PositionOffset.ToVector3() + head);
    camera_->Size = preset.OrthographicSize;
    return camera_->Render(preset.Width, preset.Height);
}

}  // namespace game
