#pragma once

#include "avatar/look/AvatarRenderer.h"
#include "avatar/look/AvatarSheet.h"
#include "avatar/look/Loans.h"
#include "avatar/look/PaintStrip.h"

namespace game {

/**
 * Shows one avatar as its record says, all at once, as soon as all of it is loaded. Until then it stays as it was, at
 * first invisible. Pictures that cannot be had are left out, and follow when they can.
 */
class AvatarLook : public std::enable_shared_from_this<AvatarLook> {
  public:
    struct Settings {
        /** What the avatar's own material is copied from. */
        Ref<Material> SourceMaterial;
        /** What gives pictures their colours when they are put on. */
        Ref<Material> PaintMaterial;
        /** What the light on their outline is made with. */
        Ref<Material> LightMaterial;
        /** Names of the paints, in the order in which the drawings count them. */
        Texts PaintNames;
    };
    AvatarLook(const Avatar& avatar, std::shared_ptr<const BodyType> bodyType, Ref<AvatarRenderer> body,
               Ref<AvatarRenderer> head, const Settings& settings);
    ~AvatarLook();

    /** Ends when the record as it is at this moment, or a newer one, is seen. */
    Task<> Refresh();
    /** Whether all that the record says is seen. */
    bool IsComplete() const { return shown_ == wanted_ && missing_.empty(); }
    void SetBodyType(std::shared_ptr<const BodyType> bodyType) { bodyType_ = std::move(bodyType); }
    void SetColor(const Color& color) { material_->SetColor("_OverlayColor", color); }

    /** Gives all pictures free; the next Refresh brings them back. */
    void Clear();
    /** No Refresh has an effect any more. */
    void Shutdown();

  private:
    Task<> Follow();
    /** Tries to load missing pictures, as long as there are any. */
    Task<> TryAgain();
    /** Tells every part which colours it is to have. */
    void Paint(SkeletonLook& look, const PaintValues& values) const;
    void Wear(const std::vector<std::shared_ptr<skeleton::Skin>>& skins);

    const Avatar& avatar_;
    std::shared_ptr<const BodyType> bodyType_;
    const Ref<AvatarRenderer> parts_[2];
    const Ref<Material> material_, paintMaterial_, lightMaterial_;
    AvatarSheet sheet_;
    PaintStrip paints_;
    Task<> following_, tryingAgain_;
    /** Pictures that could not be had, by TRN. */
    std::set<std::string> missing_;
    int64_t wanted_ = 0, shown_ = 0;
    bool isOver_ = false;
    Connection losing_;
};

/** Makes ready what paints patterned clothes: a driver takes longer for that than a frame has. For a loading screen. */
void PreparePatterns();

}  // namespace game
