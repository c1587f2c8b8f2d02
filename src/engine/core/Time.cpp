#include "engine/core/Time.h"

#include <algorithm>

namespace engine {
namespace {

using Steady = std::chrono::steady_clock;

struct Clock {
    int64_t Frame = 0;
    double Step = 0, Scale = 1;
    double Delta = 0, UnscaledDelta = 0, Now = 0, Real = 0;
    Steady::time_point Start = Steady::now();
    std::chrono::system_clock::time_point StartDate = std::chrono::system_clock::now();
    std::chrono::system_clock::duration DateOffset{};
} clock;

// After a stall (a breakpoint, a sleeping phone) the game goes on where it was.
constexpr double LONGEST_FRAME = 0.25;

}  // namespace

int64_t Time::Frame() { return clock.Frame; }
double Time::Delta() { return clock.Delta; }
double Time::UnscaledDelta() { return clock.UnscaledDelta; }
double Time::Now() { return clock.Now; }
double Time::Real() { return clock.Real; }
double Time::SinceFrame() { return std::chrono::duration<double>(Steady::now() - clock.Start).count() - clock.Real; }
double Time::Scale() { return clock.Scale; }
void Time::SetScale(double scale) { clock.Scale = std::max(0.0, scale); }

std::chrono::system_clock::time_point Time::Date() {
    if (clock.Step == 0) return std::chrono::system_clock::now() + clock.DateOffset;
    return clock.StartDate + clock.DateOffset +
           std::chrono::duration_cast<std::chrono::system_clock::duration>(std::chrono::duration<double>(clock.Real));
}

void Time::MoveDate(std::chrono::system_clock::duration by) { clock.DateOffset += by; }

bool Time::IsStepped() { return clock.Step > 0; }

void Time::Start(double step) {
    clock = {};
    clock.Step = step;
}

void Time::Advance() {
    ++clock.Frame;
    const double real =
        clock.Step > 0 ? clock.Real + clock.Step : std::chrono::duration<double>(Steady::now() - clock.Start).count();
    clock.UnscaledDelta = real - clock.Real;
    clock.Real = real;
    clock.Delta = std::min(clock.UnscaledDelta, LONGEST_FRAME) * clock.Scale;
    clock.Now += clock.Delta;
}

}  // namespace engine
