#include "ink/State.h"

namespace ink {

void FlowState::AddStep(Step step) {
    constexpr size_t MOST = 32;
    while (!Steps.empty() && Steps.back().Frame > step.Frame) Steps.pop_back();
    // The last one before this scene stays, in case that an update cuts the scene.
    if (Steps.size() == MOST) Steps.erase(Steps.begin() + (Steps[1].Body == step.Body));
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
