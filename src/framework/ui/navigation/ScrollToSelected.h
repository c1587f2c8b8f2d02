#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** Scrolls a view so that the control that was just selected in it can be seen. */
class ScrollToSelected : public Component {
  public:
    Ref<ScrollView> scrollRect;
    /** Room around the control. */
    int padding = 20;

    void OnUpdate() override;

  private:
    Ref<Selectable> lastSelected_;
};
BOOST_DESCRIBE_STRUCT(ScrollToSelected, (Component), (scrollRect, padding))

/** Up and down scroll the view on its object, which holds nothing to select. */
class ScrollByKeys : public Component {
  public:
    void OnUpdate() override;
};
BOOST_DESCRIBE_STRUCT(ScrollByKeys, (Component), ())

}  // namespace game
