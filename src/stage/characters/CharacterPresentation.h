#pragma once

#include "engine/core/Geometry.h"
#include "engine/motion/Ease.h"
#include "framework/models/Subscribable.h"
#include "state/Character.h"

namespace game {

/** How characters are presented: times in seconds, and where the camera and the people go. */
struct CharacterPresentationDatabase {
    float BackgroundChangeDelay = 0.25f, DelayBetweenSteps = 0.5f, FlashDelay = 0.5f, SwipeEndDelay = 1;
    bool ZoomForCouplesActive = false;
    float CameraMovementStepDuration = 2, ZoomAndPanInDuration = 0.5f, ZoomAndPanOutDuration = 0.5f;
    /** From 0, all of the place, to 1. */
    float ZoomValue = 0.4f;
    Ease ZoomInEase = Ease::OutQuad, ZoomOutEase = Ease::OutQuad, PanInEase = Ease::OutQuad, PanOutEase = Ease::OutQuad;
    Vec2 PanToNormalizedPosition;
    Vec3 AvatarScale{1, 1, 1};
    float CoupleOffset = 5;
    Vec2 AvatarViewportPosition;
    std::string AvatarAnimationName = "happy";
    /** Used instead of AvatarScale and AvatarViewportPosition when two people are presented, unless the scale is 0. */
    Vec3 CoupleAvatarScale;
    Vec2 CoupleAvatarViewportPosition;
};
BOOST_DESCRIBE_STRUCT(CharacterPresentationDatabase, (),
                      (BackgroundChangeDelay, DelayBetweenSteps, FlashDelay, SwipeEndDelay, ZoomForCouplesActive,
                       CameraMovementStepDuration, ZoomAndPanInDuration, ZoomAndPanOutDuration, ZoomValue, ZoomInEase,
                       ZoomOutEase, PanInEase, PanOutEase, PanToNormalizedPosition, AvatarScale, CoupleOffset,
                       AvatarViewportPosition, AvatarAnimationName, CoupleAvatarScale, CoupleAvatarViewportPosition))

/**
 * Where the story and the presentation's screen meet: a step's flag turns true when the screen is to play it, and the
 * screen turns it back when the step is over. Empty while nobody is presented. Not saved.
 */
struct CharacterPresentationModel {
    SubscribableValue<std::shared_ptr<const CharacterPresentationDatabase>> CurrentDatabase;
    SubscribableValue<std::string> CurrentLocation;
    SubscribableValue<std::shared_ptr<Character>> CurrentDisplayedCharacter, CurrentDisplayedCouple;
    SubscribableValue<bool> IsStartCharacterPresentationEnabled, IsStartCharacterNameEnabled,
        IsStartCharacterDataEnabled, IsCharacterPresentationEndEnabled;

    void Reset();
};

class ICharacterPresentationService {
  public:
    virtual ~ICharacterPresentationService() = default;
    /**
     * Ends when the screen has played all steps, or the token is cancelled. Without a couple, one person is presented.
     */
    virtual Task<> TriggerCharacterPresentation(std::string characterTRN, std::string locationTRN,
                                                CancellationToken cancellationToken, std::string coupleTRN = {}) = 0;
};

}  // namespace game
