#include "ink/Story.h"

#include <algorithm>
#include <random>

#include "ink/Machine.h"
#include "ink/Positions.h"

namespace ink {
namespace {

std::string Quoted(std::string_view name) { return "\"" + std::string(name) + "\""; }

}  // namespace

Story::Story(std::shared_ptr<const Program> program)
    : program_(std::move(program)), machine_(std::make_unique<Machine>(program_)) {
    Reset();
}

Story::~Story() = default;

// --- Lines

bool Story::CanContinue() const { return machine_->Flow().isRunning; }

const std::string& Story::Continue() {
    CheckOutsideHost();
    FlowState& flow = machine_->Flow();
    if (!flow.isRunning) throw Error("The story cannot continue here");
    machine_->warnings.clear();
    machine_->StartChanges();
    std::exception_ptr failure;
    std::string message;
    try {
        machine_->RunLine();
    } catch (const Error& error) {
        failure = std::current_exception();
        message = error.what();
    } catch (...) {
        failure = std::current_exception();
    }
    Tidy(flow.output.RawText(), flow.text);
    if (flow.output.LineEnded()) flow.text += '\n';
    flow.tags = flow.output.TagsOfLine();
    flow.output.Clear();
    Notify();
    if (handler_) {
        for (const std::string& warning : machine_->warnings) handler_(warning, Problem::Kind::Warning);
        if (!message.empty()) {
            handler_(message, Problem::Kind::Error);
            failure = nullptr;
        }
    }
    if (failure) std::rethrow_exception(failure);
    return Text();
}

const std::string& Story::Text() const { return machine_->Flow().text; }
const std::vector<std::string>& Story::Tags() const { return machine_->Flow().tags; }

// --- Choices

std::span<Choice> Story::Choices() {
    if (CanContinue()) return {};
    return machine_->Flow().choices;
}

void Story::Choose(int index) {
    CheckOutsideHost();
    for (const Choice& candidate : Choices()) {
        if (candidate.isFallback || candidate.index != index) continue;
        const Choice choice = candidate;
        ++machine_->state.turn;
        machine_->Take(choice);
        return;
    }
    throw Error("There is no choice " + std::to_string(index));
}

// --- Places

const std::vector<Section>& Story::Knots() const { return program_->outline; }

bool Story::HasKnot(std::string_view name) const {
    return name.find('.') == name.npos && program_->sections.contains(std::string(name));
}

uint32_t Story::FindSection(std::string_view path) const {
    const auto section = program_->sections.find(std::string(path));
    if (section == program_->sections.end()) throw Error("The story has no knot or stitch " + Quoted(path));
    return section->second;
}

void Story::GoTo(std::string_view path, const std::vector<Value>& arguments, bool keepsCallStack) {
    CheckOutsideHost();
    const uint32_t place = FindSection(path);
    if (program_->bodies[program_->places[place].body].isFunction) throw Error(Quoted(path) + " is a function");
    machine_->Jump(place, arguments, keepsCallStack);
}

int Story::Visits(std::string_view path) const {
    return static_cast<int>(machine_->state.tallies[FindSection(path)].count);
}

std::vector<std::string> Story::TagsAt(std::string_view path) const {
    for (const auto& [section, tags] : program_->tags) {
        if (section == path) return tags;
    }
    return {};
}

Position Story::PositionAt(uint32_t code) const {
    const Body& body = program_->bodies[BodyAt(*program_, code)];
    Position position;
    if (body.knot != kNone) position.knot = program_->placeNames[body.knot];
    if (body.stitch != kNone) position.stitch = program_->placeNames[body.stitch].substr(position.knot.size() + 1);
    position.path = PathAt(*program_, code);
    return position;
}

std::optional<Position> Story::Current() const {
    const FlowState& flow = machine_->Flow();
    if (!flow.isRunning) return {};
    return PositionAt(BehindJumps(*program_, flow.stack.frames.back().code));
}

std::optional<Position> Story::Previous() const {
    const FlowState& flow = machine_->Flow();
    if (flow.previous == kNone) return {};
    return PositionAt(flow.previous);
}

std::vector<Position> Story::CallStack() const {
    const FlowState& flow = machine_->Flow();
    std::vector<Position> positions;
    if (!flow.isRunning) return positions;
    const std::vector<Frame>& frames = flow.stack.frames;
    for (size_t i = frames.size(); i-- > 0;) {
        positions.push_back(PositionAt(BehindJumps(*program_, frames[i].code)));
        // Nothing goes on in the frames between a thread that became the flow and the one that it stands for.
        while (i > 0 && frames[i].kind == Frame::Kind::FormerThread) i = frames[i].standsFor;
    }
    return positions;
}

std::optional<Story::SourceLine> Story::SourceOf(std::string_view path) const {
    uint32_t body = 0;
    const Spot* spot = FindSpot(*program_, path, body);
    if (!spot) return {};
    return SourceLine{program_->files[spot->file], static_cast<int>(spot->line)};
}

// --- Functions

bool Story::HasFunction(std::string_view name) const {
    const auto section = program_->sections.find(std::string(name));
    return section != program_->sections.end() && program_->bodies[program_->places[section->second].body].isFunction;
}

Value Story::Call(std::string_view name, const std::vector<Value>& arguments, std::string* printed) {
    if (!HasFunction(name)) throw Error("The story has no function " + Quoted(name));
    const uint32_t body = program_->places[FindSection(name)].body;
    if (program_->bodies[body].parameterCount != arguments.size()) {
        throw Error(Quoted(name) + " takes " + std::to_string(program_->bodies[body].parameterCount) +
                    " arguments, not " + std::to_string(arguments.size()));
    }
    if (machine_->IsInHost()) return machine_->RunFunction(body, arguments, printed);
    machine_->StartChanges();
    Value result = machine_->RunFunction(body, arguments, printed);
    Notify();
    return result;
}

void Story::Bind(std::string name, std::vector<Parameter> parameters, External function, bool isPure) {
    auto binding =
        std::make_shared<Machine::Binding>(Machine::Binding{std::move(parameters), std::move(function), isPure});
    if (!machine_->bindings.emplace(name, std::move(binding)).second) throw Error(Quoted(name) + " is bound already");
}

void Story::Unbind(std::string_view name) {
    const auto binding = machine_->bindings.find(name);
    if (binding == machine_->bindings.end()) throw Error(Quoted(name) + " is not bound");
    machine_->bindings.erase(binding);
}

// --- Variables

const std::vector<std::string>& Story::Variables() const { return program_->globals; }

bool Story::HasVariable(std::string_view name) const {
    return std::find(Variables().begin(), Variables().end(), name) != Variables().end();
}

uint32_t Story::FindVariable(std::string_view name) const {
    const auto variable = std::find(Variables().begin(), Variables().end(), name);
    if (variable == Variables().end()) throw Error("The story has no variable " + Quoted(name));
    return static_cast<uint32_t>(variable - Variables().begin());
}

const Value& Story::Variable(std::string_view name) const { return machine_->state.globals[FindVariable(name)]; }

void Story::SetVariable(std::string_view name, Value value) {
    const uint32_t index = FindVariable(name);
    if (value.Is(Value::Type::Nothing)) throw Error("A variable cannot be set to nothing");
    if (machine_->IsInHost()) return machine_->SetGlobal(index, std::move(value));
    machine_->StartChanges();
    machine_->SetGlobal(index, std::move(value));
    Notify();
}

int Story::Observe(std::string name, Observer observer) {
    observers_.push_back({++lastObserver_, std::move(name), std::move(observer)});
    return lastObserver_;
}

void Story::StopObserving(int id) {
    std::erase_if(observers_, [&](const Watch& watch) { return watch.id == id; });
}

void Story::Notify() {
    for (const uint32_t index : machine_->TakeChanges()) {
        const std::string& name = program_->globals[index];
        const Value value = machine_->state.globals[index];
        const std::vector<Watch> observers = observers_;  // they may subscribe and unsubscribe
        for (const Watch& watch : observers) {
            if (watch.name.empty() || watch.name == name) watch.observer(name, value);
        }
    }
}

// --- Lists

bool Story::HasList(std::string_view family) const { return program_->lists->FindFamily(family).has_value(); }

std::vector<ListItem> Story::ItemsOf(std::string_view family) const {
    std::vector<ListItem> items;
    const auto index = program_->lists->FindFamily(family);
    if (!index) throw Error("The story has no list " + Quoted(family));
    for (const uint32_t item : program_->lists->At(*index).items) items.push_back(program_->lists->Item(item));
    return items;
}

List Story::MakeList(std::string_view family) const {
    const auto index = program_->lists->FindFamily(family);
    if (!index) throw Error("The story has no list " + Quoted(family));
    return List(program_->lists, *index);
}

// --- Flows

void Story::SwitchFlow(const std::string& name) {
    CheckOutsideHost();
    machine_->state.flow = name;
    machine_->SelectFlow();
}

void Story::SwitchToDefaultFlow() { SwitchFlow(""); }

void Story::RemoveFlow(const std::string& name) {
    CheckOutsideHost();
    if (name.empty()) throw Error("The default flow cannot be removed");
    if (machine_->state.flow == name) SwitchToDefaultFlow();
    machine_->state.flows.erase(name);
}

std::vector<std::string> Story::Flows() const {
    std::vector<std::string> names;
    for (const auto& [name, flow] : machine_->state.flows) {
        if (!name.empty()) names.push_back(name);
    }
    return names;
}

const std::string& Story::Flow() const { return machine_->state.flow; }

// --- State

std::string Story::Save() const {
    CheckOutsideHost();
    return SaveState(*program_, machine_->state);
}

void Story::Load(std::string_view state) {
    CheckOutsideHost();
    machine_->state = LoadState(*program_, state);
    machine_->SelectFlow();
}

void Story::Reset() {
    CheckOutsideHost();
    machine_->state = FirstState(*program_, std::random_device()());
    machine_->SelectFlow();
}

const std::vector<std::string>& Story::Warnings() const { return machine_->warnings; }
void Story::LimitSteps(int64_t steps) { machine_->stepLimit = steps; }
void Story::Seed(uint32_t seed) { machine_->state.random = {seed, 0}; }

void Story::CheckOutsideHost() const {
    if (machine_->IsInHost()) throw Error("The story is busy: an external function of it is running");
}

}  // namespace ink
