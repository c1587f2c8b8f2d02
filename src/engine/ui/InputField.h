#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

namespace engine {

/**
 * A line of text to type. While it is selected, its keys reach nobody else. What was typed is shown literally. Set
 * `Display` to a label without wrapping, as wide as there is room: a longer text moves behind that window.
 */
class InputField : public Selectable {
  public:
    /** Setting it raises Changed; SetQuietly does not. */
    Field<std::string> Text{this};
    Ref<Label> Display;
    /** Seen while the field is empty. */
    Ref<SceneObject> Placeholder;
    /** A thin picture. */
    Ref<Element> Caret;
    /** As the eye counts; 0 for as many as one likes. Of a longer text that is pasted, the beginning is taken. */
    int MostCharacters = 0;
    /** Takes no more than `Display` can show at once, in its smallest size. */
    bool StaysInSight = false;
    Event<const std::string&> Changed;
    /** The player finished, by return or by going elsewhere. */
    Event<const std::string&> Ended;
    /** By a finger or a mouse, also while it is selected. */
    Event<> Touched;

    void SetQuietly(std::string text);
    void Submit() override { SelectNone(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnFieldChange() override;

  private:
    void Begin();
    void End();
    void Insert(std::string_view text);
    /** Of what `Display` shows. */
    bool IsTooLong() const;
    void Erase(int from, int to);
    void Press(const InputEvent& event);
    void Show();
    void Scroll(int caret);

    std::optional<std::string> told_;
    std::string composition_;
    int caret_ = 0;
    /** The other end of the selection. */
    int anchor_ = 0;
    double blinking_ = 0;
    int64_t begun_ = -1;
    bool isTyping_ = false;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(InputField, (Selectable), (Text, Display, Placeholder, Caret, MostCharacters, StaysInSight))

/** One of several texts; a press opens the list. */
class Dropdown : public Selectable {
  public:
    Field<std::vector<std::string>> Options{this};
    /** Setting it raises ValueChanged; SetQuietly does not. */
    Field<int> Value{this, 0};
    /** Shows the chosen option. */
    Ref<Label> Caption;
    /** Made for each option: an object with a Button, and a Label on it or below. */
    Ref<Template> Item;
    /** Switched on while the list is open; items go into its layout group. Without room below it opens upwards. */
    Ref<SceneObject> List;
    Event<int> ValueChanged;

    void SetQuietly(int value);
    void Open();
    void Close();
    void Submit() override { Open(); }
    void OnPointerClick(const PointerEvent&) override { Open(); }
    void OnCreate() override;
    void OnFieldChange() override;

  private:
    void Show();
    void PlaceList();
    std::optional<int> told_;
    /** Where the template has the list. */
    std::optional<Vec2> listPosition_;
    std::vector<Ref<SceneObject>> items_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(Dropdown, (Selectable), (Options, Value, Caption, Item, List))

}  // namespace engine
