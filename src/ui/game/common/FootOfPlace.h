#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "stage/places/ILocationControllersManager.h"

namespace game {

/**
 * What rises from the foot of the screen behind texts, on the image beside it: night, or by day a light place's shade.
 */
class FootOfPlace : public Component {
  public:
    Color day;

    void OnCreate() override;
    /** Without a text there is nothing that it could be for, and the place is seen whole. */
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
