#pragma once

#include "avatar/photos/AvatarScreenshot.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"
#include "framework/ui/CanvasFader.h"
#include "stage/actors/ActorSignals.h"
#include "state/flow/KeptPicture.h"

/** What props can be told. Empty data changes nothing, unless a handler says otherwise. */
namespace game {

class SignalHandler : public Component, public IActorSignalHandler {
  public:
    std::string key;

    const std::string& Key() const override { return key; }
    std::string GetSignalState() const override { return state_; }

  protected:
    /** The last data: kept before anything is loaded, so that a restart tries again. */
    std::string state_;
};
BOOST_DESCRIBE_STRUCT(SignalHandler, (Component), (key))

/** Data: a clip or trigger of the animator. Once more while it plays has no effect. */
class AnimatorTriggerSignalHandler : public SignalHandler {
  public:
    Ref<engine::Animator> Animator;
    bool waitForAnimation = false;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;

  private:
    bool isPlaying_ = false;
};
BOOST_DESCRIBE_STRUCT(AnimatorTriggerSignalHandler, (SignalHandler), (Animator, waitForAnimation))

/** Data: the id of tweens, which start again. */
class TweenTriggerSignalHandler : public SignalHandler {
  public:
    bool onlyOwnObject = false;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(TweenTriggerSignalHandler, (SignalHandler), (onlyOwnObject))

/** Data: true or false. */
class SwitchSignalHandler : public SignalHandler {
  public:
    bool startInactive = false;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;

  protected:
    virtual Task<> Switch(bool on, CancellationToken token) = 0;
};
BOOST_DESCRIBE_STRUCT(SwitchSignalHandler, (SignalHandler), (startInactive))

class CanvasFaderSignalHandler : public SwitchSignalHandler {
  public:
    Ref<CanvasFader> canvasFader;
    void OnCreate() override;
    std::string GetSignalState() const override { return isOn_ ? "True" : "False"; }

  protected:
    Task<> Switch(bool on, CancellationToken token) override;

  private:
    bool isOn_ = false;
};
BOOST_DESCRIBE_STRUCT(CanvasFaderSignalHandler, (SwitchSignalHandler), (canvasFader))

/** Switches its own object on and off. */
class SetComponentActiveSignalHandler : public SwitchSignalHandler {
  public:
    void OnCreate() override { Object().SetActive(!startInactive); }
    std::string GetSignalState() const override { return Object().IsActiveSelf() ? "True" : "False"; }

  protected:
    Task<> Switch(bool on, CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(SetComponentActiveSignalHandler, (SwitchSignalHandler), ())

/** Data: a text, or its localization key. Empty data empties the label, but never localizes. */
class TextSignalHandler : public SignalHandler {
  public:
    Ref<Label> text;
    bool localize = false;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;
    std::string GetSignalState() const override;
};
BOOST_DESCRIBE_STRUCT(TextSignalHandler, (SignalHandler), (text, localize))

/** Data: a character, whose name is shown. */
class CharacterNameUpdateSignalHandler : public SignalHandler {
  public:
    Ref<Label> text;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(CharacterNameUpdateSignalHandler, (SignalHandler), (text))

/** Shows a picture after a while. Data: the picture. */
class PictureSignalHandler : public SignalHandler {
  public:
    float delay = 0;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;

  protected:
    /** TRN of the picture that the data stands for; empty for none. */
    virtual std::string FindPicture(const std::string& data) { return data; }
    virtual void Show(const Ref<Sprite>& sprite) = 0;
};
BOOST_DESCRIBE_STRUCT(PictureSignalHandler, (SignalHandler), (delay))

class ImageChangeSignalHandler : public PictureSignalHandler {
  public:
    Ref<Image> image;

  protected:
    void Show(const Ref<Sprite>& sprite) override;
};
BOOST_DESCRIBE_STRUCT(ImageChangeSignalHandler, (PictureSignalHandler), (image))

class ParticleSpriteChangeSignalHandler : public PictureSignalHandler {
  public:
    Ref<Particles> particles;

  protected:
    void Show(const Ref<Sprite>& sprite) override { particles->Sprite = sprite; }
};
BOOST_DESCRIBE_STRUCT(ParticleSpriteChangeSignalHandler, (PictureSignalHandler), (particles))

class SpriteChangeSignalHandler : public PictureSignalHandler {
  public:
    Ref<SpriteRenderer> spriteRenderer;

  protected:
    void Show(const Ref<Sprite>& sprite) override { spriteRenderer->Sprite = sprite; }
};
BOOST_DESCRIBE_STRUCT(SpriteChangeSignalHandler, (PictureSignalHandler), (spriteRenderer))

/** Data: a character. Shows the emoji of how much they like the player. */
class RelationshipEmojiChangeSignalHandler : public ImageChangeSignalHandler {
  protected:
    std::string FindPicture(const std::string& data) override;
};
BOOST_DESCRIBE_STRUCT(RelationshipEmojiChangeSignalHandler, (ImageChangeSignalHandler), ())

/** Data: an item with a picture. Its name and description come at once. */
class SpicyPicSpriteSignalHandler : public ImageChangeSignalHandler {
  public:
    Ref<Label> nameText, descriptionText;

  protected:
    std::string FindPicture(const std::string& data) override;
};
BOOST_DESCRIBE_STRUCT(SpicyPicSpriteSignalHandler, (ImageChangeSignalHandler), (nameText, descriptionText))

/** Data: a character, who is shown in today's clothes. */
class CharacterSpriteSignalHandler : public SignalHandler {
  public:
    Ref<Image> image;
    CameraType cameraType = CameraType::FaceCloseUp;
    /** One of the season's EmotesToScreenshot; empty for any face. */
    std::string emote;
    void OnCreate() override;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;
    void OnDisable() override { kept_.Keep(""); }

  private:
    KeptPicture kept_;
};
BOOST_DESCRIBE_STRUCT(CharacterSpriteSignalHandler, (SignalHandler), (image, cameraType, emote))

/** Data: a character. Fills a gauge with their love points. */
class RelationshipImageFillSignalHandler : public SignalHandler {
  public:
    Ref<Image> image;
    float delay = 0, duration = 0;
    EaseCurve easing;
    Task<> ProcessSignal(std::string data, CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(RelationshipImageFillSignalHandler, (SignalHandler), (image, delay, duration, easing))

}  // namespace game
