#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "framework/Game.h"
#include "stage/EntityDefinitions.h"

namespace game {

/**
 * How much somebody likes the player, from -1 to 1: liking fills one bar, dislike another one. A change from one to the
 * other goes through nothing.
 */
class LoveBar : public Component {
  public:
    Required<Image> positiveFill, negativeFill;
    /** Has the colour of liking, too. May be missing. */
    Ref<Image> heart;
    /** Where nothing is, as a part of the width. At 0 both bars begin at the left; else dislike grows to the left. */
    float zero = 0;
    EaseCurve loveFillAnimationCurve = Ease::InOutQuad;

    /** Points as a part of the highest, or of the lowest when there are less than none. */
    static float PartOf(float points, float lowest, float highest);
    /** The same by the bounds of such points; 0 when the content has lost them. */
    static float PartOf(float points, const std::shared_ptr<const TraitDefinition>& trait);

    /** What cannot be read as a colour is logged, and leaves the one that was there. */
    void SetColors(const RelationshipTier& tier);
    float Value() const { return value_; }
    /** At once, also when it was moving. */
    void SetValue(float value);
    /** The bar flashes when it is there. */
    Task<> MoveTo(float value, float seconds, CancellationToken token);

    void OnCreate() override { SetValue(value_); }

  private:
    Task<> Move(float value, float seconds, CancellationToken token);
    void Fill(float value);

    Tween moving_;
    float value_ = 0;
};
BOOST_DESCRIBE_STRUCT(LoveBar, (Component), (positiveFill, negativeFill, heart, zero, loveFillAnimationCurve))

}  // namespace game
