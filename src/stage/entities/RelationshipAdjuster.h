#pragma once

#include "engine/ui/InputField.h"
#include "stage/entities/Relationships.h"

namespace game {

/** A panel for development: how much each of the cast likes the player, and ways to change it. */
class RelationshipAdjuster : public Component {
  public:
    Ref<Label> currentPointsText;
    Ref<Dropdown> charactersDropdown;
    Ref<InputField> pointsInput;
    Ref<Button> setValueButton, clearButton;
    /** For -1, -50, +1 and +50, each with a label. */
    std::vector<Ref<Button>> stepButtons;

    static constexpr auto Name = "RelationshipAdjuster";
    /** Whoever opens it calls this: the cast may have changed. */
    void Show();

    void OnCreate() override;

  private:
    /** None when there is nobody to choose from. */
    std::shared_ptr<Character> Selected() const;
    void SetPoints();
    void ShowPoints() const;

    std::vector<std::shared_ptr<Character>> characters_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(RelationshipAdjuster, (Component),
                      (currentPointsText, charactersDropdown, pointsInput, setValueButton, clearButton, stepButtons,
                       Show))

}  // namespace game
