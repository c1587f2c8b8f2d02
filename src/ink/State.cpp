#include "ink/State.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "ink/Error.h"
#include "ink/Json.h"
#include "ink/Positions.h"

// The saved form of a story. It calls everything by name, so that a changed story can take it up.

namespace ink {
namespace {

using Type = Value::Type;

constexpr int kVersion = 1;
constexpr std::string_view kFrameKinds[] = {"main", "function", "line function", "tunnel", "thread", "former thread"};

class Writer {
  public:
    Writer(const Program& program, const State& state) : program_(program), state_(state) {}

    std::string Write() {
        out_.reserve(4096 + 32 * program_.placeNames.Count());
        out_ += "{\"version\":";
        json::WriteNumber(out_, int64_t{kVersion});
        Key("turn");
        json::WriteNumber(out_, int64_t{state_.turn});
        Key("random");
        WritePair(state_.random.seed, state_.random.position);
        Key("variables");
        WriteNamed(program_.globals, [&](size_t i) -> const Value& { return state_.globals[i]; });
        Key("counts");
        WriteCounts();
        Key("flow");
        json::WriteString(out_, state_.flow);
        Key("flows");
        char separator = '{';
        for (const auto& [name, flow] : state_.flows) {
            out_ += std::exchange(separator, ',');
            json::WriteString(out_, name);
            out_ += ':';
            WriteFlow(flow);
        }
        out_ += "}}";
        return std::move(out_);
    }

  private:
    void Key(std::string_view name, char before = ',') {
        out_ += before;
        out_ += '"';
        out_ += name;
        out_ += "\":";
    }

    void WritePair(int64_t a, int64_t b) {
        out_ += '[';
        json::WriteNumber(out_, a);
        out_ += ',';
        json::WriteNumber(out_, b);
        out_ += ']';
    }

    void WriteStrings(const std::vector<std::string>& texts) {
        out_ += '[';
        for (size_t i = 0; i < texts.size(); ++i) {
            if (i > 0) out_ += ',';
            json::WriteString(out_, texts[i]);
        }
        out_ += ']';
    }

    // Names with the values that there are.
    template <class GetValue>
    void WriteNamed(const std::vector<std::string>& names, GetValue getValue) {
        char separator = '{';
        for (size_t i = 0; i < names.size(); ++i) {
            if (getValue(i).Is(Type::Nothing)) continue;
            Key(names[i], std::exchange(separator, ','));
            WriteValue(getValue(i));
        }
        if (separator == '{') out_ += '{';
        out_ += '}';
    }

    void WriteCounts() {
        char separator = '{';
        const auto write = [&](const TextTable& names, size_t first) {
            for (uint32_t i = 0; i < names.Count(); ++i) {
                const Tally& tally = state_.tallies[first + i];
                if (tally.count == 0) continue;
                Key(names[i], std::exchange(separator, ','));
                WritePair(tally.count, tally.detail);
            }
        };
        write(program_.placeNames, 0);
        write(program_.alternativeNames, program_.placeNames.Count());
        if (separator == '{') out_ += '{';
        out_ += '}';
    }

    void WriteValue(const Value& value) {
        switch (value.GetType()) {
            case Type::Nothing:
                out_ += "null";
                break;
            case Type::Boolean:
                out_ += value.AsBoolean() ? "true" : "false";
                break;
            case Type::Integer:
                json::WriteNumber(out_, int64_t{value.AsInteger()});
                break;
            case Type::Float:
                if (std::isfinite(value.AsFloat())) {
                    json::WriteNumber(out_, value.AsFloat());
                } else {
                    out_ += std::isnan(value.AsFloat()) ? "{\"float\":0}"
                            : value.AsFloat() > 0       ? "{\"float\":1}"
                                                        : "{\"float\":-1}";
                }
                break;
            case Type::String:
                json::WriteString(out_, value.AsString());
                break;
            case Type::Target:
                Key("target", '{');
                json::WriteString(out_, program_.placeNames[value.AsTarget()]);
                out_ += '}';
                break;
            case Type::Reference: {
                const auto [frame, slot] = value.AsReference();
                Key("variable", '{');
                json::WriteString(out_, frame == Value::Variable::kGlobal
                                            ? program_.globals[slot]
                                            : program_.bodies[(*frames_)[frame].body].locals[slot]);
                if (frame != Value::Variable::kGlobal) {
                    Key("frame");
                    json::WriteNumber(out_, int64_t{frame});
                }
                out_ += '}';
                break;
            }
            case Type::List: {
                const List& list = value.AsList();
                std::vector<std::string> names;
                for (const ListItem& item : list.Items()) names.push_back(item.FullName());
                Key("items", '{');
                WriteStrings(names);
                if (list.IsEmpty()) {
                    for (const uint32_t family : list.KnownFamilies()) {
                        names.push_back(list.Definitions()->At(family).name);
                    }
                    Key("families");
                    WriteStrings(names);
                }
                out_ += '}';
                break;
            }
        }
    }

    void WriteFlow(const FlowState& flow) {
        Key("running", '{');
        out_ += flow.isRunning ? "true" : "false";
        Key("text");
        json::WriteString(out_, flow.text);
        Key("tags");
        WriteStrings(flow.tags);
        if (flow.previous != kNone) {
            Key("previous");
            json::WriteString(out_, PathAt(program_, flow.previous));
        }
        Key("output");
        json::WriteString(out_, flow.output.RawText());
        Key("outputTags");
        WriteStrings(flow.output.Tags());
        Key("frames");
        WriteStack(flow.stack, flow.isRunning, flow.output.Printed());
        Key("choices");
        out_ += '[';
        for (size_t i = 0; i < flow.choices.size(); ++i) {
            if (i > 0) out_ += ',';
            WriteChoice(flow.choices[i]);
        }
        out_ += "]}";
    }

    void WriteStack(const CallStack& stack, bool isRunning, uint32_t printed) {
        frames_ = &stack.frames;
        out_ += '[';
        for (size_t i = 0; i < stack.frames.size(); ++i) {
            const Frame& frame = stack.frames[i];
            const Body& body = program_.bodies[frame.body];
            const bool isTop = i + 1 == stack.frames.size();
            if (i > 0) out_ += ',';
            Key("kind", '{');
            json::WriteString(out_, kFrameKinds[static_cast<int>(frame.kind)]);
            Key("at");
            const bool isFinished = isTop && !isRunning;
            json::WriteString(out_, isFinished ? body.path : PathAt(program_, BehindJumps(program_, frame.code)));
            Key("locals");
            const Value* const registers = stack.registers.data() + frame.base;
            WriteNamed(body.locals, [&](size_t local) -> const Value& { return registers[local]; });
            const size_t end = isTop ? frame.base + body.localCount : stack.frames[i + 1].base;
            if (end > frame.base + body.localCount) {
                Key("held");
                out_ += '[';
                for (size_t held = body.localCount; frame.base + held < end; ++held) {
                    if (held > body.localCount) out_ += ',';
                    WriteValue(registers[held]);
                }
                out_ += ']';
            }
            if (frame.IsFunction() && frame.printed != printed) {
                Key("printed");
                out_ += "true";
            }
            if (frame.kind == Frame::Kind::Thread || frame.kind == Frame::Kind::FormerThread) {
                Key("standsFor");
                json::WriteNumber(out_, int64_t{frame.standsFor});
            }
            out_ += '}';
        }
        out_ += ']';
    }

    void WriteChoice(const Choice& choice) {
        const ChoiceMemory& memory = *choice.memory;
        Key("choice", '{');
        json::WriteString(out_, program_.placeNames[program_.choices[memory.choice].place]);
        Key("text");
        json::WriteString(out_, choice.text);
        Key("tags");
        WriteStrings(choice.tags);
        Key("index");
        json::WriteNumber(out_, int64_t{choice.index});
        Key("output");
        json::WriteString(out_, memory.text);
        Key("outputTags");
        WriteStrings(memory.tags);
        Key("frames");
        WriteStack(memory.stack, false, 0);
        out_ += '}';
    }

    const Program& program_;
    const State& state_;
    const std::vector<Frame>* frames_ = nullptr;  // of the stack that is being written
    std::string out_;
};

class Reader {
  public:
    explicit Reader(const Program& program) : program_(program) {
        for (uint32_t i = 0; i < program.placeNames.Count(); ++i) tallies_.emplace(program.placeNames[i], i);
        for (uint32_t i = 0; i < program.alternativeNames.Count(); ++i) {
            tallies_.emplace(program.alternativeNames[i], i + program.placeNames.Count());
        }
        for (uint32_t i = 0; i < program.choices.size(); ++i) choices_.emplace(program.choices[i].place, i);
    }

    State Read(std::string_view text) {
        const json::Value root = json::Parse(text);
        if (!root.Is<json::Object>() || !root["version"].Is<int64_t>()) Fail("it has no version");
        if (root["version"].As<int64_t>() != kVersion) Fail("it was made by another version of the game");
        State state = FirstState(program_, 0);
        state.turn = root["turn"].AsCount();
        std::tie(state.random.seed, state.random.position) = ReadPair(root["random"]);
        for (const auto& [name, value] : root["variables"].As<json::Object>()) {
            for (size_t i = 0; i < program_.globals.size(); ++i) {
                if (program_.globals[i] != name) continue;
                Value read = ReadValue(value);
                if (!read.Is(Type::Nothing)) state.globals[i] = std::move(read);
            }
        }
        for (const auto& [name, value] : root["counts"].As<json::Object>()) {
            const auto tally = tallies_.find(name);
            if (tally == tallies_.end()) continue;
            std::tie(state.tallies[tally->second].count, state.tallies[tally->second].detail) = ReadPair(value);
        }
        state.flow = root["flow"].As<std::string>();
        state.flows.clear();
        for (const auto& [name, value] : root["flows"].As<json::Object>()) ReadFlow(value, state.flows[name]);
        if (!state.flows.contains(state.flow) || !state.flows.contains("")) Fail("a flow is missing");
        return state;
    }

  private:
    [[noreturn]] static void Fail(const std::string& why) { throw Error("The saved story cannot be taken up: " + why); }

    static std::pair<uint32_t, uint32_t> ReadPair(const json::Value& value) {
        const auto& pair = value.As<json::Array>();
        if (pair.size() != 2) Fail("a pair of numbers is incomplete");
        return {pair[0].AsCount(), pair[1].AsCount()};
    }

    static std::vector<std::string> ReadStrings(const json::Value& value) {
        std::vector<std::string> texts;
        for (const json::Value& text : value.As<json::Array>()) texts.push_back(text.As<std::string>());
        return texts;
    }

    // Nothing for what the story no longer has.
    Value ReadValue(const json::Value& value, const std::vector<Frame>* frames = nullptr) const {
        if (value.Is<std::nullptr_t>()) return {};
        if (value.Is<bool>()) return value.As<bool>();
        if (value.Is<int64_t>()) {
            const int64_t number = value.As<int64_t>();
            if (number != static_cast<int32_t>(number)) Fail("a number is too large");
            return static_cast<int32_t>(number);
        }
        if (value.Is<float>()) return value.As<float>();
        if (value.Is<std::string>()) return value.As<std::string>();
        if (const json::Value& special = value["float"]; special.Is<int64_t>()) {
            const float infinity = std::numeric_limits<float>::infinity();
            const int64_t sign = special.As<int64_t>();
            return sign == 0 ? std::numeric_limits<float>::quiet_NaN() : sign > 0 ? infinity : -infinity;
        }
        if (const json::Value& target = value["target"]; target.Is<std::string>()) {
            const auto place = tallies_.find(target.As<std::string>());
            if (place == tallies_.end() || place->second >= program_.places.size()) return {};
            return Value::Target(place->second);
        }
        if (const json::Value& variable = value["variable"]; variable.Is<std::string>()) {
            return ReadReference(variable.As<std::string>(), value["frame"], frames);
        }
        return ReadList(value);
    }

    Value ReadReference(const std::string& name, const json::Value& frame, const std::vector<Frame>* frames) const {
        uint32_t index = Value::Variable::kGlobal;
        const std::vector<std::string>* names = &program_.globals;
        if (!frame.Is<std::nullptr_t>()) {
            index = frame.AsCount();
            if (!frames || index >= frames->size()) Fail("a reference leads nowhere");
            names = &program_.bodies[(*frames)[index].body].locals;
        } else if (!frames) {
            Fail("a reference stands in the wrong place");
        }
        for (uint32_t slot = 0; slot < names->size(); ++slot) {
            if ((*names)[slot] == name) return Value::Reference({index, slot});
        }
        return {};
    }

    Value ReadList(const json::Value& value) const {
        List list;
        for (const std::string& name : ReadStrings(value["items"])) {
            const size_t point = name.find('.');
            if (point == name.npos) Fail("a list item has no list");
            const auto family = program_.lists->FindFamily(name.substr(0, point));
            if (!family) continue;
            List one(program_.lists, *family);
            if (const auto item = program_.lists->FindItem(*family, name.substr(point + 1))) one.AddItem(*item);
            list = list + one;
        }
        if (value["families"].Is<json::Array>()) {
            for (const std::string& name : ReadStrings(value["families"])) {
                if (const auto family = program_.lists->FindFamily(name)) list.Remember(program_.lists, {*family});
            }
        }
        return list;
    }

    void ReadFlow(const json::Value& value, FlowState& flow) const {
        flow.isRunning = value["running"].As<bool>();
        flow.text = value["text"].As<std::string>();
        flow.tags = ReadStrings(value["tags"]);
        if (value["previous"].Is<std::string>()) {
            uint32_t body = 0;
            const Spot* spot = FindSpot(program_, value["previous"].As<std::string>(), body);
            if (spot) flow.previous = spot->code;
        }
        const std::string& output = value["output"].As<std::string>();
        flow.output.Print(output, output.find_first_not_of(" \t\n") != output.npos);
        for (std::string& tag : ReadStrings(value["outputTags"])) flow.output.AddTag(std::move(tag));
        flow.stack = ReadStack(value["frames"], flow.output.Printed());
        if (flow.stack.frames.empty() && flow.isRunning) Fail("a running flow has no position");

        const auto& choices = value["choices"].As<json::Array>();
        for (const json::Value& choice : choices) ReadChoice(choice, flow);
        if (flow.choices.empty() && !choices.empty()) Fail("none of the choices exists any more");
    }

    CallStack ReadStack(const json::Value& value, uint32_t printed) const {
        CallStack stack;
        const auto& frames = value.As<json::Array>();
        size_t base = 0;
        for (const json::Value& saved : frames) {
            Frame frame;
            const auto kind =
                std::find(std::begin(kFrameKinds), std::end(kFrameKinds), saved["kind"].As<std::string>());
            frame.kind = static_cast<Frame::Kind>(kind - std::begin(kFrameKinds));
            if (kind == std::end(kFrameKinds) || (frame.kind == Frame::Kind::Main) != stack.frames.empty()) {
                Fail("its call stack is out of order");
            }
            const json::Value& held = saved["held"];
            const size_t heldCount = held.Is<json::Array>() ? held.As<json::Array>().size() : 0;
            const Spot* spot = FindSpot(program_, saved["at"].As<std::string>(), frame.body, heldCount);
            if (!spot) Fail("the story has no \"" + saved["at"].As<std::string>() + "\" any more");
            const Body& body = program_.bodies[frame.body];
            if (body.isFunction != frame.IsFunction()) Fail("its call stack does not fit the story");
            frame.code = spot->code;
            frame.base = static_cast<uint32_t>(base);
            frame.printed = printed - (saved["printed"].Is<bool>() ? 1 : 0);
            if (saved["standsFor"].Is<int64_t>()) frame.standsFor = saved["standsFor"].AsCount();
            if (!stack.frames.empty() && frame.standsFor >= stack.frames.size()) Fail("a thread stands for nothing");
            stack.frames.push_back(frame);

            stack.registers.resize(base + body.registers);
            for (const auto& [name, local] : saved["locals"].As<json::Object>()) {
                for (size_t i = 0; i < body.localCount; ++i) {
                    if (body.locals[i] == name) stack.registers[base + i] = ReadValue(local, &stack.frames);
                }
            }
            base += body.localCount;
            for (size_t i = 0; i < heldCount; ++i) {
                stack.registers[base++] = ReadValue(held.As<json::Array>()[i], &stack.frames);
            }
        }
        return stack;
    }

    void ReadChoice(const json::Value& value, FlowState& flow) const {
        const std::string& name = value["choice"].As<std::string>();
        const auto place = tallies_.find(name);
        const auto found = place == tallies_.end() ? choices_.end() : choices_.find(place->second);
        if (found == choices_.end()) return;
        const uint32_t index = found->second;

        auto memory = std::make_shared<ChoiceMemory>();
        memory->choice = index;
        memory->text = value["output"].As<std::string>();
        memory->tags = ReadStrings(value["outputTags"]);
        memory->stack = ReadStack(value["frames"], 0);
        const uint32_t body = program_.places[program_.choices[index].place].body;
        if (memory->stack.frames.empty() || memory->stack.frames.back().body != body) Fail("a choice is out of place");

        Choice choice;
        choice.text = value["text"].As<std::string>();
        choice.tags = ReadStrings(value["tags"]);
        choice.index = static_cast<int>(value["index"].AsCount());
        choice.isFallback = program_.choices[index].fallback;
        choice.memory = std::move(memory);
        flow.choices.push_back(std::move(choice));
    }

    const Program& program_;
    std::unordered_map<std::string_view, uint32_t> tallies_;  // by their names
    std::unordered_map<uint32_t, uint32_t> choices_;          // by their places
};

}  // namespace

State FirstState(const Program& program, uint32_t seed) {
    State state;
    for (const Value& value : program.initialValues) state.globals.push_back(value.Detached());
    state.tallies.resize(program.places.size() + program.alternatives.size());
    state.random.seed = seed;
    FlowState& flow = state.flows[""];
    flow.stack.frames.emplace_back();
    flow.stack.frames.back().code = program.bodies[0].start;
    flow.stack.registers.resize(program.bodies[0].registers);
    flow.isRunning = true;
    return state;
}

std::string SaveState(const Program& program, const State& state) { return Writer(program, state).Write(); }

State LoadState(const Program& program, std::string_view text) { return Reader(program).Read(text); }

}  // namespace ink
