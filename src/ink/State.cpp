#include "ink/State.h"

#include <algorithm>

namespace ink {

void FlowState::AddStep(Step step) {
    constexpr size_t MOST = 32, MOST_SCENES = 4;
    size_t left = Steps.size();
    while (left > 0 && Steps[left - 1].Frame > step.Frame) --left;
    const bool hasPrevious = left > 0 && Steps[left - 1].Frame == step.Frame;
    // What it has called goes on.
    if (hasPrevious && left < Steps.size() && Steps[left - 1].IsAt(step)) return;
    for (size_t over = left - hasPrevious; over < Steps.size(); ++over) {
        std::erase_if(Ahead, [&](const Step& one) { return one.IsAt(Steps[over]); });
    }
    Steps.resize(left);
    if (Steps.size() == MOST) {
        // The last ones of some scenes before this one stay, in case that an update cuts it.
        size_t oldest = 0;
        while (oldest < MOST_SCENES && Steps[oldest].Body != Steps[oldest + 1].Body) ++oldest;
        Steps.erase(Steps.begin() + static_cast<ptrdiff_t>(oldest % MOST_SCENES));
    }
    Steps.push_back(step);
}

State FirstState(const Program& program, uint32_t seed) {
    State state;
    for (const Value& value : program.InitialValues) state.Globals.push_back(value.Detached());
    state.Tallies.resize(program.Places.size() + program.Alternatives.size());
    state.Random.Seed = seed;
    FlowState& flow = state.Flows[""];
    flow.Stack.Frames.emplace_back();
    flow.Stack.Frames.back().Code = program.Bodies[0].Start;
    flow.Stack.Registers.resize(program.Bodies[0].Registers);
    flow.IsRunning = true;
    return state;
}

}  // namespace ink
