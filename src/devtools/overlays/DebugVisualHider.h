#pragma once

#include <deque>
#include <mutex>

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/services/Modules.h"

namespace game {

/** Can be seen and pressed only while aids for developers are to be seen. */
class DebugVisualHider : public Component {
  public:
    Required<CanvasGroup> canvasGroup;

    void OnStart() override;

  private:
    Connection following_;
};
BOOST_DESCRIBE_STRUCT(DebugVisualHider, (Component), (canvasGroup))

/** The latest errors, on a list that a press on their number opens. */
class DebugConsole : public Component {
  public:
    Ref<Button> countButton;
    Ref<Label> countText, linesText;
    Ref<SceneObject> panel;

    void OnCreate() override;
    void OnUpdate() override;

  private:
    /** Any thread may log. */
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
