#include "ink/State.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "ink/Comparison.h"
#include "ink/Error.h"
#include "ink/Json.h"
#include "ink/Positions.h"

// The saved form of a story. It calls everything by name, so that a changed story can take it up.

namespace ink {
namespace {

using Type = Value::Type;

constexpr int VERSION = 1;
// Choices that the player has made since. Long stories would have saves as long as themselves otherwise.
constexpr uint32_t LONG_AGO = 64;
constexpr std::string_view FRAME_KINDS[] = {"main", "function", "line function", "tunnel", "thread", "former thread"};

// Values by name. What lies in a knot stands in an object of its own, named with the point: "knot.":{"stitch":1}.
class ByKnot {
  public:
    // For the value.
    std::string& Add(std::string_view name) {
        const std::string_view knot = name.substr(0, name.find('.') + 1);
        if (!last_ || last_->first != knot) last_ = &*texts_.try_emplace(knot).first;
        std::string& text = last_->second;
        text += text.empty() ? "" : ",";
        text += '"';
        text += name.substr(knot.size());
        text += "\":";
        return text;
    }
    void Write(std::string& out) const {
        char separator = '{';
        for (const auto& [knot, text] : texts_) {
            out += std::exchange(separator, ',');
            if (!knot.empty()) out.append("\"").append(knot).append("\":{");
            out += text;
            if (!knot.empty()) out += '}';
        }
        if (separator == '{') out += '{';
        out += '}';
    }
    // Also one without such objects.
    template <class Take>
    static void Read(const json::Value& values, Take take) {
        for (const auto& [name, value] : values.As<json::Object>()) {
            if (!value.Is<json::Object>()) {
                take(name, value);
                continue;
            }
            for (const auto& [rest, inner] : value.As<json::Object>()) take(name + rest, inner);
        }
    }

  private:
    std::map<std::string_view, std::string> texts_;  // "" for what lies in no knot
    std::pair<const std::string_view, std::string>* last_ = nullptr;
};

class Writer {
  public:
    Writer(const Program& program, const State& state)
        : program_(program), state_(state), isOutlined_(program.Bodies.size()), counted_(program.Bodies.size()) {}

    std::string Write() {
        out_.reserve(4096 + 32 * program_.PlaceNames.Count());
        out_ += "{\"version\":";
        json::WriteNumber(out_, int64_t{VERSION});
        Key("turn");
        json::WriteNumber(out_, int64_t{state_.Turn});
        Key("random");
        WritePair(out_, state_.Random.Seed, state_.Random.Position);
        Key("variables");
        WriteNamed(program_.Globals, [&](size_t i) -> const Value& { return state_.Globals[i]; });
        Key("counts");
        WriteCounts();
        Key("flow");
        json::WriteString(out_, state_.Flow);
        Key("flows");
        char separator = '{';
        for (const auto& [name, flow] : state_.Flows) {
            out_ += std::exchange(separator, ',');
            json::WriteString(out_, name);
            out_ += ':';
            WriteFlow(flow);
        }
        out_ += '}';
        WriteOutlines();
        out_ += '}';
        return std::move(out_);
    }

  private:
    void Key(std::string_view name, char before = ',') {
        out_ += before;
        out_ += '"';
        out_ += name;
        out_ += "\":";
    }

    static void WritePair(std::string& out, int64_t a, int64_t b) {
        out += '[';
        json::WriteNumber(out, a);
        out += ',';
        json::WriteNumber(out, b);
        out += ']';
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
        ByKnot counts;
        const auto write = [&](const TextTable& names, size_t first, bool isAlternative) {
            for (uint32_t i = 0; i < names.Count(); ++i) {
                const Tally& tally = state_.Tallies[first + i];
                if (tally.Count == 0) continue;
                WritePair(counts.Add(names[i]), tally.Count, tally.Detail);
                Counted& body = counted_[isAlternative ? program_.Alternatives[i].Body : program_.Places[i].Body];
                body.HasNumbers |= isAlternative || names[i].find(".*") != names[i].npos;
                if (!isAlternative) body.LastTurn = std::max(body.LastTurn, tally.Detail);
            }
        };
        write(program_.PlaceNames, 0, false);
        write(program_.AlternativeNames, program_.PlaceNames.Count(), true);
        counts.Write(out_);
    }

    // Of the bodies that the story stands in, or in which something is known by its number.
    void WriteOutlines() {
        Key("outlines");
        ByKnot digests;
        char separator = '{';
        for (uint32_t i = 0; i < program_.Bodies.size(); ++i) {
            if (!isOutlined_[i] && !counted_[i].HasNumbers) continue;
            const Body& body = program_.Bodies[i];
            const bool isLeft = !isOutlined_[i] && body.Entry() != NONE;
            if (isLeft && counted_[i].LastTurn + LONG_AGO < state_.Turn) {
                json::WriteString(digests.Add(body.Path), body.Digest);
                continue;
            }
            Key(body.Path, std::exchange(separator, ','));
            json::WriteString(out_, body.Outline);
        }
        if (separator == '{') out_ += '{';
        out_ += '}';
        Key("digests");
        digests.Write(out_);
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
                json::WriteString(out_, program_.PlaceNames[value.AsTarget()]);
                out_ += '}';
                break;
            case Type::Reference: {
                const auto [frame, slot] = value.AsReference();
                Key("variable", '{');
                json::WriteString(out_, frame == Value::Variable::GLOBAL
                                            ? program_.Globals[slot]
                                            : program_.Bodies[(*frames_)[frame].Body].Locals[slot]);
                if (frame != Value::Variable::GLOBAL) {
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
                        names.push_back(list.Definitions()->At(family).Name);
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
        out_ += flow.IsRunning ? "true" : "false";
        Key("text");
        json::WriteString(out_, flow.Text);
        Key("tags");
        WriteStrings(flow.Tags);
        if (flow.Previous != NONE) {
            Key("previous");
            json::WriteString(out_, PathAt(program_, flow.Previous));
            isOutlined_[BodyAt(program_, flow.Previous)] = true;
        }
        Key("output");
        json::WriteString(out_, flow.Output.RawText());
        Key("outputTags");
        WriteStrings(flow.Output.Tags());
        Key("frames");
        WriteStack(flow.Stack, flow.IsRunning, flow.Output.Printed());
        Key("choices");
        out_ += '[';
        for (size_t i = 0; i < flow.Choices.size(); ++i) {
            if (i > 0) out_ += ',';
            WriteChoice(flow.Choices[i]);
        }
        out_ += "]}";
    }

    void WriteStack(const CallStack& stack, bool isRunning, uint32_t printed) {
        frames_ = &stack.Frames;
        out_ += '[';
        for (size_t i = 0; i < stack.Frames.size(); ++i) {
            const Frame& frame = stack.Frames[i];
            const Body& body = program_.Bodies[frame.Body];
            const bool isTop = i + 1 == stack.Frames.size();
            isOutlined_[frame.Body] = true;
            if (i > 0) out_ += ',';
            Key("kind", '{');
            json::WriteString(out_, FRAME_KINDS[static_cast<int>(frame.What)]);
            Key("at");
            const bool isFinished = isTop && !isRunning;
            json::WriteString(out_, isFinished ? body.Path : PathAt(program_, BehindJumps(program_, frame.Code)));
            Key("locals");
            const Value* const registers = stack.Registers.data() + frame.Base;
            WriteNamed(body.Locals, [&](size_t local) -> const Value& { return registers[local]; });
            const size_t end = isTop ? frame.Base + body.LocalCount : stack.Frames[i + 1].Base;
            if (end > frame.Base + body.LocalCount) {
                Key("held");
                out_ += '[';
                for (size_t held = body.LocalCount; frame.Base + held < end; ++held) {
                    if (held > body.LocalCount) out_ += ',';
                    WriteValue(registers[held]);
                }
                out_ += ']';
            }
            if (frame.IsFunction() && frame.Printed != printed) {
                Key("printed");
                out_ += "true";
            }
            if (frame.What == Frame::Kind::Thread || frame.What == Frame::Kind::FormerThread) {
                Key("standsFor");
                json::WriteNumber(out_, int64_t{frame.StandsFor});
            }
            out_ += '}';
        }
        out_ += ']';
    }

    void WriteChoice(const Choice& choice) {
        const ChoiceMemory& memory = *choice.Memory;
        Key("choice", '{');
        json::WriteString(out_, program_.PlaceNames[program_.Choices[memory.Choice].Place]);
        Key("text");
        json::WriteString(out_, choice.Text);
        Key("tags");
        WriteStrings(choice.Tags);
        Key("index");
        json::WriteNumber(out_, int64_t{choice.Index});
        Key("output");
        json::WriteString(out_, memory.Text);
        Key("outputTags");
        WriteStrings(memory.Tags);
        Key("frames");
        WriteStack(memory.Stack, false, 0);
        out_ += '}';
    }

    const Program& program_;
    const State& state_;
    const std::vector<Frame>* frames_ = nullptr;  // of the stack that is being written
    // By body.
    struct Counted {
        bool HasNumbers = false;
        uint32_t LastTurn = 0;
    };
    std::vector<bool> isOutlined_;
    std::vector<Counted> counted_;
    std::string out_;
};

class Reader {
  public:
    explicit Reader(const Program& program) : program_(program) {
        for (uint32_t i = 0; i < program.PlaceNames.Count(); ++i) tallies_.emplace(program.PlaceNames[i], i);
        for (uint32_t i = 0; i < program.AlternativeNames.Count(); ++i) {
            tallies_.emplace(program.AlternativeNames[i], i + program.PlaceNames.Count());
        }
        for (uint32_t i = 0; i < program.Choices.size(); ++i) {
            const ChoicePoint& choice = program.Choices[i];
            choices_.emplace(choice.Place, i);
            choicesByStatement_.emplace(std::pair(program.Places[choice.Place].Body, choice.Statement), i);
        }
    }

    State Read(std::string_view text) {
        const json::Value root = json::Parse(text);
        State state = ReadMemory(root);
        state.Flow = root["flow"].As<std::string>();
        state.Flows.clear();
        for (const auto& [name, value] : root["flows"].As<json::Object>()) ReadFlow(value, state.Flows[name]);
        if (!state.Flows.contains(state.Flow) || !state.Flows.contains("")) Fail("a flow is missing");
        return state;
    }

    // All but where the story is: that is as at its beginning.
    State ReadMemoryOfAnother(const json::Value& root) {
        isAnother_ = true;
        return ReadMemory(root);
    }

    bool KnowsPlace(std::string_view text) const {
        const json::Value root = json::Parse(text);
        for (const json::Value& frame : root["flows"][root["flow"].As<std::string>()]["frames"].As<json::Array>()) {
            if (!FindBody(program_, Path(frame["at"].As<std::string>()).Body)) return false;
        }
        return true;
    }

  private:
    State ReadMemory(const json::Value& root) {
        if (!root.Is<json::Object>() || !root["version"].Is<int64_t>()) Fail("it has no version");
        if (root["version"].As<int64_t>() != VERSION) Fail("it was made by another version of the game");
        for (const char* const member : {"outlines", "digests"}) {
            if (!root[member].Is<json::Object>()) continue;
            ByKnot::Read(root[member], [this](const std::string& path, const json::Value& outline) {
                outlines_.emplace(path, outline.As<std::string>());
            });
        }
        State state = FirstState(program_, 0);
        state.Turn = root["turn"].AsCount();
        std::tie(state.Random.Seed, state.Random.Position) = ReadPair(root["random"]);
        for (const auto& [name, value] : root["variables"].As<json::Object>()) {
            for (size_t i = 0; i < program_.Globals.size(); ++i) {
                if (program_.Globals[i] != name) continue;
                Value read = ReadValue(value);
                if (!read.Is(Type::Nothing)) state.Globals[i] = std::move(read);
            }
        }
        ByKnot::Read(root["counts"], [&](const std::string& name, const json::Value& value) {
            const auto tally = FindTally(name);
            if (tally) std::tie(state.Tallies[*tally].Count, state.Tallies[*tally].Detail) = ReadPair(value);
        });
        return state;
    }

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
            if (place == tallies_.end() || place->second >= program_.Places.size()) return {};
            return Value::Target(place->second);
        }
        if (const json::Value& variable = value["variable"]; variable.Is<std::string>()) {
            return ReadReference(variable.As<std::string>(), value["frame"], frames);
        }
        return ReadList(value);
    }

    Value ReadReference(const std::string& name, const json::Value& frame, const std::vector<Frame>* frames) const {
        uint32_t index = Value::Variable::GLOBAL;
        const std::vector<std::string>* names = &program_.Globals;
        if (!frame.Is<std::nullptr_t>()) {
            index = frame.AsCount();
            if (!frames || index >= frames->size()) Fail("a reference leads nowhere");
            names = &program_.Bodies[(*frames)[index].Body].Locals;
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
            const auto family = program_.Lists->FindFamily(name.substr(0, point));
            if (!family) continue;
            List one(program_.Lists, *family);
            if (const auto item = program_.Lists->FindItem(*family, name.substr(point + 1))) one.AddItem(*item);
            list = list + one;
        }
        if (value["families"].Is<json::Array>()) {
            for (const std::string& name : ReadStrings(value["families"])) {
                if (const auto family = program_.Lists->FindFamily(name)) list.Remember(program_.Lists, {*family});
            }
        }
        return list;
    }

    // --- Places

    // A body as the state knew it.
    struct FormerBody {
        uint32_t Now;
        std::optional<Comparison> Statements;  // none in states without outlines
        bool IsChanged = false;
    };
    struct FoundPlace {
        uint32_t Body;
        const Spot* Spot;
        bool IsOwn;  // else it is only near
    };

    const FormerBody* FindFormerBody(std::string_view path) {
        const auto [entry, isNew] = formerBodies_.try_emplace(std::string(path));
        if (!isNew) return entry->second ? &*entry->second : nullptr;
        const auto outline = outlines_.find(entry->first);
        auto now = FindBody(program_, path);
        const bool isDigest = outline != outlines_.end() && IsDigest(outline->second);
        if (!now && outline != outlines_.end() && !isDigest && !isAnother_) now = FindAlike(outline->second);
        const bool isGone = !now;
        // The start of its knot is the nearest that is left.
        if (isGone) now = FindBody(program_, std::string(path.substr(0, path.find('.'))) + ".0");
        if (!now) return nullptr;
        FormerBody& body = entry->second.emplace(FormerBody{*now, {}, true});
        if (isGone || (isDigest && outline->second != program_.Bodies[*now].Digest)) {
            body.Statements.emplace("", "");
        } else if (isDigest) {
            body.IsChanged = false;
        } else if (outline != outlines_.end()) {
            body.IsChanged = outline->second != program_.Bodies[*now].Outline;
            body.Statements.emplace(outline->second, program_.Bodies[*now].Outline);
        }
        return &*entry->second;
    }

    // A body that was given another name.
    std::optional<uint32_t> FindAlike(std::string_view outline) const {
        std::optional<uint32_t> best;
        float most = 0.5;
        for (uint32_t i = 0; i < program_.Bodies.size(); ++i) {
            const float likeness = Likeness(outline, program_.Bodies[i].Outline);
            if (likeness <= most) continue;
            most = likeness;
            best = i;
        }
        return best;
    }

    std::optional<FoundPlace> FindPlace(std::string_view text, uint32_t held) {
        const Path path(text);
        const FormerBody* const body = FindFormerBody(path.Body);
        if (!body) return {};
        Comparison::Place place{path.Statement, true, true};
        if (body->Statements) place = body->Statements->Find(path.Statement, path.Part > 0);
        FoundPlace found{body->Now, nullptr, place.IsOwn};
        if (place.IsOwn && !place.IsUnchanged && path.Part > 0 && (held == 0 || held == NONE)) {
            // A choice that was taken goes on behind what its offer has said.
            const auto choice = choicesByStatement_.find({body->Now, place.Statement});
            if (choice != choicesByStatement_.end()) {
                found.Spot = &SpotAt(program_, program_.Choices[choice->second].Code);
                return found;
            }
        }
        found.Spot =
            FindSpot(program_, body->Now, place.Statement, place.IsOwn ? path.Part : 0, place.IsOwn ? held : 0);
        if (!found.Spot) {
            found.IsOwn = false;
            found.Spot = FindSpot(program_, body->Now, place.Statement, 0);
        }
        if (!found.Spot) found.Spot = FindSpot(program_, body->Now, 0, 0);
        return found;
    }

    std::optional<uint32_t> FindChoice(std::string_view name) {
        if (const size_t number = name.rfind(".*"); number != name.npos) {
            const FormerBody* const body = FindFormerBody(name.substr(0, number));
            if (body && body->Statements) {
                uint32_t index = 0;
                std::from_chars(name.data() + number + 2, name.data() + name.size(), index);
                const auto statement = body->Statements->OwnOfChoice(index);
                if (!statement) return {};
                const auto choice = choicesByStatement_.find({body->Now, *statement});
                return choice == choicesByStatement_.end() ? std::nullopt : std::optional(choice->second);
            }
        }
        const auto place = tallies_.find(name);
        const auto choice = place == tallies_.end() ? choices_.end() : choices_.find(place->second);
        return choice == choices_.end() ? std::nullopt : std::optional(choice->second);
    }

    std::optional<uint32_t> FindTally(std::string_view name) {
        if (name.find(".*") != name.npos) {
            const auto choice = FindChoice(name);
            return choice ? std::optional(program_.Choices[*choice].Place) : std::nullopt;
        }
        std::string now(name);
        if (const size_t number = name.rfind(".~"); number != name.npos) {
            const Path path(name);
            const FormerBody* const body = FindFormerBody(path.Body);
            if (body && body->Statements) {
                const auto statement = body->Statements->Own(path.Statement);
                if (!statement) return {};
                now = program_.Bodies[body->Now].Path + "." + std::to_string(*statement) +
                      std::string(name.substr(number));
            }
        }
        const auto tally = tallies_.find(now);
        return tally == tallies_.end() ? std::nullopt : std::optional(tally->second);
    }

    // --- Flows

    void ReadFlow(const json::Value& value, FlowState& flow) {
        flow.IsRunning = value["running"].As<bool>();
        flow.Text = value["text"].As<std::string>();
        flow.Tags = ReadStrings(value["tags"]);
        if (value["previous"].Is<std::string>()) {
            const auto previous = FindPlace(value["previous"].As<std::string>(), NONE);
            if (previous) flow.Previous = previous->Spot->Code;
        }
        const std::string& output = value["output"].As<std::string>();
        flow.Output.Print(output, output.find_first_not_of(" \t\n") != output.npos);
        for (std::string& tag : ReadStrings(value["outputTags"])) flow.Output.AddTag(std::move(tag));
        flow.Stack = ReadStack(value["frames"], flow.Output.Printed());
        if (flow.Stack.Frames.empty() && flow.IsRunning) Fail("a running flow has no position");

        if (outlines_.empty() && flow.IsRunning && value["previous"].Is<std::string>()) {
            Reorient(value["previous"].As<std::string>(), value["frames"].As<json::Array>().back()["at"], flow);
        }

        const auto& choices = value["choices"].As<json::Array>();
        for (const json::Value& choice : choices) ReadChoice(choice, flow);
        const auto isShown = [](const Choice& choice) { return !choice.IsFallback; };
        if (flow.Choices.size() < choices.size() && std::none_of(flow.Choices.begin(), flow.Choices.end(), isShown)) {
            AskAgain(value, flow);
        }
    }

    // A state without outlines knows its place by numbers only, but also what was said last. When something else stands
    // there now, the story goes on behind that line.
    void Reorient(const std::string& previous, const json::Value& at, FlowState& flow) const {
        const Path line(previous), next(at.As<std::string>());
        Frame& frame = flow.Stack.Frames.back();
        if (line.Body != next.Body || program_.Bodies[frame.Body].Path != line.Body) return;
        const std::string text = Tidied(flow.Text);
        // Behind a question, the story has come as far as its last answer.
        const bool isAnswered = next.Part != 0 || next.Statement < line.Statement;
        if (!isAnswered) {
            const auto now = FindLine(program_, frame.Body, text, line.Statement);
            if (!now) return;
            const size_t end = program_.Code.size();
            for (uint32_t code = program_.Bodies[frame.Body].Start; code < end; ++code) {
                if (program_.Code[code].Op != Op::EndLine || SpotAt(program_, code).Statement != *now) continue;
                frame.Code = code + 1;
                return;
            }
            return;
        }
        // An answer was given: to the question behind the line, as far from its last answer as it was.
        const auto question = FindLine(program_, frame.Body, text, next.Statement);
        if (!question) return;
        uint32_t last = NONE;
        for (uint32_t i = 0; i < program_.Choices.size(); ++i) {
            const ChoicePoint& choice = program_.Choices[i];
            if (program_.Places[choice.Place].Body != frame.Body || choice.Statement <= *question) continue;
            if (last == NONE || choice.Previous == last) last = i;
        }
        for (uint32_t i = last; i != NONE; i = program_.Choices[i].Previous) {
            const ChoicePoint& choice = program_.Choices[i];
            // An answer that says nothing itself has been left already.
            const uint32_t fromLast = program_.Choices[last].Statement - choice.Statement;
            const uint32_t wasFromLast = line.Statement - next.Statement;
            if (next.Part == 0 ? fromLast < wasFromLast : fromLast != wasFromLast) continue;
            frame.Code = choice.Code;
            return;
        }
    }

    // None of the answers is left: the question is asked anew.
    void AskAgain(const json::Value& value, FlowState& flow) {
        const json::Value& previous = value["previous"];
        std::vector<Frame>& frames = flow.Stack.Frames;
        if (!previous.Is<std::string>() || frames.empty()) Fail("none of the choices exists any more");
        Path path(previous.As<std::string>());
        const FormerBody* body = FindFormerBody(path.Body);
        // Functions ask nothing: it was asked where the outermost one was called.
        while (frames.back().IsFunction()) frames.pop_back();
        if (body && program_.Bodies[body->Now].IsFunction) {
            path = Path(value["frames"].As<json::Array>()[frames.size() - 1]["at"].As<std::string>());
            body = FindFormerBody(path.Body);
        }
        if (!body) Fail("none of the choices exists any more");
        const uint32_t statement = body->Statements ? body->Statements->FindQuestion(path.Statement).Statement : 0;
        Frame& frame = frames.back();
        if (frame.Body != body->Now) {
            frame.Body = body->Now;
            std::vector<Value>& registers = flow.Stack.Registers;
            registers.resize(std::max<size_t>(registers.size(), frame.Base + program_.Bodies[frame.Body].Registers));
            for (size_t i = frame.Base; i < registers.size(); ++i) registers[i].Clear();
            FillLocals(flow.Stack, frame);
        }
        frame.Code = FindSpot(program_, frame.Body, statement, 0)->Code;
        flow.Choices.clear();
        flow.IsRunning = true;
    }

    // What the new version has set before its story comes to a place, it has not set in one that comes from elsewhere.
    void FillLocals(CallStack& stack, const Frame& frame) const {
        const Body& body = program_.Bodies[frame.Body];
        const uint32_t end = frame.Body + 1 == program_.Bodies.size() ? static_cast<uint32_t>(program_.Code.size())
                                                                      : program_.Bodies[frame.Body + 1].Start;
        for (uint32_t i = 0; i < body.LocalCount; ++i) {
            Value& local = stack.Registers[frame.Base + i];
            if (!local.Is(Type::Nothing) || body.Locals[i].starts_with('&')) continue;
            if (i < body.ParameterCount && body.Parameters[i].Reference) continue;
            local = Value(0);
            // The first constant that it is given, if any.
            for (uint32_t code = body.Start + 1; code < end; ++code) {
                const Instruction &assignment = program_.Code[code], &value = program_.Code[code - 1];
                if (assignment.Op != Op::Assign || assignment.A != i || assignment.B != value.A) continue;
                if (value.Op == Op::Integer) local.SetInteger(static_cast<int32_t>(value.Wide()));
                if (value.Op == Op::Constant) local = program_.Constants[value.Wide()].Detached();
                break;
            }
        }
    }

    CallStack ReadStack(const json::Value& value, uint32_t printed) {
        CallStack stack;
        const auto& frames = value.As<json::Array>();
        stack.Frames.reserve(frames.size());  // and no more: the machine checks the depth when there is no room
        size_t base = 0;
        for (size_t index = 0; index < frames.size(); ++index) {
            const json::Value& saved = frames[index];
            Frame frame;
            const auto kind =
                std::find(std::begin(FRAME_KINDS), std::end(FRAME_KINDS), saved["kind"].As<std::string>());
            frame.What = static_cast<Frame::Kind>(kind - std::begin(FRAME_KINDS));
            if (kind == std::end(FRAME_KINDS) || (frame.What == Frame::Kind::Main) != stack.Frames.empty()) {
                Fail("its call stack is out of order");
            }
            const json::Value& held = saved["held"];
            const size_t heldCount = held.Is<json::Array>() ? held.As<json::Array>().size() : 0;
            const std::string& at = saved["at"].As<std::string>();
            const auto place = FindPlace(at, static_cast<uint32_t>(heldCount));
            if (!place || program_.Bodies[place->Body].IsFunction != frame.IsFunction()) {
                if (stack.Frames.empty()) Fail("the story has no \"" + at + "\" any more");
                // It is over, and the story goes on where it was called.
                if (frame.IsFunction()) BeginStatement(stack.Frames.back());
                break;
            }
            const Body& body = program_.Bodies[place->Body];
            frame.Body = place->Body;
            frame.Code = place->Spot->Code;
            frame.Base = static_cast<uint32_t>(base);
            frame.Printed = printed - (saved["printed"].Is<bool>() ? 1 : 0);
            if (saved["standsFor"].Is<int64_t>()) frame.StandsFor = saved["standsFor"].AsCount();
            if (!stack.Frames.empty() && frame.StandsFor >= stack.Frames.size()) Fail("a thread stands for nothing");
            stack.Frames.push_back(frame);

            // Those below may need more room than the innermost one.
            stack.Registers.resize(std::max(stack.Registers.size(), base + body.Registers));
            for (const auto& [name, local] : saved["locals"].As<json::Object>()) {
                for (size_t i = 0; i < body.LocalCount; ++i) {
                    if (body.Locals[i] == name) stack.Registers[base + i] = ReadValue(local, &stack.Frames);
                }
            }
            const FormerBody* const former = FindFormerBody(Path(at).Body);
            if (former->IsChanged) FillLocals(stack, frame);
            base += body.LocalCount;
            // Of a line that is gone or has other logic now, nothing is left half-way.
            const bool isCalling =
                index + 1 < frames.size() && frames[index + 1]["kind"].As<std::string>().ends_with("function");
            if (!place->IsOwn && (isCalling || heldCount > 0)) break;
            for (size_t i = 0; i < heldCount; ++i) {
                stack.Registers[base++] = ReadValue(held.As<json::Array>()[i], &stack.Frames);
            }
        }
        return stack;
    }

    void BeginStatement(Frame& frame) const {
        const Spot* const start = FindSpot(program_, frame.Body, SpotAt(program_, frame.Code).Statement, 0);
        if (start) frame.Code = start->Code;
    }

    void ReadChoice(const json::Value& value, FlowState& flow) {
        const auto found = FindChoice(value["choice"].As<std::string>());
        if (!found) return;
        const uint32_t index = *found;

        auto memory = std::make_shared<ChoiceMemory>();
        memory->Choice = index;
        memory->Text = value["output"].As<std::string>();
        memory->Tags = ReadStrings(value["outputTags"]);
        memory->Stack = ReadStack(value["frames"], 0);
        const uint32_t body = program_.Places[program_.Choices[index].Place].Body;
        if (memory->Stack.Frames.empty() || memory->Stack.Frames.back().Body != body) return;

        Choice choice;
        choice.Text = value["text"].As<std::string>();
        choice.Tags = ReadStrings(value["tags"]);
        choice.Index = static_cast<int>(value["index"].AsCount());
        choice.IsFallback = program_.Choices[index].Fallback;
        choice.Memory = std::move(memory);
        flow.Choices.push_back(std::move(choice));
    }

    const Program& program_;
    std::unordered_map<std::string_view, uint32_t> tallies_;                // by their names
    std::unordered_map<uint32_t, uint32_t> choices_;                        // by their places
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> choicesByStatement_;  // and body
    std::unordered_map<std::string, std::string> outlines_;                 // of the bodies as they were, by path
    bool isAnother_ = false;  // the state is of another story, where a likeness means nothing
    std::unordered_map<std::string, std::optional<FormerBody>> formerBodies_;
};

}  // namespace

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

std::string SaveState(const Program& program, const State& state) { return Writer(program, state).Write(); }

State LoadState(const Program& program, std::string_view text) { return Reader(program).Read(text); }

State FollowState(const Program& program, std::string_view text) {
    return Reader(program).ReadMemoryOfAnother(json::Parse(text));
}

bool KnowsPlaceOf(const Program& program, std::string_view text) { return Reader(program).KnowsPlace(text); }

}  // namespace ink
