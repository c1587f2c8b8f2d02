#pragma once

#include "avatar/IAvatarManager.h"
#include "engine/motion/Tween.h"
#include "framework/ScreenOrientation.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/characters/StagePlan.h"
#include "stage/places/ILocationControllersManager.h"

namespace game {

class SceneCharactersManager : public ISceneCharactersManager,
                               public std::enable_shared_from_this<SceneCharactersManager> {
  public:
    /** The default positions serve in places that have none of their own. */
    SceneCharactersManager(Ref<SceneObject> charactersContainer, std::vector<PositionConfig> defaultPositionConfigs);
    /** To be called before the container is destroyed: it takes the avatars out, which live on. */
    void Shutdown();

    void SetCurrentSpeaker(const std::string& characterTRN) override;

    OrderedMap<std::string, bool> GetLastCharactersFacingDirections() const override { return facingRight_; }
    void SetLastCharactersFacingDirections(OrderedMap<std::string, bool> lastFacingDirections) override;
    std::string GetPositionInSight() const override;
    void LookAt(const std::string& positionId) override;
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
    void MakeRoomFor(const std::string& characterTRN) override;
    bool HasRoomForOne() const override { return !roomIsFor_.empty(); }
    void SetCeiling(float part) override;
    float GetCeiling() const override { return ceiling_; }
    void FinishCurrentCharacterAnimation() override { currentAvatarMovement_.Complete(); }

    Task<bool> HideCharacter(std::string characterTRN, CancellationToken cancellationToken,
                             bool instant = false) override;
    Task<> HideAllCharacters(CancellationToken cancellationToken,
                             std::vector<std::shared_ptr<Character>> excludeList = {}) override;

    SceneObject* GetCharacterContainer() const override { return charactersContainer_.Get(); }
    void SetCharacterDarkenedState(const std::string& characterTRN, bool isDarkened) override;
    OrderedMap<std::string, bool> GetDarkenedStates() const override { return darkened_; }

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
    StagePlan Plan() const;
    Stand StandOf(const PositionData& position) const;
    void LookAtAll();
    /** People who can be seen, in the order of the positions. */
    std::vector<const PositionData*> GetSeen() const;
    /** Moves everybody to where they belong, in so many seconds. */
    void Arrange(float seconds);
    void SortByDistance();
    void Move(SceneObject& avatar, const Stand& goal, float seconds, Ease ease);
    void Shade(const std::shared_ptr<IRuntimeAvatar>& avatar, float darkness, float seconds);
    /** Moves somebody who comes or goes, and raises OnStartMovingCharacter and OnFinishMovingCharacter. */
    Task<> Walk(Ref<SceneObject> avatar, Stand goal, float seconds, Ease ease, CancellationToken cancellationToken);
    void PanCameraToPosition(const PositionConfig& config, CancellationToken cancellationToken);
    /** Where the camera looks when somebody speaks there. */
    Vec2 SightOf(const PositionConfig& config) const;

    void SetLocation(const Location& location);
    std::shared_ptr<PositionData> FindPosition(const std::string& positionId) const;
    bool IsCurrent(const PositionData& position) const;
    bool IsDarkened(const std::string& characterTRN) const;

    const Ref<SceneObject> charactersContainer_;
    const std::vector<PositionConfig> defaultPositionConfigs_;
    const std::shared_ptr<ICameraService> cameraService_;
    const std::shared_ptr<IAvatarManager> avatarManager_;
    const std::shared_ptr<ILocationControllersManager> locationControllersManager_;
    /** The narrator's position, which is nowhere on the stage. */
    const std::shared_ptr<PositionData> narratorPosition_;

    /** By id in lower case, in the place's order. */
    OrderedMap<std::string, std::shared_ptr<PositionData>> currentPositions_;
    OrderedMap<std::string, bool> facingRight_, darkened_;
    OrderedMap<std::string, std::string> lastPositions_;
    /** TRN of the one who stays in the picture, see MakeRoomFor; empty when all do. */
    std::string roomIsFor_;
    float ceiling_ = 0;
    /** Where the camera was last sent because somebody stands there. */
    struct Sight {
        std::string PositionId;
        float X = 0;
    } sight_;
    bool isCharacterBeingShown_ = false;
    /** The last to speak was the narrator, or somebody else who is never seen. */
    bool isNarrated_ = false;
    Tween currentAvatarMovement_;
    /** Whom currentAvatarMovement_ moves. Only for comparing: the object may be gone. */
    const SceneObject* walking_ = nullptr;
    struct Movement {
        Tween Motion;
        Vec3 To;
    };
    /** The latest of each avatar, by its object. */
    std::map<const SceneObject*, Movement> movements_;
    struct Darkening {
        float Now = 0, To = 0;
        Tween Change;
    };
    /** The latest darkening of each avatar, by its object. */
    std::map<const SceneObject*, Darkening> shades_;
    CancellationSource cancellationSource_;
    Connections connections_;
};

}  // namespace game
