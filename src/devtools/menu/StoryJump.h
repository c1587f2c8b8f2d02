#pragma once

#include "engine/ui/InputField.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

/**
 * Sends the running story to any of its knots and stitches, or to another season, and tells it of love points that
 * tools change. Follows the story that runs; without one it rests.
 */
class StoryJump : public Component {
  public:
    Ref<Dropdown> knotsDropdown, stitchesDropdown;
    /** Only stitches that contain this are offered. */
    Ref<InputField> stitchFilter;
    Ref<Button> goToKnotButton;

    void OnCreate() override;
    void OnUpdate() override { Follow(); }

  private:
    void Follow();
    void SetKnots(const std::vector<std::string>& knots);
    void PopulateStitchDropdown();

    std::vector<std::string> stitchNames_;
    /** Those with a story of their own, by the names that stand among the knots. */
    std::map<std::string, std::string> seasons_;
    std::weak_ptr<RuntimeScene> scene_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(StoryJump, (Component), (knotsDropdown, stitchesDropdown, stitchFilter, goToKnotButton))

}  // namespace game
