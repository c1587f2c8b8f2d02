#include "engine/core/Ambience.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "engine/core/Time.h"

namespace engine {
namespace {

/** Seconds after a touch in which there are more frames with new values. */
constexpr double ATTENTION = 1;
/** Seconds for which something that stirred probably goes on moving. */
constexpr double MOVEMENT = 0.2;
/** Seconds from the last thing that happened to the rest, and for how many more Now() slows down. */
constexpr double PATIENCE = 60, SLOWING = 4;

/** Frames with new values in a second, while somebody plays and while nobody does; 0 stands for every frame. */
struct Pace {
    double Attended, Alone;
};
constexpr Pace PACES[] = {{0, 0}, {0, 30}, {30, 10}};
/** Where the processor draws: how much of it the game may use, and the fewest frames in a second that this leads to. */
constexpr double SHARE = 0.25, FEWEST = 5;

struct Clock {
    Ambience::Cost Cost = Ambience::Cost::None;
    double Now = 0, Waiting = 0, Delta = 0, WorkWaiting = 0, WorkDelta = 0;
    double Touched = 0, Stirred = 0;
    bool IsStep = true;
    /**
     * Where the processor draws: the part of the pace that keeps to SHARE, when it was measured, and the work by then.
     */
    double Part = 1, Measured = 0;
    std::clock_t Work = 0;

    double Quiet() const { return Time::Real() - std::max(Touched, Stirred); }
} clock;

/** Once a second, as long as nobody touches anything: fits `clock.Part` to what the game has needed. */
void Measure(bool isAlone) {
    const double now = Time::Real();
    if (isAlone && now - clock.Measured < 1) return;
    const std::clock_t work = std::clock();
    if (isAlone) {
        const double used = static_cast<double>(work - clock.Work) / CLOCKS_PER_SEC / (now - clock.Measured);
        const double least = FEWEST / PACES[static_cast<size_t>(clock.Cost)].Alone;
        clock.Part = std::clamp(clock.Part * SHARE / std::max(used, 0.01), least, 1.0);
    }
    clock.Measured = now;
    clock.Work = work;
}

}  // namespace

double Ambience::Now() { return clock.Now; }
bool Ambience::IsStep() { return clock.IsStep || Time::Real() - clock.Stirred < MOVEMENT; }

bool Ambience::Rests() { return clock.Cost != Cost::None && clock.Quiet() > PATIENCE; }

double Ambience::Pass(double at, double length) {
    if (!Rests() || length <= 0) return clock.Delta;
    constexpr double rounding = 1e-4;
    const double end = std::ceil(at / length - rounding) * length;
    return std::clamp(end - at, 0.0, clock.Delta);
}

double Ambience::PassAtWork() { return clock.WorkDelta; }

void Ambience::Touch() { clock.Touched = Time::Real(); }
void Ambience::Stir() { clock.Stirred = Time::Real(); }
void Ambience::SetCost(Cost cost) { clock.Cost = cost; }

void Ambience::Advance() {
    if (Time::Frame() == 1) clock = {};
    const double now = Time::Real();
    clock.Waiting += Time::Delta();
    clock.WorkWaiting += Time::UnscaledDelta();
    const auto [attended, alone] = PACES[static_cast<size_t>(clock.Cost)];
    const bool isByProcessor = clock.Cost == Cost::PictureByProcessor;
    if (isByProcessor) Measure(clock.Quiet() > ATTENTION);
    const double pace = now - clock.Touched < ATTENTION ? attended : alone * (isByProcessor ? clock.Part : 1);
    const auto isStepOf = [now](double rate) {
        return rate == 0 || std::floor(now * rate) != std::floor((now - Time::UnscaledDelta()) * rate);
    };
    clock.IsStep = isStepOf(pace);
    clock.Delta = clock.IsStep ? std::exchange(clock.Waiting, 0) : 0;
    clock.WorkDelta = isStepOf(attended) ? std::exchange(clock.WorkWaiting, 0) : 0;
    const double speed = Rests() ? std::max(0.0, 1 - (clock.Quiet() - PATIENCE) / SLOWING) : 1;
    clock.Now += clock.Delta * speed;
}

}  // namespace engine
