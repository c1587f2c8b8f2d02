#include "ink/Machine.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "ink/Operations.h"

// The loop that runs instructions.

namespace ink {
namespace {

using Type = Value::Type;

bool AreIntegers(const Value& a, const Value& b) { return a.Is(Type::Integer) && b.Is(Type::Integer); }
bool AreFloats(const Value& a, const Value& b) { return a.Is(Type::Float) && b.Is(Type::Float); }

const Value& Present(const Value& value) {
    if (value.Is(Type::Nothing)) throw Error("A value is missing");
    return value;
}

// An empty list remembers the families that the variable knew.
void Assign(Value& variable, const Value& value) {
    if (Present(value).Is(Type::List) && variable.Is(Type::List) && value.AsList().IsEmpty()) {
        List list = value.AsList();
        list.Remember(variable.AsList().Definitions(), variable.AsList().KnownFamilies());
        variable = Value(std::move(list));
    } else {
        variable = value;
    }
}

Operator OperatorOf(Op op) { return static_cast<Operator>(static_cast<int>(op) - static_cast<int>(Op::Add)); }

}  // namespace

void Machine::Run(size_t floor) {
    const Program& program = *program_;
    const Instruction* const code = program.code.data();
    const Value* const constants = constants_.data();
    CallStack& stack = flow_->stack;
    const bool makesLines = floor == 0;  // not just a function for the host

    const Instruction* pc = nullptr;
    Value* r = nullptr;
    const auto load = [&] {
        const Frame& frame = stack.frames.back();
        pc = code + frame.code;
        r = stack.registers.data() + frame.base;
    };
    const auto last = [&](uint16_t operand) -> const Value& {
        return operand & kIsConstant ? constants[operand - kIsConstant] : r[operand];
    };
    const auto holds = [&](auto compare, Operator operation, const Value& a, const Value& b) -> bool {
        if (AreIntegers(a, b)) return compare(a.AsInteger(), b.AsInteger());
        if (AreFloats(a, b)) return compare(a.AsFloat(), b.AsFloat());
        return Combined(operation, a, b).AsBoolean();
    };
    const auto store = [&] { stack.frames.back().code = static_cast<uint32_t>(pc - code); };
    const auto stop = [&] {
        flow_->isRunning = false;
        flow_->previous = static_cast<uint32_t>(pc - code) - 1;
    };
    load();

    try {
        for (;;) {
            const Instruction i = *pc++;
            switch (i.op) {
                case Op::Constant:
                    r[i.a] = constants[i.Wide()];
                    break;
                case Op::Integer:
                    r[i.a].SetInteger(static_cast<int32_t>(i.Wide()));
                    break;
                case Op::Copy:
                    r[i.a] = Present(r[i.b]);
                    break;
                case Op::Assign:
                    Assign(r[i.a], r[i.b]);
                    break;
                case Op::GetGlobal:
                    r[i.a] = state.globals[i.Wide()];
                    break;
                case Op::SetGlobal: {
                    const uint32_t index = i.Wide();
                    if (globalEpochs_[index] != epoch_) RememberGlobal(index);
                    Assign(state.globals[index], r[i.a]);
                    break;
                }
                case Op::GetReference:
                    r[i.a] = Present(Variable(r[i.b]));
                    break;
                case Op::SetReference:
                    Assign(ChangeableVariable(r[i.a]), r[i.b]);
                    break;
                case Op::ReferToLocal:
                    r[i.a] = Value::Reference({static_cast<uint32_t>(stack.frames.size()) - 1, i.b});
                    break;
                case Op::ReferToGlobal:
                    r[i.a] = Value::Reference({Value::Variable::kGlobal, i.Wide()});
                    break;
                case Op::CopyReference:
                    r[i.a] = r[i.b];
                    break;
                case Op::Visits:
                    r[i.a].SetInteger(static_cast<int32_t>(state.tallies[i.Wide()].count));
                    break;

                case Op::Add: {
                    const Value& right = last(i.c);
                    if (AreIntegers(r[i.b], right)) {
                        r[i.a].SetInteger(WrappedSum(r[i.b].AsInteger(), right.AsInteger()));
                    } else if (AreFloats(r[i.b], right)) {
                        r[i.a].SetFloat(r[i.b].AsFloat() + right.AsFloat());
                    } else {
                        Add(r[i.a], r[i.b], right);
                    }
                    break;
                }
                case Op::Subtract: {
                    const Value& right = last(i.c);
                    if (AreIntegers(r[i.b], right)) {
                        r[i.a].SetInteger(WrappedDifference(r[i.b].AsInteger(), right.AsInteger()));
                    } else {
                        r[i.a] = Combined(Operator::Subtract, r[i.b], right);
                    }
                    break;
                }
                case Op::Multiply: {
                    const Value& right = last(i.c);
                    if (AreIntegers(r[i.b], right)) {
                        r[i.a].SetInteger(WrappedProduct(r[i.b].AsInteger(), right.AsInteger()));
                    } else {
                        r[i.a] = Combined(Operator::Multiply, r[i.b], right);
                    }
                    break;
                }
                case Op::Remainder: {
                    const Value& right = last(i.c);
                    if (AreIntegers(r[i.b], right) && right.AsInteger() > 0) {
                        r[i.a].SetInteger(r[i.b].AsInteger() % right.AsInteger());
                    } else {
                        r[i.a] = Combined(Operator::Remainder, r[i.b], right);
                    }
                    break;
                }
                case Op::Divide:
                case Op::Equal:
                case Op::NotEqual:
                case Op::Less:
                case Op::LessOrEqual:
                case Op::Greater:
                case Op::GreaterOrEqual:
                case Op::Contains:
                case Op::Lacks:
                case Op::Intersect:
                case Op::And:
                case Op::Or:
                    r[i.a] = Combined(OperatorOf(i.op), r[i.b], last(i.c));
                    break;
                case Op::Negate:
                    r[i.a] = Negated(r[i.b]);
                    break;
                case Op::Not:
                    r[i.a] = Value(!IsTrue(r[i.b]));
                    break;
                case Op::ItemByNumber: {
                    List list(program.lists, i.Wide());
                    const auto item = program.lists->FindNumber(i.Wide(), ToInteger(r[i.a]));
                    if (item) list.AddItem(*item);
                    r[i.a] = Value(std::move(list));
                    break;
                }
                case Op::EmptyOfFamily:
                    r[i.a] = Value(List(program.lists, i.Wide()));
                    break;
                case Op::Builtin:
                    CallBuiltin(static_cast<Builtin>(i.b), r + i.a);
                    break;

                case Op::Jump:
                    pc = code + i.Wide();
                    break;
                case Op::JumpBack:
                    Charge(1 + static_cast<size_t>(pc - code - i.Wide()) / 32);
                    pc = code + i.Wide();
                    break;
                case Op::JumpUnless:
                    if (!IsTrue(r[i.a])) pc = code + i.Wide();
                    break;
                case Op::UnlessEqual:
                    pc = holds(std::equal_to(), Operator::Equal, r[i.a], last(i.b)) ? pc + 1 : code + pc->Wide();
                    break;
                case Op::UnlessNotEqual:
                    pc = holds(std::not_equal_to(), Operator::NotEqual, r[i.a], last(i.b)) ? pc + 1 : code + pc->Wide();
                    break;
                case Op::UnlessLess:
                    pc = holds(std::less(), Operator::Less, r[i.a], last(i.b)) ? pc + 1 : code + pc->Wide();
                    break;
                case Op::UnlessLessOrEqual:
                    pc =
                        holds(std::less_equal(), Operator::LessOrEqual, r[i.a], last(i.b)) ? pc + 1 : code + pc->Wide();
                    break;
                case Op::UnlessGreater:
                    pc = holds(std::greater(), Operator::Greater, r[i.a], last(i.b)) ? pc + 1 : code + pc->Wide();
                    break;
                case Op::UnlessGreaterOrEqual:
                    pc = holds(std::greater_equal(), Operator::GreaterOrEqual, r[i.a], last(i.b)) ? pc + 1
                                                                                                  : code + pc->Wide();
                    break;
                case Op::Visit:
                    CountVisit(i.Wide());
                    break;
                case Op::Pick:
                    pc = code + pc[PickElement(i.Wide())].Wide();
                    break;

                case Op::Call:
                case Op::CallOnLine: {
                    store();
                    const Frame::Kind kind = i.op == Op::Call ? Frame::Kind::Function : Frame::Kind::LineFunction;
                    Push(kind, i.Wide(), stack.frames.back().base + i.a);
                    load();
                    break;
                }
                case Op::CallHost:
                case Op::CallHostOnLine: {
                    store();
                    const Frame::Kind fallback =
                        i.op == Op::CallHost ? Frame::Kind::Function : Frame::Kind::LineFunction;
                    if (!CallHost(i.Wide(), stack.frames.back().base + i.a, fallback, makesLines)) {
                        return GoBackToBookmark();
                    }
                    load();
                    break;
                }
                case Op::ReturnNothing:
                    r->Clear();
                    [[fallthrough]];
                case Op::Return:
                    Return(r[i.a]);
                    if (stack.frames.size() == floor) return;
                    load();
                    break;
                case Op::Divert:
                    store();
                    Divert(r[i.b], stack.frames.back().base + i.a, i.c);
                    load();
                    break;
                case Op::Tunnel:
                case Op::Thread:
                    store();
                    Start(i.op == Op::Tunnel ? Frame::Kind::Tunnel : Frame::Kind::Thread, r[i.b],
                          stack.frames.back().base + i.a, i.c);
                    load();
                    break;
                case Op::LeaveTunnel:
                    LeaveTunnel();
                    load();
                    break;
                case Op::LeaveTunnelTo:
                    LeaveTunnelTo(r[i.b], stack.frames.back().base + i.a, i.c);
                    load();
                    break;
                case Op::OutOfContent:
                case Op::AwaitChoice:
                case Op::OutOfText:
                case Op::Done:
                    store();
                    if (i.op == Op::OutOfContent) RunOutOfContent();
                    if (i.op == Op::AwaitChoice && flow_->choices.empty() && IsUsedUp(i.Wide())) {
                        Warn("All choices here are used up");
                    }
                    if (!EndBranch()) return stop();
                    load();
                    break;
                case Op::End:
                    store();
                    flow_->choices.clear();
                    return stop();

                case Op::Text: {
                    if (!i.a && collecting_ == 0) {
                        output_->PrintBlank();
                        break;
                    }
                    if (StartsNextLine()) return GoBackToBookmark();
                    const std::string_view text = program.texts[i.Wide()];
                    Charge(1 + text.size());
                    output_->Print(text, i.a);
                    break;
                }
                case Op::Print:
                    if (r[i.a].Is(Type::Nothing) && i.b) break;
                    if (!Print(r[i.a])) return GoBackToBookmark();
                    break;
                case Op::EndLine: {
                    const Frame& frame = stack.frames.back();
                    const bool startsFunction = frame.IsFunction() && frame.printed == output_->Printed();
                    if (startsFunction || !output_->EndLine() || collecting_ > 0) break;
                    store();
                    if (pc->op == Op::Text && pc->a) {  // certainly the next line
                        flow_->previous = static_cast<uint32_t>(pc - code) - 1;
                        return;
                    }
                    SetBookmark();
                    break;
                }
                case Op::Glue:
                    output_->Glue();
                    if (collecting_ == 0) bookmark_.isSet = false;
                    break;
                case Op::BeginText:
                    StartCollecting();
                    break;
                case Op::EndText:
                    r[i.a] = Value(output_->RawText());
                    StopCollecting();
                    break;
                case Op::EndTag: {
                    std::string tag = Tidied(output_->RawText());
                    Charge(32 + tag.size());
                    StopCollecting();
                    output_->AddTag(std::move(tag));
                    break;
                }
                case Op::SplitChoice:
                    output_->Split();
                    break;
                case Op::SkipChoice: {
                    const uint32_t place = program.choices[i.Wide()].place;
                    pc = state.tallies[place].count > 0 ? code + pc->Wide() : pc + 1;
                    break;
                }
                case Op::Offer:
                    store();
                    Offer(i.Wide());
                    break;
            }
        }
    } catch (const Error& error) {
        store();
        if (inHost_) throw;  // the host's own, which leaves as it is
        throw Error(Locate(static_cast<uint32_t>(pc - code) - 1) + error.what());
    } catch (...) {
        store();
        throw;
    }
}

// --- Frames

void Machine::Reserve(size_t registers) {
    std::vector<Value>& all = flow_->stack.registers;
    if (all.size() < registers) all.resize(std::max(registers, 2 * all.size()));
}

// Starts a body whose arguments lie at `base`.
void Machine::Push(Frame::Kind kind, uint32_t body, uint32_t base) {
    constexpr size_t kDeepest = 10'000;
    std::vector<Frame>& frames = flow_->stack.frames;
    if (frames.size() >= kDeepest) throw Error("The call stack is too deep; does this recursion ever end?");
    const auto below = static_cast<uint32_t>(frames.size()) - 1;
    frames.push_back({kind, body, program_->bodies[body].start, base, output_->Printed(), below});
    SetLocals();
}

// Prepares the locals of the innermost frame, the first of which are its arguments.
void Machine::SetLocals() {
    const Frame& frame = flow_->stack.frames.back();
    const Body& body = program_->bodies[frame.body];
    Charge(body.effort);
    Reserve(frame.base + body.registers);
    Value* const r = flow_->stack.registers.data() + frame.base;
    for (uint32_t i = body.parameterCount; i < body.localCount; ++i) r[i].Clear();
    if (!body.hasReferences) return;
    // A value instead of a reference gets a variable of its own.
    for (uint32_t i = 0; i < body.parameterCount; ++i) {
        const Parameter& parameter = body.parameters[i];
        if (!parameter.reference || r[i].Is(Type::Reference)) continue;
        r[parameter.home] = std::move(r[i]);
        r[i] = Value::Reference({static_cast<uint32_t>(flow_->stack.frames.size()) - 1, parameter.home});
    }
}

// Ends a function. Its result takes the place of the first argument.
void Machine::Return(Value& result) {
    CallStack& stack = flow_->stack;
    const Frame& frame = stack.frames.back();
    if (bookmark_.isSet && stack.frames.size() > 1) RememberFrames(stack.frames.size() - 2);
    stack.registers[frame.base] = std::move(result);
    // In the middle of a line, the text of a function joins it.
    if (output_->LineEnded() && frame.kind == Frame::Kind::Function && output_->Printed() != frame.printed) {
        output_->JoinLines();
        if (collecting_ == 0) bookmark_.isSet = false;
    }
    stack.frames.pop_back();
}

void Machine::RunLine() {
    steps_ = stepLimit;
    bookmark_.isSet = false;
    try {
        Run(0);
    } catch (...) {
        inHost_ = false;
        // What fails behind a complete line fails again when the next one is made.
        if (bookmark_.isSet) return GoBackToBookmark();
        while (collecting_ > 0) StopCollecting();
        flow_->isRunning = false;
        throw;
    }
    bookmark_.isSet = false;
}

Value Machine::RunFunction(uint32_t body, const std::vector<Value>& arguments, std::string* printed) {
    if (hostCalls_ == 0) steps_ = stepLimit;
    CallStack& stack = flow_->stack;
    const size_t floor = stack.frames.size();
    const size_t collecting = collecting_;
    const bool inHost = std::exchange(inHost_, false);
    const auto unwind = [&] {
        stack.frames.resize(floor);
        while (collecting_ > collecting) StopCollecting();
        inHost_ = inHost;
    };
    try {
        const uint32_t base = FirstFreeRegister();
        Reserve(base + arguments.size());
        for (size_t i = 0; i < arguments.size(); ++i) stack.registers[base + i] = Adopted(arguments[i]);
        StartCollecting();
        Push(Frame::Kind::Function, body, base);
        Run(floor);
        Value result = std::move(stack.registers[base]);
        if (printed) *printed = Tidied(output_->RawText());
        unwind();
        return result;
    } catch (...) {
        unwind();
        throw;
    }
}

// What the fast cases of the loop leave over.
Value Machine::Combined(Operator operation, const Value& left, const Value& right) {
    const auto size = [](const Value& value) -> size_t {
        if (value.Is(Type::List)) return 32 * value.AsList().Count();
        return value.Is(Type::String) ? value.AsString().size() : 1;
    };
    const bool searches = operation == Operator::Contains || operation == Operator::Lacks;
    Charge((searches ? size(left) * size(right) : size(left) + size(right)) / 32);
    return Apply(operation, left, right);
}

// Joins text without needless copies: a string that only the target holds grows in place.
void Machine::Add(Value& target, const Value& left, const Value& right) {
    constexpr size_t kLongestText = 1 << 24;
    const bool joinsText = left.Is(Type::String) && (right.Is(Type::String) || right.Is(Type::Integer));
    if (!joinsText || (&target == &right && &target != &left)) {
        target = Combined(Operator::Add, left, right);
    } else {
        const TextForm addition(right);
        if (&target != &left) target = left;
        Charge(target.Append(addition.View()) / 32);
    }
    if (target.Is(Type::String) && target.AsString().size() > kLongestText) throw Error("This text is too long");
}

// False when the text would begin the next line.
bool Machine::Print(const Value& value) {
    if (value.Is(Type::Nothing) || value.Is(Type::Target)) {
        throw Error("Cannot print " + std::string(NameOf(value.GetType())));
    }
    const TextForm form(value);
    const std::string_view text = form.View();
    const bool isVisible = text.find_first_not_of(" \t\n") != text.npos;
    if (isVisible && StartsNextLine()) return false;
    Charge(1 + text.size());
    output_->Print(text, isVisible);
    return true;
}

}  // namespace ink
