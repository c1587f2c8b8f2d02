#pragma once

#include <deque>
#include <mutex>

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/services/Modules.h"

namespace game {

/** Hides its canvas group unless DebugModel::ShowDebug is on. */
class DebugVisualHider : public Component {
  public:
    Required<CanvasGroup> canvasGroup;

    void OnStart() override;

  private:
    Connection following_;
};
BOOST_DESCRIBE_STRUCT(DebugVisualHider, (Component), (canvasGroup))

/** The latest errors, on a list that a press on their number opens. The season's mistakes open it at the start. */
class DebugConsole : public Component {
  public:
    Ref<Button> countButton;
    Ref<Label> countText, linesText;
    Ref<SceneObject> panel;

    void OnCreate() override;
    void OnUpdate() override;

  private:
    /** Errors since the last frame. Any thread may log. */
    struct News {
        std::mutex Mutex;
        std::vector<std::string> Lines;
    };
    const std::shared_ptr<News> news_ = std::make_shared<News>();
    std::deque<std::string> lines_;
    size_t count_ = 0;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(DebugConsole, (Component), (countButton, countText, linesText, panel))

/** Shows the console in builds with debug menus. */
class DebugConsoleInitializer : public Component, public IInitializable {
  public:
    Ref<Template> consoleTemplate;
    void Init() override;
};
BOOST_DESCRIBE_STRUCT(DebugConsoleInitializer, (Component), (consoleTemplate))

}  // namespace game
