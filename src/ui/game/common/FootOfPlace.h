#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "stage/places/ILocationControllersManager.h"

namespace game {

/**
 * Darkens the foot of the screen behind texts, through the image beside it. The image's own colour is for dark places,
 * `day` for light ones.
 */
class FootOfPlace : public Component {
  public:
    Color day;

    void OnCreate() override;
    /** Only needed behind a text: without one, the whole place is to be seen. */
    void Show(bool isShown);

  private:
    void Apply(const Location& place);

    Ref<Image> image_;
    Color night_;
    float alpha_ = 1, shown_ = 1;
    bool isShown_ = true;
    Tween fade_;
    Connection connection_;
};
BOOST_DESCRIBE_STRUCT(FootOfPlace, (Component), (day))

}  // namespace game
