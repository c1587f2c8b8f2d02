#pragma once

#include "avatar/IAvatarManager.h"
#include "engine/motion/Tween.h"
#include "framework/ScreenOrientation.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/places/ILocationControllersManager.h"

namespace game {

class SceneCharactersManager : public ISceneCharactersManager,
                               public std::enable_shared_from_this<SceneCharactersManager> {
  public:
    /** The default positions serve in places that have none of their own. */
    SceneCharactersManager(Ref<SceneObject> charactersContainer, std::vector<PositionConfig> defaultPositionConfigs);
    /** Before the container is destroyed: the people live on. */
    void Shutdown();

    void SetCurrentSpeaker(const std::string& characterTRN) override;

    OrderedMap<std::string, bool> GetLastCharactersFacingDirections() const override { return facingRight_; }
    void SetLastCharactersFacingDirections(OrderedMap<std::string, bool> lastFacingDirections) override;
    bool LastCharacterFacingDirectionIsRight(const std::string& characterTRN) const override;
    OrderedMap<std::string, std::string> GetLastKnownPositionsForCharacters() const override { return lastPositions_; }
    void SetLastKnownPositionsForCharacters(OrderedMap<std::string, std::string> lastKnownPositions) override;
    std::shared_ptr<const PositionConfig> GetLastKnownPositionConfigForCharacter(
        const std::string& characterTRN) const override;

    std::shared_ptr<PositionData> GetDefaultPositionData() const override;
    std::shared_ptr<PositionData> GetPositionDataByCharacterTRN(const std::string& characterTRN) const override;

    std::vector<DisplayedCharacterData> GetCurrentDisplayedCharacters() const override;
    Task<> SetDisplayedCharacters(std::vector<DisplayedCharacterData> displayedCharacters,
                                  CancellationToken cancellationToken, bool restoreAnimations) override;

    Task<std::shared_ptr<PositionData>> ShowOnscreenCharacter(std::string characterTRN, std::string positionId,
                                                              bool isFacingRight, CancellationToken cancellationToken,
                                                              bool instant = false,
                                                              bool restoreAnimation = false) override;
    Task<std::shared_ptr<PositionData>> ShowOffscreenCharacter(std::string characterName, std::string positionId,
                                                               CancellationToken cancellationToken) override;
    void FinishCurrentCharacterAnimation() override { currentAvatarMovement_.Complete(); }

    Task<bool> HideCharacter(std::string characterTRN, CancellationToken cancellationToken,
                             bool instant = false) override;
    Task<> HideAllCharacters(CancellationToken cancellationToken) override;
    Task<> HideAllCharacters(std::vector<std::shared_ptr<Character>> excludeList,
                             CancellationToken cancellationToken) override;

    SceneObject* GetCharacterContainer() const override { return charactersContainer_.Get(); }
    void SetCharacterDarkenedState(const std::string& characterTRN, bool isDarkened) override;

  private:
    struct Show {
        std::string CharacterTRN, PositionId;
        bool IsFacingRight = true, Instant = false, Offscreen = false, RestoreAnimation = false;
        /** The camera stays where it is. */
        bool WithoutPan = false;
    };
    Task<std::shared_ptr<PositionData>> ShowCharacter(Show show, CancellationToken cancellationToken);
    Task<> Enter(std::shared_ptr<PositionData> position, Show show, CancellationToken cancellationToken);
    Task<> Leave(std::shared_ptr<PositionData> position, bool instant, CancellationToken cancellationToken);
    Task<> MoveAvatar(Ref<SceneObject> avatar, Vec3 target, float duration, Ease ease,
                      CancellationToken cancellationToken);
    void PanCameraToPosition(const PositionConfig& config, CancellationToken cancellationToken);
    void SetDarkened(const std::string& characterTRN, bool isDarkened, bool instant);

    void SetLocation(const Location& location);
    /** After the screen got another shape. */
    void PlaceEverybody();
    std::shared_ptr<PositionData> FindPosition(const std::string& positionId) const;
    bool IsCurrent(const PositionData& position) const;
    Vec3 AnchorOf(const PositionConfig& config, bool isDarkened = false) const;
    /** Just outside of the picture. */
    Vec2 OffStage(const PositionConfig& config, bool toTheRight) const;
    Vec2 ToWorld(const PositionConfig& config, Vec2 normalizedPosition) const;
    bool IsDarkened(const std::string& characterTRN) const;

    const Ref<SceneObject> charactersContainer_;
    const std::vector<PositionConfig> defaultPositionConfigs_;
    const std::shared_ptr<ICameraService> cameraService_;
    const std::shared_ptr<IAvatarManager> avatarManager_;
    const std::shared_ptr<ILocationControllersManager> locationControllersManager_;
    const OrlundScreenOrientation screenOrientation_;
    /** Speaks from nowhere. */
    const std::shared_ptr<PositionData> narratorPosition_;

    /** By id in lower case, in the place's order. */
    OrderedMap<std::string, std::shared_ptr<PositionData>> currentPositions_;
    OrderedMap<std::string, bool> facingRight_, darkened_;
    OrderedMap<std::string, std::string> lastPositions_;
    bool isCharacterBeingShown_ = false;
    Tween currentAvatarMovement_;
    /** The latest movement of each avatar, by its object. */
    std::map<const SceneObject*, Tween> movements_;
    CancellationSource cancellationSource_;
    Connections connections_;
};

}  // namespace game
