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
/**
 * Where the processor draws: how much of it the game may use while nothing happens, and the most seconds for which the
 * picture stands still for that.
 */
constexpr double SHARE = 0.24, LONGEST_PAUSE = 0.3;

struct Clock {
    Ambience::Cost Cost = Ambience::Cost::None;
    double Now = 0, Waiting = 0, Delta = 0, WorkWaiting = 0, WorkDelta = 0;
    double Touched = 0, Stirred = 0;
    bool IsDue = false, IsStep = true;
    double Stepped = 0;
    /** Where the processor draws: the seconds of its work that are more than SHARE of the time, and all work so far. */
    double Debt = 0;
    std::clock_t Work = 0;

    double Quiet() const { return Time::Real() - std::max(Touched, Stirred); }
} clock;

/** Notes what the last frame needed. While something happens, that costs nothing. */
void PayForWork() {
    const std::clock_t before = std::exchange(clock.Work, std::clock());
    const double used = static_cast<double>(clock.Work - before) / CLOCKS_PER_SEC;
    const double allowed = SHARE * Time::UnscaledDelta();
    const double debt = clock.Debt + (clock.Quiet() < MOVEMENT ? 0 : used) - allowed;
    clock.Debt = std::clamp(debt, -allowed, SHARE * LONGEST_PAUSE);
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
    if (clock.Cost == Cost::PictureByProcessor) PayForWork();
    const bool isAttended = now - clock.Touched < ATTENTION;
    const auto isStepOf = [now](double rate) {
        return rate == 0 || std::floor(now * rate) != std::floor((now - Time::UnscaledDelta()) * rate);
    };
    clock.IsDue |= isStepOf(isAttended ? attended : alone);
    clock.IsStep = clock.IsDue && (isAttended || clock.Debt <= 0 || now - clock.Stepped >= LONGEST_PAUSE);
    if (clock.IsStep) clock.IsDue = false, clock.Stepped = now;
    clock.Delta = clock.IsStep ? std::exchange(clock.Waiting, 0) : 0;
    clock.WorkDelta = isStepOf(attended) ? std::exchange(clock.WorkWaiting, 0) : 0;
    const double speed = Rests() ? std::max(0.0, 1 - (clock.Quiet() - PATIENCE) / SLOWING) : 1;
    clock.Now += clock.Delta * speed;
}

}  // namespace engine
