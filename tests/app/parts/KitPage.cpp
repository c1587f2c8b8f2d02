#include "framework/ui/kit/EngineExtensions.h"
#include "framework/ui/navigation/NavItem.h"

using namespace game;

namespace {

/** Lets a controller go through tests/app/kit.json: line by line, and at last among the stops. */
class KitPage : public Component {
  public:
    std::vector<Ref<SceneObject>> Lines;
    Ref<Grid> Stops;

    void OnStart() override {
        for (const auto& line : Lines) {
            items_.push_back(std::make_unique<HorizontalGroupNavItem>(ControlsOn(*line), 0));
        }
        items_.push_back(std::make_unique<GridNavItem>(ControlsOn(Stops->Object()), Stops, 0));
        for (size_t i = 1; i < items_.size(); ++i) {
            items_[i - 1]->SetNavigation({}, {}, {}, items_[i]->Selectable(), false);
            items_[i]->SetNavigation({}, {}, items_[i - 1]->Selectable(), {}, false);
        }
        items_.front()->Select();
    }

  private:
    static std::vector<Ref<Selectable>> ControlsOn(const SceneObject& line) {
        const auto controls = GetComponentsInFirstDepthChildren<Selectable>(line);
        return {controls.begin(), controls.end()};
    }
    std::vector<std::unique_ptr<INavItem>> items_;
};
BOOST_DESCRIBE_STRUCT(KitPage, (Component), (Lines, Stops))
REGISTER_COMPONENT(KitPage)

}  // namespace
