#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/navigation/NavigationService.h"
#include "state/Character.h"

namespace game {

namespace SelectableIds {
inline constexpr auto HomeTabMainButton = "HomeTabMainButton", HomeTabCastPanel = "HomeTabCastPanel";
}

/** One face of the cast. Who is not known yet stays in the dark and cannot be pressed. */
class CharacterCastDisplay : public Component {
  public:
    Ref<Label> characterNameText;
    Ref<Image> characterNameFadeImage, characterImage, unknownCharacterImage;
    /** In the picture's place for who has none. */
    Required<SceneObject> faceless;
    Ref<Button> button;
    std::string youLocKey = "You";
    /** There is news on the character's card. */
    Ref<SceneObject> badge;

    game::Character Character;
    Event<CharacterCastDisplay&> OnClickCharacter;

    Task<> Setup(game::Character character, CancellationToken token);

  private:
    bool IsNearSight() const;
    void ShowName();
    bool HasNews() const;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(CharacterCastDisplay, (Component),
                      (characterNameText, characterNameFadeImage, characterImage, unknownCharacterImage, faceless,
                       button, youLocKey, badge))

/** Links the faces for keys and controllers. */
class ICharacterCastNavigationHandler {
  public:
    virtual ~ICharacterCastNavigationHandler() = default;
    virtual void OnCharacterDisplaysInstantiated(const std::vector<Ref<CharacterCastDisplay>>& displays) = 0;
};

class CharacterCastPanel : public Component {
  public:
    /** The second one is for those of whom everything is known. */
    Ref<Template> characterCastDisplayTemplate, characterCastCompleteDisplayTemplate;
    Ref<SceneObject> characterCastEmptyDisplay, charactersContainer;

    Event<const Character&> OnSelectCharacter;

    /** Replaces all faces by those of these characters, in this order. */
    void Setup(const std::vector<Character>& characters, CancellationToken token);

  private:
    std::vector<Ref<CharacterCastDisplay>> characterCastDisplays_;
    Connections selecting_;
};
BOOST_DESCRIBE_STRUCT(CharacterCastPanel, (Component),
                      (characterCastDisplayTemplate, characterCastCompleteDisplayTemplate, characterCastEmptyDisplay,
                       charactersContainer))

class LandscapeCharacterCastNavigationHandler : public Component, public ICharacterCastNavigationHandler {
  public:
    Ref<Grid> gridLayout;

    void OnCharacterDisplaysInstantiated(const std::vector<Ref<CharacterCastDisplay>>& displays) override;
    void OnDestroy() override;
};
BOOST_DESCRIBE_STRUCT(LandscapeCharacterCastNavigationHandler, (Component), (gridLayout))

}  // namespace game
