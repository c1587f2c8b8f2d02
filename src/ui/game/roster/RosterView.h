#pragma once

#include "avatar/photos/AvatarScreenshot.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/Screens.h"
#include "state/flow/KeptPicture.h"

namespace game {

/** One person of the roster. The motions "RosterItemShow" and "RosterItemHide" move the picture. */
class CharacterRosterItem : public Component {
  public:
    Required<Image> characterImage;
    Field<CameraType> cameraType{this, CameraType::MediumCloseUp};

    void Setup(const std::string& characterTRN, const std::string& outfitName);
    void TriggerShowAnimation();
    void TriggerHideAnimation();

    void OnFieldChange() override {
        if (!characterTRN_.empty()) Refresh();
    }

  private:
    Task<> Refresh(CancellationToken token);
    void Refresh();

    std::string characterTRN_, outfitName_;
    /**
     * Whether the next picture appears with a motion, as it does for somebody new, but not when it was only taken
     * again.
     */
    bool isEntering_ = true;
    KeptPicture kept_;
    CancellationSource latest_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(CharacterRosterItem, (Component), (characterImage, cameraType))

/**
 * The company that the story has put together, over the stage: two groups that look at each other. It follows
 * GameSceneModel, and is only seen when there is somebody and nothing else needs the room.
 */
class RosterView : public Component, public IScreen, public IView {
  public:
    /** Moved by "RosterShow" and "RosterHide". */
    Required<SceneObject> rosterParent;
    Required<LayoutGroup> characterContainer;
    Ref<Template> characterItemTemplate;
    /** How wide a portrait may be, and all of them together. */
    float itemWidth = 122, maxWidth = 680;

    std::string Name() const override { return ScreenId::ROSTER; }
    Task<> Show(CancellationToken) override { return {}; }
    Task<> Close(CancellationToken) override { return {}; }

    void OnCreate() override;

  private:
    void Add(const std::string& characterTRN, const std::string& outfitName);
    Task<> Remove(std::string characterTRN);
    void Arrange();
    Task<> Toggle(bool isActive, CancellationToken token);

    OrderedMap<std::string, Ref<CharacterRosterItem>> items_;
    /** From left to right. Who comes enters at the outer ends, in turn. */
    std::vector<std::string> left_, right_;
    bool isActive_ = false;
    CancellationSource toggling_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(RosterView, (Component),
                      (rosterParent, characterContainer, characterItemTemplate, itemWidth, maxWidth))

}  // namespace game
