#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "framework/Game.h"

namespace game {

/**
 * Shows the options of a LongDropdown below it, however many there are: only the rows in sight exist, and they are used
 * again while the list scrolls.
 */
class OptionList : public Component {
  public:
    Ref<SceneObject> panel;
    Ref<ScrollView> scroll;
    /** An object with a Button, and a Label below. All rows are as high as the template. */
    Ref<Template> row;
    Ref<Button> closeButton;

    void Open(Dropdown& dropdown);
    void Close();

    void OnCreate() override;

  private:
    struct Row {
        Ref<Button> Button;
        Ref<Label> Label;
        int Index = -1;
    };
    void ShowRows();
    void Choose(int index);

    Ref<Dropdown> dropdown_;
    std::vector<Row> rows_;
    float rowHeight_ = 0;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(OptionList, (Component), (panel, scroll, row, closeButton))

/** A drop-down whose options stand on the OptionList above it. */
class LongDropdown : public Dropdown {
  public:
    void Submit() override { Choose(); }
    void OnPointerClick(const PointerEvent&) override { Choose(); }

  private:
    void Choose();
};
BOOST_DESCRIBE_STRUCT(LongDropdown, (Dropdown), ())

}  // namespace game
