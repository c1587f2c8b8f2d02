#pragma once

#include <list>

#include "engine/draw/DrawList.h"
#include "engine/draw/LayerMask.h"
#include "engine/draw/View.h"
#include "engine/scene/Component.h"

namespace engine {

/**
 * A component that can be seen. While it runs, every camera that shows its object's layer asks it to draw itself into
 * the camera's list, each time that the camera makes a picture.
 */
class Drawable : public Component {
  public:
    /** Where it lies among the others, see DrawPlace; the z is its object's. */
    int SortingLayer = 0;
    int Order = 0;

    /** Called with `list` at this component's place. It may set others. */
    virtual void Draw(DrawList& list, const View& view) = 0;

    /** World: in world units, by cameras. Screen: in pixels from the bottom left, over all that cameras show. */
    enum class Space { World, Screen };

    /** Inside the engine: asks those that run and are on one of the layers, oldest first. */
    static void DrawAll(Space space, LayerMask layers, DrawList& list, const View& view);

  protected:
    explicit Drawable(Space space = Space::World);
    ~Drawable();

  private:
    const Space space_;
    const std::list<Drawable*>::iterator entry_;
};
BOOST_DESCRIBE_STRUCT(Drawable, (Component), (SortingLayer, Order))

}  // namespace engine
