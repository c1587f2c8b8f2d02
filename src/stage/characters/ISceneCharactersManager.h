#pragma once

#include "framework/models/Subscribable.h"
#include "stage/Location.h"
#include "state/Character.h"

namespace game {

struct DisplayedCharacterData;

/** A place on the stage and who stands there. */
struct PositionData {
    /** None when it is free. */
    std::shared_ptr<game::Character> Character;
    /** None for the narrator, who stands nowhere. */
    std::shared_ptr<const game::PositionConfig> PositionConfig;
    /** Heard but not seen. */
    bool IsOffscreen = false;
    /** On their way out. */
    bool IsLeaving = false;
};

/**
 * The people on stage: who stands where, comes, goes, speaks, and is in the dark. Positions are named in any case,
 * characters by their exact TRN.
 */
class ISceneCharactersManager {
  public:
    virtual ~ISceneCharactersManager() = default;

    /** Somebody begins to walk, and has arrived. Not for what happens at once. */
    Event<> OnStartMovingCharacter, OnFinishMovingCharacter;

    /** Where the one who speaks stands; none when nobody does. The dialogue follows it. */
    SubscribableValue<std::shared_ptr<PositionData>> CurrentSpeakerPositionData;
    virtual void SetCurrentSpeaker(const std::string& characterTRN) = 0;

    /** By TRN, who faces right. Unknown ones do. */
    virtual OrderedMap<std::string, bool> GetLastCharactersFacingDirections() const = 0;
    virtual void SetLastCharactersFacingDirections(OrderedMap<std::string, bool> lastFacingDirections) = 0;
    virtual bool LastCharacterFacingDirectionIsRight(const std::string& characterTRN) const = 0;
    /** By TRN, the id of the position where they were shown last. */
    virtual OrderedMap<std::string, std::string> GetLastKnownPositionsForCharacters() const = 0;
    virtual void SetLastKnownPositionsForCharacters(OrderedMap<std::string, std::string> lastKnownPositions) = 0;
    virtual std::shared_ptr<const PositionConfig> GetLastKnownPositionConfigForCharacter(
        const std::string& characterTRN) const = 0;

    /** The place's first position. */
    virtual std::shared_ptr<PositionData> GetDefaultPositionData() const = 0;
    virtual std::shared_ptr<PositionData> GetPositionDataByCharacterTRN(const std::string& characterTRN) const = 0;

    /** The stage as it is, for saves and for who clears it for a while, and back again at once. */
    virtual std::vector<DisplayedCharacterData> GetCurrentDisplayedCharacters() const = 0;
    virtual Task<> SetDisplayedCharacters(std::vector<DisplayedCharacterData> displayedCharacters,
                                          CancellationToken cancellationToken, bool restoreAnimations) = 0;

    /**
     * Puts somebody on a position, whoever stood there leaves. One show at a time; the others wait. Who stands on
     * another one stays, and is looked at there. The result is where they stand; none when it was cancelled.
     */
    virtual Task<std::shared_ptr<PositionData>> ShowOnscreenCharacter(std::string characterTRN, std::string positionId,
                                                                      bool isFacingRight,
                                                                      CancellationToken cancellationToken,
                                                                      bool instant = false,
                                                                      bool restoreAnimation = false) = 0;
    /** The same for a voice: nobody is seen there. */
    virtual Task<std::shared_ptr<PositionData>> ShowOffscreenCharacter(std::string characterName,
                                                                       std::string positionId,
                                                                       CancellationToken cancellationToken) = 0;
    /** On a lying screen the others step out of the picture, until this is called with nobody's TRN. */
    virtual void MakeRoomFor(const std::string& characterTRN) = 0;
    /** Whether they have. */
    virtual bool HasRoomForOne() const = 0;
    /** Something hangs over the stage: so much of the screen's height, from its upper edge. No hair reaches into it. */
    virtual void SetCeiling(float part) = 0;
    virtual float GetCeiling() const = 0;
    /** Whoever is walking arrives now. */
    virtual void FinishCurrentCharacterAnimation() = 0;

    /** Whether they were on stage. */
    virtual Task<bool> HideCharacter(std::string characterTRN, CancellationToken cancellationToken,
                                     bool instant = false) = 0;
    /** At once. */
    virtual Task<> HideAllCharacters(CancellationToken cancellationToken) = 0;
    virtual Task<> HideAllCharacters(std::vector<std::shared_ptr<Character>> excludeList,
                                     CancellationToken cancellationToken) = 0;

    /** Under which people stand while they are on stage. */
    virtual SceneObject* GetCharacterContainer() const = 0;
    /** A step back into the dark, or out of it. */
    virtual void SetCharacterDarkenedState(const std::string& characterTRN, bool isDarkened) = 0;
    /** By TRN, also of those who are not on stage: they come back as they went. */
    virtual OrderedMap<std::string, bool> GetDarkenedStates() const = 0;
};

}  // namespace game
