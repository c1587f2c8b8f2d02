#pragma once

#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/** A face with the heart that tells what it feels. */
class RelationshipAvatar : public Component {
  public:
    Required<Image> avatarImage, emojiImage;
    /** In the face's place for who has none. */
    Required<SceneObject> faceless;
    /** These may be missing. */
    Ref<SceneObject> avatarFrameStandard, avatarFrameSpecial, shinnyEffect;

    /** In the standard frame, without a shine. */
    void Setup(const Ref<Sprite>& avatar, const Ref<Sprite>& emoji);
    /** Loads both pictures, the character as they look now and the emoji, and shows them. */
    Task<> Show(std::string characterTRN, std::string emojiTRN, CancellationToken token);
    void ToggleSpecialFrame(bool isSpecial);
    void ToggleShinyEffect(bool isShining);
};
BOOST_DESCRIBE_STRUCT(RelationshipAvatar, (Component),
                      (avatarImage, emojiImage, faceless, avatarFrameStandard, avatarFrameSpecial, shinnyEffect))

}  // namespace game
