#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** Gives a toggle's picture another sprite while it is on. */
class ToggleSpriteSwap : public Component {
  public:
    /** By default the one on the same object. */
    Ref<Toggle> toggle;
    Ref<Sprite> onSprite, offSprite;

    void OnCreate() override;

  private:
    void Show(bool isOn) { targetImage_->Sprite = isOn ? onSprite : offSprite; }
    Ref<Image> targetImage_;
    Connection changing_;
};
BOOST_DESCRIBE_STRUCT(ToggleSpriteSwap, (Component), (toggle, onSprite, offSprite))

}  // namespace game
