#include "skeleton/Animation.h"

#include <algorithm>

namespace skeleton {

KeyPlace FindKey(std::span<const float> times, float time) {
    const auto next = std::upper_bound(times.begin(), times.end(), time);
    const int key = static_cast<int>(next - times.begin()) - 1;
    if (key < 0 || next == times.end()) return {key, 0};
    return {key, (time - times[key]) / (*next - times[key])};
}

float Bezier::At(float fraction, float start, float end) const {
    // The curve's time is ((c s + b) s + a) s. Newton's method finds s, halving the bracket where it would leave it.
    const float a = 3 * Time1, b = 3 * (Time2 - 2 * Time1), c = 1 - 3 * (Time2 - Time1);
    float low = 0, high = 1, s = fraction;
    for (int i = 0; i < 24; ++i) {
        const float error = ((c * s + b) * s + a) * s - fraction;
        if (std::abs(error) < 1e-6f) break;
        (error > 0 ? high : low) = s;
        s -= error / ((3 * c * s + 2 * b) * s + a);
        if (!(s > low && s < high)) s = (low + high) / 2;
    }
    const float r = 1 - s;
    return r * r * r * start + 3 * r * s * (r * Value1 + s * Value2) + s * s * s * end;
}

float Animation::ValueAt(const NumberTrack& track, KeyPlace place) const {
    const NumberKey& key = Keys[track.FirstKey + place.Key];
    if (place.Fraction == 0 || key.Next == STEPPED) return key.Value;
    const float next = Keys[track.FirstKey + place.Key + 1].Value;
    if (key.Next == STRAIGHT) return key.Value + (next - key.Value) * place.Fraction;
    return Beziers[key.Next].At(place.Fraction, key.Value, next);
}

int SequenceKeys::Key::FrameAt(float time, int frameCount) const {
    if (frameCount <= 1) return 0;
    const int last = frameCount - 1;
    constexpr double ROUNDING_GUARD = 1e-4;
    const double steps = Delay > 0 && Mode != Mode::Hold ? std::floor((time - Time) / Delay + ROUNDING_GUARD) : 0;
    const double index = Index + steps;
    const auto around = [&](int length) { return static_cast<int>(std::fmod(index, length)); };
    const auto backAndForth = [&] { return last - std::abs(last - around(2 * last)); };
    switch (Mode) {
        case Mode::Hold:
        case Mode::Once:
            return static_cast<int>(std::min<double>(index, last));
        case Mode::Loop:
            return around(frameCount);
        case Mode::PingPong:
            return backAndForth();
        case Mode::OnceReverse:
            return last - static_cast<int>(std::min<double>(index, last));
        case Mode::LoopReverse:
            return last - around(frameCount);
        case Mode::PingPongReverse:
            return last - backAndForth();
    }
    return 0;
}

}  // namespace skeleton
