#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/ScreenIds.h"
#include "story/models/DialogueModel.h"
#include "ui/game/common/PlainScreen.h"

namespace game {

class OutsideSpeakerPresenter;

/** A voice from elsewhere: a face in a ring above what it says. There is a new one of these for each line. */
class OutsideSpeakerView : public PlainScreen {
  public:
    Ref<Label> characterText;
    Ref<Image> characterImage;
    /** The same face, for the part of it that stands out over the ring. */
    Ref<Image> characterHeadImage;
    /** In the face's place for who shows none. */
    Ref<SceneObject> faceless;
    Ref<Label> characterNameText;
    Ref<Button> nextButton;
    Ref<SceneObject> defaultDialogueBox, defaultNameBox;
    Ref<Image> defaultAvatarBox;
    /** An AudioConfig's TRN. */
    std::string openingSound;
    Ref<Animator> outsideSpeakerAnimator;
    std::string inAnimationParameter, resetAnimationParameter, outAnimationParameter;
    float outAnimationDuration = 0;
    /** By names in lower case. */
    OrderedMap<std::string, Ref<SceneObject>> dialogueBoxes, nameBoxes;
    OrderedMap<std::string, Ref<Image>> avatarBoxes;
    /** Get the ring's colour as well. */
    std::vector<Ref<Graphic>> colored;

    Event<> OnNextButtonClick;

    std::string Name() const override { return ScreenId::OUTSIDE_SPEAKER_DIALOGUE; }
    Task<> Close(CancellationToken token) override;

    void PlaySoundEffect();
    void SetDialogueBox(const std::string& tag);
    void SetAvatarBox(const std::string& id);
    /** An HTML colour. */
    void SetAvatarColor(const std::string& hex);
    /** 1, or -1 to mirror everything but the texts. */
    void SetDialogueOrientation(float scale);
    /** Whom the player does not know yet has neither name nor face. */
    Task<> SetCharacter(std::string characterTRN, bool isIncognito, CancellationToken token);
    void SetText(const std::string& text, bool isThought) {
        characterText->Text = text;
        characterText->Italic = isThought;
    }
    void StartAnimationTrigger() { outsideSpeakerAnimator->SetTrigger(inAnimationParameter); }
    void ResetAnimationTrigger() { outsideSpeakerAnimator->SetTrigger(resetAnimationParameter); }
    /** Plays the farewell. Further calls wait for the end of the same one. */
    Task<> EndAnimationTrigger(CancellationToken token);

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Ref<Image> selectedAvatarBox_;
    Task<> leaving_;
    bool hasLeft_ = false;
    std::shared_ptr<OutsideSpeakerPresenter> presenter_;
    Connection going_;
};
BOOST_DESCRIBE_STRUCT(OutsideSpeakerView, (PlainScreen),
                      (characterText, characterImage, characterHeadImage, faceless, characterNameText, nextButton,
                       defaultDialogueBox, defaultNameBox, defaultAvatarBox, openingSound, outsideSpeakerAnimator,
                       inAnimationParameter, resetAnimationParameter, outAnimationParameter, outAnimationDuration,
                       dialogueBoxes, nameBoxes, avatarBoxes, colored))

class OutsideSpeakerPresenter : public IPresenter<OutsideSpeakerView>,
                                public std::enable_shared_from_this<OutsideSpeakerPresenter> {
  public:
    void Init(OutsideSpeakerView& view) override;
    void Shutdown() override;

  private:
    Task<> Display(CancellationToken token);
    /** The player is done with the line. */
    Task<> Finish(CancellationToken token);
    /** Asks the story for side, ring and colour. */
    void SetFrame();

    Ref<OutsideSpeakerView> view_;
    DialogueModel* model_ = nullptr;
    CancellationSource cancellationTokenSource_;
    Connection waiting_;
    Connections connections_;
};

}  // namespace game
