#pragma once

#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "ui/menu/people/CharacterBioCardView.h"

namespace game {

namespace ScreenId {
inline constexpr auto CHARACTER_BIO = "CharacterBio";
}

/**
 * The card of whoever CharacterBioModel names: turned over by a button, and followed by the cards of the others whom
 * the player knows.
 */
class CharacterBioView : public Component, public IScreen, public IView {
  public:
    Required<CanvasFader> fader;
    Required<CharacterBioCardView> card;
    Required<SceneObject> frontSideObject, backSideObject;
    Required<Button> closeButton, switchCardSideButton, navigateLeftButton, navigateRightButton;
    /** Where there is room for both sides, nothing has to be turned over. */
    Field<bool> showsBothSides{this, false};

    std::string Name() const override { return ScreenId::CHARACTER_BIO; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override;
    void OnFieldChange() override {
        if (IsRunning()) ShowSides();
    }

  private:
    void ShowSides();
    Task<> SwitchCardSides();
    /** Goes so many cards further, from the last one to the first. */
    void Step(int places);

    std::vector<std::string> knownCharacters_;
    Ref<Selectable> selectedBefore_;
    bool isTurned_ = false, isTurning_ = false, wasProfileButtonDisabled_ = false;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(CharacterBioView, (Component),
                      (fader, card, frontSideObject, backSideObject, closeButton, switchCardSideButton,
                       navigateLeftButton, navigateRightButton, showsBothSides))

}  // namespace game
