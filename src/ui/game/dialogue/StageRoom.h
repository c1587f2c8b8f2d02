#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "framework/Game.h"

namespace game {

/** Moves the people on stage, all together, out of the way of what is to be read, and back. */
class StageRoom : public Component {
  public:
    /** Where the speaker's head comes to: a part of the screen's width; below 0, it stays where it is. */
    float headX = -1;
    /** How far up people are moved, as a part of the screen's height. */
    float rise = 0;
    float scale = 1;
    float seconds = 0.3f;
    /** What must not hide a face, however high it gets: people move up, and get smaller where the screen ends. */
    Ref<Element> below;
    /** How far above `below` the head begins, and how high a head with its hair is, as parts of the screen's height. */
    float chin = 0.045f, headHeight = 0.37f;
    /** Between the buttons up there, as parts of the screen's width: where the head of who gets smaller has room. */
    Vec2 gap{0, 1};

    /**
     * Makes room for a line of this character; the others move along. A speaker without a face, as the narrator, gives
     * way to the others' faces.
     */
    void Make(const std::string& characterTRN);
    void GiveBack();
    bool IsMade() const { return isMade_; }

    void OnLateUpdate() override;
    void OnDestroy() override { GiveBack(); }

  private:
    void Move(Vec2 position, float toScale);
    Ref<SceneObject> people_;
    /** Whose line it is, and whose head has to be seen. */
    std::string speaker_;
    Ref<SceneObject> body_;
    Vec2 bodyPlace_;
    Tween moving_;
    bool isMade_ = false;
};
BOOST_DESCRIBE_STRUCT(StageRoom, (Component), (headX, rise, scale, seconds, below, chin, headHeight, gap))

}  // namespace game
