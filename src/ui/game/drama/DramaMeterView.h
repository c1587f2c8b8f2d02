#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"
#include "stage/entities/Relationships.h"
#include "state/flow/KeptPicture.h"
#include "story/models/DramaMeterModel.h"
#include "ui/game/common/LoveBar.h"
#include "ui/game/common/RelationshipAvatar.h"

namespace game {

/**
 * How somebody takes what the player does: first the words of DramaMeterModel, then the needle and the bar. A part of
 * the HUD; the motions have the ids "DramaMeterShow", "DramaMeterHide", "DramaMeterText" and "DramaMeterBar".
 */
class DramaMeterView : public Component {
  public:
    Required<SceneObject> panel;
    Required<RelationshipAvatar> relationshipAvatar;
    Required<Label> characterName, emojiText;
    /** One of these two is shown: the words, or the needle and the bar. */
    Required<SceneObject> textView, loadingBarView;
    Required<SceneObject> dramaMeterNeedle;
    Required<LoveBar> loveBar;
    std::vector<Ref<Particles>> emojiParticles;
    /** Seconds for the words, and for what follows until the bar moves. */
    float emojiTime = 1, barFillDelay = 0.75f;
    /** A change of so many points turns the needle by so many degrees; it never turns further. */
    float maxNeedleValue = 10, maxNeedleRotation = 90;

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> ShowCharacter(std::string characterTRN, CancellationToken token);
    /** Shows the tier of the present points: the bar's colours, and the heart. */
    Task<> ShowTier(CancellationToken token);
    Task<> Toggle(bool isActive, CancellationToken token);
    Task<> ShowChange(float points, CancellationToken token);
    Task<> LoadEmoji(std::string emojiTRN, CancellationToken token);
    void OnPointsChanged(float points);
    void ShowWords(bool areWords);
    float PartOf(float points) const;

    /** Above the people, while the meter can be seen: a little longer than it is active. */
    std::shared_ptr<void> room_;
    bool isShown_ = false;
    std::string characterTRN_;
    KeptPicture face_;
    std::shared_ptr<Trait> points_;
    std::shared_ptr<RelationshipType> type_;
    Task<> changing_;
    CancellationSource character_, activity_, change_, emoji_;
    Connections connections_;
    Connection listening_;
};
BOOST_DESCRIBE_STRUCT(DramaMeterView, (Component),
                      (panel, relationshipAvatar, characterName, emojiText, textView, loadingBarView, dramaMeterNeedle,
                       loveBar, emojiParticles, emojiTime, barFillDelay, maxNeedleValue, maxNeedleRotation))

}  // namespace game
