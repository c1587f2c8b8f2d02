#include "engine/motion/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float PI = std::numbers::pi_v<float>;

float Bounce(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    const auto arc = [=](float middle, float height) { return n * (t - middle / d) * (t - middle / d) + height; };
    if (t < 1 / d) return arc(0, 0);
    if (t < 2 / d) return arc(1.5f, 0.75f);
    if (t < 2.5f / d) return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

/** How each family of eases begins; the forms that end or begin and end like this are mirror images. */
float Begin(int family, float t) {
    switch (family) {
        case 0:
            return 1 - std::cos(t * PI / 2);
        case 1:
            return t * t;
        case 2:
            return t * t * t;
        case 3:
            return t * t * t * t;
        case 4:
            return t * t * t * t * t;
        case 5:
            return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case 6:
            return 1 - std::sqrt(1 - t * t);
        case 7:
            return t <= 0 || t >= 1 ? t : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f);
        case 8:
            return t * t * (2.70158f * t - 1.70158f);
        default:
            return 1 - Bounce(1 - t);
    }
}

}  // namespace

float Evaluate(Ease ease, float t) {
    if (ease == Ease::Unset) ease = Ease::OutQuad;
    if (ease == Ease::Linear) return t;
    if (ease >= Ease::Flash) {
        // There and back, the end being where it began.
        const float there = t < 0.5f ? t * 2 : (1 - t) * 2;
        if (ease == Ease::InFlash) return there * t;
        if (ease == Ease::OutFlash) return there * (1 - t);
        return there;
    }
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const int family = index / 3;
    switch (index % 3) {
        case 0:
            return Begin(family, t);
        case 1:
            return 1 - Begin(family, 1 - t);
        default:
            return t < 0.5f ? Begin(family, t * 2) / 2 : 1 - Begin(family, (1 - t) * 2) / 2;
    }
}

float EaseCurve::At(float t) const {
    if (keys_.empty()) return Evaluate(ease_, t);
    const auto next = std::find_if(keys_.begin(), keys_.end(), [t](const auto& key) { return key[0] > t; });
    if (next == keys_.begin()) return keys_.front()[1];
    if (next == keys_.end()) return keys_.back()[1];
    const auto &from = *(next - 1), &to = *next;
    const float length = to[0] - from[0], x = (t - from[0]) / length, x2 = x * x, x3 = x2 * x;
    return (2 * x3 - 3 * x2 + 1) * from[1] + (x3 - 2 * x2 + x) * length * from[3] + (3 * x2 - 2 * x3) * to[1] +
           (x3 - x2) * length * to[2];
}

void JsonForm<EaseCurve>::Read(const json::value& from, EaseCurve& into) {
    into = EaseCurve();
    if (!from.is_array()) return ReadJson(from, into.ease_);
    ReadJson(from, into.keys_);
    float last = -1;
    for (auto& key : into.keys_) {
        if (key.size() < 2 || key[0] <= last)
            throw JsonError("the keys of a curve are [time, value, slope, slope], times rising");
        last = key[0];
        key.resize(std::max<size_t>(key.size(), 3));
        if (key.size() < 4) key.push_back(key[2]);
    }
}

}  // namespace engine
