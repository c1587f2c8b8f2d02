#pragma once

#include "engine/draw/Drawable.h"
#include "framework/services/Modules.h"

namespace game {

/** Something that is drawn anew for each picture, over everything else. Sizes are the screen's pixels. */
class IGUIElement {
  public:
    virtual ~IGUIElement() = default;
    virtual void DrawElement(DrawList& list, const View& view) = 0;
};

class IGUIManager {
  public:
    virtual ~IGUIManager() = default;
    /** An element that is registered already is still drawn once. */
    virtual void Register(std::shared_ptr<IGUIElement> guiElement) = 0;
    virtual void Unregister(const std::shared_ptr<IGUIElement>& guiElement) = 0;
};

class GUIManager : public Drawable, public IGUIManager, public IInitializable, public IShutdowneable {
  public:
    GUIManager();
    void Init() override { Locator::Register<IGUIManager>(this); }
    void Shutdown() override { Locator::Unregister<IGUIManager>(); }
    void Register(std::shared_ptr<IGUIElement> guiElement) override;
    void Unregister(const std::shared_ptr<IGUIElement>& guiElement) override;
    void Draw(DrawList& list, const View& view) override;

  private:
    std::vector<std::shared_ptr<IGUIElement>> elements_;
};
BOOST_DESCRIBE_STRUCT(GUIManager, (Drawable), ())

}  // namespace game
