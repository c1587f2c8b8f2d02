#include <algorithm>

#include "ink/Machine.h"
#include "ink/Positions.h"

// The call stack, diverts, choices and calls to the host.

namespace ink {
namespace {

using Type = Value::Type;
using Kind = Frame::Kind;

constexpr size_t kMostChoices = 1'000;

Value Converted(const Value& value, Story::Parameter type) {
    using Parameter = Story::Parameter;
    const bool isNumber = value.Is(Type::Integer) || value.Is(Type::Float) || value.Is(Type::Boolean);
    switch (type) {
        case Parameter::Any:
            return value;
        case Parameter::Boolean:
            return isNumber ? Value(IsTrue(value)) : Value();
        case Parameter::Integer:
            return isNumber ? Value(ToInteger(value)) : Value();
        case Parameter::Float:
            return isNumber ? Value(ToFloat(value)) : Value();
        case Parameter::String:
            return isNumber || value.Is(Type::String) ? Value(value.ToText()) : Value();
        case Parameter::List:
            return value.Is(Type::List) ? value : Value();
    }
    return {};
}

const char* NameOf(Story::Parameter type) {
    static constexpr const char* kNames[] = {"anything", "a boolean", "an integer", "a float", "a string", "a list"};
    return kNames[static_cast<int>(type)];
}

}  // namespace

Machine::Machine(std::shared_ptr<const Program> program) : program_(std::move(program)) {
    for (const Value& constant : program_->constants) constants_.push_back(constant.Detached());
    globalEpochs_.resize(program_->globals.size());
}

void Machine::SelectFlow() {
    flow_ = &state.flows[state.flow];
    output_ = &flow_->output;
}

std::string Machine::Locate(uint32_t code) const {
    const Spot& spot = SpotAt(*program_, code);
    const std::string& file = program_->files[spot.file];
    return (file.empty() ? "" : file + ", ") + "line " + std::to_string(spot.line) + ": ";
}

void Machine::Warn(const std::string& text) { warnings.push_back(Locate(flow_->stack.frames.back().code - 1) + text); }

void Machine::FailEndless() {
    throw Error("The story goes on and on without a line or a choice; is this an endless loop?");
}

// --- Frames

uint32_t Machine::FirstFreeRegister() const {
    const auto& frames = flow_->stack.frames;
    return frames.empty() ? 0 : frames.back().base + program_->bodies[frames.back().body].registers;
}

// A thread runs in the place of the frame that started it.
size_t Machine::Owner(size_t frame) const {
    const std::vector<Frame>& frames = flow_->stack.frames;
    while (frames[frame].kind == Kind::Thread || frames[frame].kind == Kind::FormerThread) {
        frame = frames[frame].standsFor;
    }
    return frame;
}

void Machine::LeaveTunnel() {
    CallStack& stack = flow_->stack;
    const size_t owner = Owner(stack.frames.size() - 1);
    if (stack.frames[owner].kind != Kind::Tunnel) throw Error("->-> stands outside a tunnel");
    if (stack.frames.back().kind != Kind::Thread) {
        RememberFrames(owner - 1);
        stack.frames.resize(owner);
        return;
    }
    // The thread goes on behind the tunnel, beside the frame that called it.
    const Frame caller = stack.frames[owner - 1];
    Frame& thread = stack.frames.back();
    thread.body = caller.body;
    thread.code = caller.code;
    thread.standsFor = static_cast<uint32_t>(owner) - 1;
    const Body& body = program_->bodies[caller.body];
    Reserve(thread.base + body.registers);
    std::copy_n(stack.registers.begin() + caller.base, body.localCount, stack.registers.begin() + thread.base);
}

// --- Diverts

uint32_t Machine::TargetOf(const Value& value) const {
    if (!value.Is(Type::Target)) throw Error("Cannot divert to " + std::string(ink::NameOf(value.GetType())));
    return value.AsTarget();
}

void Machine::CheckArguments(uint32_t place, size_t count) const {
    const Body& body = program_->bodies[program_->places[place].body];
    const size_t wanted = place == body.Entry() ? body.parameterCount : 0;
    if (count != wanted) {
        throw Error("\"" + std::string(program_->placeNames[place]) + "\" takes " + std::to_string(wanted) +
                    " arguments, not " + std::to_string(count));
    }
}

// Takes arguments out of the registers. References to variables of frames that will be gone become their values.
std::vector<Value>& Machine::TakeArguments(uint32_t from, size_t count, size_t firstLostFrame) {
    arguments_.clear();
    for (size_t i = 0; i < count; ++i) {
        Value& argument = flow_->stack.registers[from + i];
        const bool isLost = argument.Is(Type::Reference) && argument.AsReference().frame != Value::Variable::kGlobal &&
                            argument.AsReference().frame >= firstLostFrame;
        arguments_.push_back(isLost ? Variable(argument) : std::move(argument));
    }
    return arguments_;
}

void Machine::Divert(const Value& target, uint32_t from, size_t count) {
    const uint32_t place = TargetOf(target);
    Enter(place, TakeArguments(from, count, flow_->stack.frames.size() - 1));
}

void Machine::LeaveTunnelTo(const Value& target, uint32_t from, size_t count) {
    const uint32_t place = TargetOf(target);
    const size_t owner = Owner(flow_->stack.frames.size() - 1);
    std::vector<Value>& arguments = TakeArguments(from, count, owner == 0 ? 0 : owner - 1);
    LeaveTunnel();
    Enter(place, arguments);
}

// Whoever goes to a label of the body that he is in keeps the locals.
bool Machine::IsLabelIn(uint32_t body, uint32_t place) const {
    return program_->places[place].body == body && place != program_->bodies[body].Entry();
}

// Who goes to a label gives no arguments, though its body may have parameters.
void Machine::PrepareArguments(uint32_t base, size_t given, uint32_t body) {
    const uint32_t count = program_->bodies[body].parameterCount;
    Reserve(base + count);
    for (size_t i = given; i < count; ++i) flow_->stack.registers[base + i].Clear();
}

// Goes to a place in the innermost frame.
void Machine::Enter(uint32_t place, std::vector<Value>& arguments) {
    CheckArguments(place, arguments.size());
    CallStack& stack = flow_->stack;
    Frame& frame = stack.frames.back();
    CountOuterVisits(place, frame.body);
    const bool staysInside = IsLabelIn(frame.body, place);
    frame.body = program_->places[place].body;
    frame.code = program_->places[place].code;
    if (staysInside) return Charge(program_->bodies[frame.body].effort);
    PrepareArguments(frame.base, arguments.size(), frame.body);
    std::move(arguments.begin(), arguments.end(), stack.registers.begin() + frame.base);
    SetLocals();
}

// Starts a tunnel or a thread, whose arguments lie at `from`.
void Machine::Start(Kind kind, const Value& target, uint32_t from, size_t count) {
    const uint32_t place = TargetOf(target);
    CheckArguments(place, count);
    CountOuterVisits(place, flow_->stack.frames.back().body);
    CallStack& stack = flow_->stack;
    const Frame starter = stack.frames.back();
    PrepareArguments(from, count, program_->places[place].body);
    Push(kind, program_->places[place].body, from);
    stack.frames.back().code = program_->places[place].code;
    if (kind == Kind::Thread && IsLabelIn(starter.body, place)) {
        std::copy_n(stack.registers.begin() + starter.base, program_->bodies[starter.body].localCount,
                    stack.registers.begin() + from);
    }
}

void Machine::Jump(uint32_t place, std::vector<Value> arguments, bool keepsCallStack) {
    CheckArguments(place, arguments.size());
    for (Value& argument : arguments) argument = Adopted(std::move(argument));
    CallStack& stack = flow_->stack;
    if (!keepsCallStack || stack.frames.empty()) stack.frames.assign(1, {});
    flow_->choices.clear();
    flow_->output.Clear();
    flow_->isRunning = true;
    steps_ = stepLimit;
    // A jump comes from nowhere, so every section around the place counts a visit.
    stack.frames.back().body = 0;
    Enter(place, arguments);
}

void Machine::CountVisit(uint32_t place) {
    Tally& tally = state.tallies[place];
    if (tally.epoch != epoch_) Remember(tally);
    ++tally.count;
    tally.detail = state.turn;
}

// Whoever comes from outside a knot or stitch visits it too.
void Machine::CountOuterVisits(uint32_t place, uint32_t fromBody) {
    const Body& from = program_->bodies[fromBody];
    for (uint32_t outer = program_->places[place].outer; outer != kNone; outer = program_->places[outer].outer) {
        if (outer == from.knot || outer == from.stitch) return;
        CountVisit(outer);
    }
}

// --- Ends

void Machine::RunOutOfContent() {
    const std::vector<Frame>& frames = flow_->stack.frames;
    if (frames.back().kind != Kind::Thread && frames[Owner(frames.size() - 1)].kind == Kind::Tunnel) {
        throw Error("This tunnel ran out of content; it must end with ->->");
    }
    if (flow_->choices.empty()) Warn("The story ran out of content; does it need a divert here?");
}

bool Machine::IsUsedUp(uint32_t choice) const {
    for (; choice != kNone; choice = program_->choices[choice].previous) {
        const ChoicePoint& point = program_->choices[choice];
        if (point.sticky || state.tallies[point.place].count == 0) return false;
    }
    return true;
}

bool Machine::EndBranch() {
    std::vector<Frame>& frames = flow_->stack.frames;
    for (size_t i = frames.size(); i-- > 0;) {
        if (frames[i].kind != Kind::Thread) continue;
        RememberFrames(i - 1);
        frames.resize(i);
        return true;
    }
    // Nothing is left but choices. Without one for the player, the first fallback is followed.
    std::vector<Choice>& choices = flow_->choices;
    const auto isFallback = [](const Choice& choice) { return choice.isFallback; };
    if (choices.empty() || !std::all_of(choices.begin(), choices.end(), isFallback)) return false;
    const Choice fallback = choices.front();
    if (bookmark_.isSet) {
        RememberFrames(0);
        if (!bookmark_.hasSavedChoices) {
            choices.resize(bookmark_.choices);
            bookmark_.savedChoices = std::move(choices);
            bookmark_.hasSavedChoices = true;
        }
    }
    Charge(100);
    Take(fallback);
    return true;
}

// --- Choices

void Machine::Offer(uint32_t index) {
    const CallStack& stack = flow_->stack;
    const Frame& top = stack.frames.back();
    const size_t registers = top.base + program_->bodies[top.body].localCount;
    Charge(8 * (stack.frames.size() + registers));
    if (flow_->choices.size() == kMostChoices) throw Error("Too many choices are offered at once");

    auto memory = std::make_shared<ChoiceMemory>();
    memory->choice = index;
    memory->text = output_->FirstPart();
    memory->tags = output_->FirstTags();
    memory->stack.frames = stack.frames;
    memory->stack.registers.assign(stack.registers.begin(), stack.registers.begin() + registers);

    Choice choice;
    choice.text = Tidied(output_->RawText());
    std::replace(choice.text.begin(), choice.text.end(), '\n', ' ');
    choice.tags = output_->Tags();
    choice.isFallback = program_->choices[index].fallback;
    choice.index = ShownChoices();
    choice.memory = std::move(memory);
    StopCollecting();
    flow_->choices.push_back(std::move(choice));
}

int Machine::ShownChoices() const {
    return static_cast<int>(std::count_if(flow_->choices.begin(), flow_->choices.end(),
                                          [](const Choice& choice) { return !choice.isFallback; }));
}

void Machine::Take(const Choice& choice) {
    const std::shared_ptr<const ChoiceMemory> memory = choice.memory;
    const ChoicePoint& point = program_->choices[memory->choice];
    flow_->choices.clear();
    flow_->stack = memory->stack;
    for (Frame& frame : flow_->stack.frames) {
        if (frame.kind == Kind::Thread) frame.kind = Kind::FormerThread;
    }
    flow_->stack.frames.back().code = point.code;
    Reserve(FirstFreeRegister());
    CountVisit(point.place);
    flow_->output.Print(memory->text, memory->text.find_first_not_of(" \t\n") != std::string::npos);
    for (const std::string& tag : memory->tags) flow_->output.AddTag(tag);
    flow_->isRunning = true;
}

// --- Host

// False when the call has effects and so must wait until the line before it is out.
bool Machine::CallHost(uint32_t index, uint32_t base, Kind fallback, bool makesLines) {
    const External& external = program_->externals[index];
    const auto found = bindings.find(external.name);
    if (found == bindings.end()) {
        if (external.fallback == kNone) {
            throw Error("The function \"" + external.name + "\" is not bound, and the story has none of that name");
        }
        Push(fallback, external.fallback, base);
        return true;
    }
    const std::shared_ptr<const Binding> binding = found->second;
    if (makesLines && bookmark_.isSet && !binding->isPure) return false;

    const std::vector<Story::Parameter>& parameters = binding->parameters;
    if (parameters.size() > external.parameters) {
        throw Error("The function \"" + external.name + "\" needs " + std::to_string(parameters.size()) +
                    " arguments, and the story gives it " + std::to_string(external.parameters));
    }
    std::vector<Value> arguments;
    for (uint32_t i = 0; i < external.parameters; ++i) {
        const Value& argument = flow_->stack.registers[base + i];
        const Value& given = argument.Is(Type::Reference) ? Variable(argument) : argument;
        const Story::Parameter type = i < parameters.size() ? parameters[i] : Story::Parameter::Any;
        arguments.push_back(Converted(given, type));
        if (arguments.back().Is(Type::Nothing)) {
            throw Error("Argument " + std::to_string(i + 1) + " of \"" + external.name + "\" must be " + NameOf(type) +
                        ", not " + std::string(ink::NameOf(given.GetType())));
        }
    }
    struct Call {
        int& count;
        explicit Call(int& calls) : count(calls) { ++count; }
        ~Call() { --count; }
    } const call(hostCalls_);
    inHost_ = true;
    Value result = Adopted(binding->function(arguments));
    inHost_ = false;
    flow_->stack.registers[base] = std::move(result);
    return true;
}

// A list from another story becomes one of this story, item by item.
Value Machine::Adopted(Value value) const {
    if (!value.Is(Type::List) || !value.AsList().Definitions() || value.AsList().Definitions() == program_->lists) {
        return value;
    }
    List list;
    for (const ListItem& item : value.AsList().Items()) {
        const auto family = program_->lists->FindFamily(item.family);
        if (!family) throw Error("The story has no list \"" + item.family + "\"");
        List one(program_->lists, *family);
        one.Add(item.name);
        list = list + one;
    }
    return list;
}

}  // namespace ink
