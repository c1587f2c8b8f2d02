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
    const auto run = std::make_shared<Run>();
    std::shared_ptr<IRuntimeAvatar> model;
    try {
        const auto wardrobe = co_await mayDress_.Enter(token);
        if (!sessions.empty() && sessions.front().Dress) {
            // Put on before the avatar is displayed, so that it is dressed only once.
            avatar.Equipments = AvatarExtensions::GetEquipmentsWithOutfit(avatar, sessions.front().OutfitName);
            sessions.front().Dress = false;
        }
        model = co_await displayer_->DisplayAvatar(avatar, token);
        const auto place = co_await studioIsFree_.Enter(token);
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
        for (const Session& session : sessions) co_await Take(model, avatar, session, run, token);
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        Debug::LogException("Could not take all screenshots for avatar " + avatar.TRN, "Screenshots", error);
    }
    if (model) model->Destroy();
    // While the files are written, the next avatar may stand in the studio.
    for (const auto& save : run->Saves) co_await save.End();
    co_return std::move(run->Taken);
}

Task<> Photographer::Save(AvatarScreenshot screenshot, Ref<Texture> picture) {
    if (co_await album_->Keep(screenshot, picture)) OnSaved.Notify(screenshot);
}

Task<> Photographer::Take(std::shared_ptr<IRuntimeAvatar> model, Avatar avatar, Session session,
                          std::shared_ptr<Run> run, CancellationToken token) {
    if (session.Dress && model->Data().Outfits.Contains(session.OutfitName)) {
        co_await model->EquipOutfit(session.OutfitName, token);
    }
    PlaybackParameters atOnce(true, true);
    atOnce.BeginAtLoop = true;
    co_await model->ChangeAnimation(session.AnimationName, atOnce, token);
    if (!model->IsComplete()) {
        for (const CameraType type : session.CameraTypes) {
            album_->Remove(album_->RecordOf(avatar, type, session.OutfitName, session.AnimationName));
        }
        Debug::LogWarning("There is no photograph of " + avatar.TRN + " without all that it wears", "Screenshots");
        co_return;
    }
    // A few frames for the pose to settle. After that, each picture gets a frame of its own.
    int frames = 4;
    for (const CameraType type : session.CameraTypes) {
        const CameraConfig& preset = config_->CameraConfigs.At(type);
        const auto making = Texture::Make(preset.Width, preset.Height);
        co_await WaitFrames(std::exchange(frames, 1), token);
        const Ref<Texture> picture = Assets::Add(co_await making);
        token.ThrowIfCancelled();
        Shoot(*model, preset, *picture);
        const AvatarScreenshot screenshot = album_->RecordOf(avatar, type, session.OutfitName, session.AnimationName);
        run->Taken.push_back(screenshot);
        run->Saves.push_back(Save(screenshot, picture));
    }
}

void Photographer::Shoot(const IRuntimeAvatar& model, const CameraConfig& preset, Texture& picture) {
    Vec3 head = model.GetHeadPosition() - model.AvatarSceneObject()->Position();
    if (!preset.FaceCentered) head.Y = head.Z = 0;
    camera_->Object().SetPosition(studio_->Position() + preset.PositionOffset.ToVector3() + head);
    camera_->Size = preset.OrthographicSize;
    camera_->RenderInto(picture);
}

}  // namespace game
