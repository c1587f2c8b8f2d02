#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Json.h"

namespace engine {

/** How a motion speeds up and slows down. Data refers to these by name, in any case, or by number. */
enum class Ease {
    Unset,
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
    Flash,
    InFlash,
    OutFlash,
    InOutFlash
};
BOOST_DESCRIBE_ENUM(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
                    InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
                    InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack,
                    InOutBack, InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash)

/** The part of the way at part `t` of the time, both from 0 to 1. Unset is OutQuad. */
float Evaluate(Ease ease, float t);

/** An ease by name, or one drawn by keys: [[time, value, slope in, slope out], ...] with times from 0 to 1. */
class EaseCurve {
  public:
    EaseCurve(Ease ease = Ease::OutQuad) : ease_(ease) {}
    float At(float t) const;

  private:
    friend struct JsonForm<EaseCurve>;
    Ease ease_;
    std::vector<std::vector<float>> keys_;
};
template <>
struct JsonForm<EaseCurve> {
    static void Read(const json::value& from, EaseCurve& into);
};

}  // namespace engine
