#pragma once

#include "avatar/photos/AvatarScreenshot.h"
#include "engine/ui/Layout.h"
#include "framework/ui/ViewList.h"
#include "stage/characters/LoveLeaderboard.h"
#include "ui/game/leaderboard/LoveLeaderboardItem.h"
#include "ui/menu/people/CharacterBioTraitItem.h"

namespace game {

enum class CharacterBioTabs { Bio = 0, Values = 1, Interests = 2, Secrets = 3 };
BOOST_DESCRIBE_ENUM(CharacterBioTabs, Bio, Values, Interests, Secrets)

/** A tab on the back of a card. The open one is larger, and has its name on it. */
class CharacterBioTabButton : public Component {
  public:
    CharacterBioTabs tab = CharacterBioTabs::Bio;
    Required<Button> tabButton;
    /** Its page. */
    Required<SceneObject> tabContent;
    /** Where the page's traits stand; the first tab has none. */
    Ref<SceneObject> traitsContainer;
    Required<SceneObject> nameObject, badgeObject;
    Required<LayoutItem> size;
    Vec2 activeSize, inactiveSize;

    void ToggleContent(bool isOpen);
};
BOOST_DESCRIBE_STRUCT(CharacterBioTabButton, (Component),
                      (tab, tabButton, tabContent, traitsContainer, nameObject, badgeObject, size, activeSize,
                       inactiveSize))

enum class CharacterDetail { Name, Pronouns, Description, Partner, Ultimatum, Job, Residence, Born, Age, Sexuality };
BOOST_DESCRIBE_ENUM(CharacterDetail, Name, Pronouns, Description, Partner, Ultimatum, Job, Residence, Born, Age,
                    Sexuality)

/** On a label of a card: what it says about the character. */
class CharacterDetailText : public Component {
  public:
    CharacterDetail detail = CharacterDetail::Name;
    /** Only there when the detail is known. */
    Ref<SceneObject> row;

    static constexpr auto UNKNOWN = "???";
    static std::string Of(const Character& character, CharacterDetail detail);
};
BOOST_DESCRIBE_STRUCT(CharacterDetailText, (Component), (detail, row))

/** Who somebody is, what the player has learned about them, and how the two stand. Follows CharacterBioModel. */
class CharacterBioCardView : public Component {
  public:
    Required<Image> characterProfileImage, characterIconImage;
    /** In the pictures' places for who has none. */
    std::vector<Ref<SceneObject>> faceless;
    CameraType frontSideScreenshotType = CameraType::FullBody, backSideScreenshotType = CameraType::MediumCloseUp;
    /** On the player's own card, in the place of the love row. */
    Required<Button> avatarEditorButton;
    Required<LoveLeaderboardItem> loveLeaderboardItem;
    /** Only on the cards of others. */
    Ref<SceneObject> occupation;
    std::vector<Ref<CharacterBioTabButton>> characterBioTabButtons;
    Ref<Template> characterBioTraitItemTemplate;
    bool showValuesInPlayer = true, showInterestsInPlayer = false, showSecretsInPlayer = false;
    /** The player's own lists are filled up to so many with what is still to be found. */
    int playerValuesAmount = 4;

    /**
     * Removes the mark for news from the open tab, since the player looks at it. Does nothing while the card's other
     * side is up.
     */
    void SeeOpenTab();

    void OnCreate() override;
    void OnDestroy() override { connections_.Clear(); }

  private:
    void Show(const std::string& characterTRN);
    void ShowTab(CharacterBioTabs tab);
    void ShowTabButtons(const Entity& entity);
    bool HasTab(const CharacterBioTabButton& button) const;
    Task<> ShowPicture(Ref<Image> image, CameraType cameraType, CancellationToken token);
    Task<> ShowLove(CancellationToken token);
    std::string BadgeOf(CharacterBioTabs tab) const;

    Character character_;
    bool isPlayer_ = false;
    CharacterBioTabs openTab_ = CharacterBioTabs::Bio;
    std::vector<RelationshipAvatarItemValues> orderedCharacterLovePoints_;
    /** Traits of each tab, by the tab's place among the buttons. */
    std::vector<ViewList<CharacterBioTraitItem>> traits_;
    /** For the pictures of the character that is shown. */
    CancellationSource pictures_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(CharacterBioCardView, (Component),
                      (characterProfileImage, characterIconImage, faceless, frontSideScreenshotType,
                       backSideScreenshotType, avatarEditorButton, loveLeaderboardItem, occupation,
                       characterBioTabButtons, characterBioTraitItemTemplate, showValuesInPlayer, showInterestsInPlayer,
                       showSecretsInPlayer, playerValuesAmount))

}  // namespace game
