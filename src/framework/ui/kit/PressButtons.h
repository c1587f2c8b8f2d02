#pragma once

#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** Lets a button stay pressed until it is pressed again. */
class PressButton : public Component {
  public:
    Ref<Button> pressButton;

    void SetPressedState(bool state);
    void OnCreate() override;

  protected:
    virtual void ShowPressed(bool pressed) = 0;

  private:
    bool pressed_ = false;
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(PressButton, (Component), (pressButton))

/** Shows that the button is pressed by the triggers "Pressed" and "Normal" of the animator beside it. */
class PressButtonAnimation : public PressButton {
  protected:
    void ShowPressed(bool pressed) override;
};
BOOST_DESCRIBE_STRUCT(PressButtonAnimation, (PressButton), ())

/** Shows that the button is pressed by an object that is active as long. */
class PressButtonToggle : public PressButton {
  public:
    Ref<SceneObject> objectToToggle;

  protected:
    void ShowPressed(bool pressed) override { objectToToggle->SetActive(pressed); }
};
BOOST_DESCRIBE_STRUCT(PressButtonToggle, (PressButton), (objectToToggle))

}  // namespace game
