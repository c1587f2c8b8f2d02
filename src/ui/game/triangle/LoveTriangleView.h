#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/kit/LineBetweenObjects.h"
#include "stage/characters/LoveLeaderboard.h"
#include "ui/game/common/DistantPlace.h"
#include "ui/game/common/RelationshipAvatar.h"

namespace game {

/** The partner or the other one: a face, a name, and the line that leads from there to the player. */
class LoveTriangleSide : public Component {
  public:
    Required<RelationshipAvatar> relationshipAvatar;
    Required<Image> frame, namePlate;
    Required<Label> characterName;
    Required<LineBetweenObjects> line;
    Color positiveColor, negativeColor;
    Ref<Sprite> positiveLine, negativeLine;
    float minLineThickness = 5, maxLineThickness = 13;
    /** Burns around who is loved much. */
    Required<SceneObject> fire;

    Task<> Setup(RelationshipAvatarItemValues values, bool isHigher, CancellationToken token);
};
BOOST_DESCRIBE_STRUCT(LoveTriangleSide, (Component),
                      (relationshipAvatar, frame, namePlate, characterName, line, positiveColor, negativeColor,
                       positiveLine, negativeLine, minLineThickness, maxLineThickness, fire))

/**
 * The player between two people, LoveTriangleModel's one and the partner: whom they like more rises. Then the player
 * can go on, and the story with them.
 */
class LoveTriangleView : public Component, public IScreen, public IView {
  public:
    Required<SceneObject> episodeDataContainer;
    Required<Label> episodeName, episodeNumber, episodeDescription;
    Required<DistantPlace> episodeThumbnail;
    Required<RelationshipAvatar> playerRelationshipAvatar;
    Required<LoveTriangleSide> partner, other;
    Required<Label> footerText, footerName;
    Required<Button> nextButton;
    Required<CanvasFader> fader;
    float avatarPositionAnimationDistance = 40, avatarPositionAnimationTime = 0.6f;
    /** Seconds for each step. */
    float startDelay = 0.7f, distanceDelay = 0.6f, fireDelay = 0.5f;

    std::string Name() const override { return ScreenId::LOVE_TRIANGLE; }
    Task<> Show(CancellationToken) override { return {}; }
    Task<> Close(CancellationToken) override { return {}; }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> Run(CancellationToken token);
    Task<> Play(CancellationToken token);
    Task<> Leave();
    void ShowEpisode();

    CancellationSource playing_;
    Connection leaving_;
};
BOOST_DESCRIBE_STRUCT(LoveTriangleView, (Component),
                      (episodeDataContainer, episodeName, episodeNumber, episodeDescription, episodeThumbnail,
                       playerRelationshipAvatar, partner, other, footerText, footerName, nextButton, fader,
                       avatarPositionAnimationDistance, avatarPositionAnimationTime, startDelay, distanceDelay,
                       fireDelay))

}  // namespace game
