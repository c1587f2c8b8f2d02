#include <algorithm>

#include "ink/Machine.h"

// Variables, and the way back from looking ahead.

namespace ink {

const Value& Machine::Variable(const Value& reference) const {
    if (!reference.Is(Value::Type::Reference)) throw Error("A value is missing");
    const auto [frame, slot] = reference.AsReference();
    if (frame == Value::Variable::kGlobal) return state.globals[slot];
    return flow_->stack.registers[flow_->stack.frames[frame].base + slot];
}

Value& Machine::ChangeableVariable(const Value& reference) {
    const Value& variable = Variable(reference);
    const auto [frame, slot] = reference.AsReference();
    if (frame != Value::Variable::kGlobal) {
        RememberFrames(frame);
    } else if (globalEpochs_[slot] != epoch_) {
        RememberGlobal(slot);
    }
    return const_cast<Value&>(variable);
}

void Machine::SetGlobal(uint32_t index, Value value) {
    if (globalEpochs_[index] != epoch_) RememberGlobal(index);
    state.globals[index] = Adopted(std::move(value));
}

void Machine::StartChanges() {
    ++epoch_;
    oldGlobals_.clear();
    oldTallies_.clear();
}

std::vector<uint32_t> Machine::TakeChanges() {
    std::vector<uint32_t> changed;
    ++epoch_;
    for (const auto& [index, old] : oldGlobals_) {
        if (globalEpochs_[index] == epoch_) continue;
        globalEpochs_[index] = epoch_;  // the first old value counts
        if (!(state.globals[index] == old)) changed.push_back(index);
    }
    StartChanges();
    return changed;
}

void Machine::RememberGlobal(uint32_t index) {
    globalEpochs_[index] = epoch_;
    oldGlobals_.emplace_back(index, state.globals[index]);
}

void Machine::Remember(Tally& tally) {
    tally.epoch = epoch_;
    oldTallies_.emplace_back(static_cast<uint32_t>(&tally - state.tallies.data()), tally);
}

// Keeps copies of the frames from `first` on, which are about to change.
void Machine::RememberFrames(size_t first) {
    if (!bookmark_.isSet) return;
    const CallStack& stack = flow_->stack;
    while (bookmark_.frames > first) {
        const size_t index = --bookmark_.frames;
        const Frame& frame = stack.frames[index];
        const size_t end = index + 1 < stack.frames.size() ? stack.frames[index + 1].base
                                                           : frame.base + program_->bodies[frame.body].localCount;
        bookmark_.savedFrames.push_back({frame, end - frame.base});
        bookmark_.savedRegisters.insert(bookmark_.savedRegisters.end(), stack.registers.begin() + frame.base,
                                        stack.registers.begin() + static_cast<ptrdiff_t>(end));
    }
}

// The line may be complete. Everything that changes from here on is remembered.
void Machine::SetBookmark() {
    ++epoch_;
    bookmark_.isSet = true;
    bookmark_.savedFrames.clear();
    bookmark_.savedRegisters.clear();
    bookmark_.frames = flow_->stack.frames.size();
    RememberFrames(bookmark_.frames - 1);
    bookmark_.choices = flow_->choices.size();
    bookmark_.savedChoices.clear();
    bookmark_.hasSavedChoices = false;
    bookmark_.random = state.random;
    bookmark_.globals = oldGlobals_.size();
    bookmark_.tallies = oldTallies_.size();
    bookmark_.warnings = warnings.size();
}

// The line is complete, and the story is where it was at its end.
void Machine::GoBackToBookmark() {
    while (collecting_ > 0) StopCollecting();
    CallStack& stack = flow_->stack;
    stack.frames.resize(bookmark_.frames);
    size_t end = bookmark_.savedRegisters.size();
    for (size_t i = bookmark_.savedFrames.size(); i-- > 0;) {
        const auto& [frame, registers] = bookmark_.savedFrames[i];
        Reserve(frame.base + program_->bodies[frame.body].registers);
        end -= registers;
        std::move(bookmark_.savedRegisters.begin() + static_cast<ptrdiff_t>(end),
                  bookmark_.savedRegisters.begin() + static_cast<ptrdiff_t>(end + registers),
                  stack.registers.begin() + frame.base);
        stack.frames.push_back(frame);
    }
    if (bookmark_.hasSavedChoices) flow_->choices = std::move(bookmark_.savedChoices);
    flow_->choices.resize(bookmark_.choices);
    state.random = bookmark_.random;
    for (; oldGlobals_.size() > bookmark_.globals; oldGlobals_.pop_back()) {
        state.globals[oldGlobals_.back().first] = std::move(oldGlobals_.back().second);
    }
    for (; oldTallies_.size() > bookmark_.tallies; oldTallies_.pop_back()) {
        state.tallies[oldTallies_.back().first] = oldTallies_.back().second;
    }
    warnings.resize(bookmark_.warnings);
    bookmark_.isSet = false;
    flow_->isRunning = true;
    flow_->previous = stack.frames.back().code - 1;
}

Output& Machine::StartCollecting() {
    if (collecting_ == collectors_.size()) collectors_.push_back(std::make_unique<Output>());
    output_ = collectors_[collecting_++].get();
    output_->Clear();
    return *output_;
}

void Machine::StopCollecting() {
    --collecting_;
    output_ = collecting_ == 0 ? &flow_->output : collectors_[collecting_ - 1].get();
}

}  // namespace ink
