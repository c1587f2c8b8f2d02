/*
 * Turns expressions into instructions on registers and settles what a name means in the body being
 * written. Evaluate puts a result into a given register, while Operand and LastOperand avoid
 * copies by naming a local's own register or a constant. Locals lie below localCount_ and
 * temporaries from there up to top_, so a method that takes temporaries must restore top_ or leave
 * that to its caller. Errors are reported and generation carries on, which lets one run find
 * several.
 */
#include <algorithm>

#include "ink/Builtins.h"
#include "ink/Error.h"
#include "ink/Generator.h"

// Expressions: what names mean, and the registers that hold values.

namespace ink {

using namespace syntax;

namespace {

std::string Quoted(std::string_view name) { return "\"" + std::string(name) + "\""; }

// Works only while both enums list their operators in the same order from the given pair on: an
// operator two steps after firstOperation gives the Op two steps after `first`.
Op After(Op first, Operator operation, Operator firstOperation) {
    return static_cast<Op>(static_cast<int>(first) + static_cast<int>(operation) - static_cast<int>(firstOperation));
}

}  // namespace

// Leaves top_ as it found it, so whatever was allocated on the way is free again and only `target`
// keeps a result. Callers that fill neighbouring registers rely on this.
void Generator::Evaluate(const Expression& expression, uint16_t target) {
    const uint16_t free = top_;
    switch (expression.What) {
        case Expression::Kind::Constant:
            LoadConstant(ValueOf(expression.Constant), target);
            break;
        case Expression::Kind::Text:
            Emit(Op::BeginText);
            ++collecting_;
            GenerateContent(expression.Text);
            --collecting_;
            Emit(Op::EndText, target);
            break;
        case Expression::Kind::Name:
            EvaluateName(expression.Name, target);
            break;
        case Expression::Kind::Target:
            EvaluateTarget(expression.Name, target);
            break;
        case Expression::Kind::List:
            EvaluateList(expression, target);
            break;
        case Expression::Kind::Call:
            EvaluateCall(expression, target);
            break;
        case Expression::Kind::Negate:
            Emit(Op::Negate, target, Operand(expression.Operands[0], target));
            break;
        case Expression::Kind::Not:
            Emit(Op::Not, target, Operand(expression.Operands[0], target));
            break;
        case Expression::Kind::Binary:
            EvaluateBinary(expression, target);
            break;
    }
    top_ = free;
}

// May leave a new register allocated, since the caller still has to read it; the caller resets
// top_ afterwards.
uint16_t Generator::Operand(const Expression& expression, uint16_t spare, bool mayChange) {
    if (expression.What == Expression::Kind::Name && !mayChange) {
        // A reference parameter cannot be used in place, as its register holds the reference and
        // not the value.
        if (const auto local = FindLocal(expression.Name); local && !FindReference(*local)) return *local;
    }
    // A local is refused as spare because the rest of the expression may still read it. In x = y *
    // 2 + x, writing y * 2 into x would spoil the right side.
    const uint16_t target = spare >= localCount_ && spare != NO_SPARE ? spare : Allocate();
    Evaluate(expression, target);
    return target;
}

uint16_t Generator::LastOperand(const Expression& expression) {
    std::optional<Value> constant;
    if (expression.What == Expression::Kind::Constant) {
        constant = ValueOf(expression.Constant);
    } else if (expression.What == Expression::Kind::Name && !FindLocal(expression.Name)) {
        if (const Value* const known = FindConstant(expression.Name)) constant = *known;
    }
    // The index shares 16 bits with the IS_CONSTANT flag, so it must stay below it. Once the table
    // has grown that far, the value goes through a register instead.
    if (constant && program_->Constants.size() < IS_CONSTANT) {
        return static_cast<uint16_t>(AddConstant(std::move(*constant))) | IS_CONSTANT;
    }
    return Operand(expression);
}

// The order of the tests decides which meaning wins: a local hides a constant, then come globals,
// list items and places. A bare place name gives its visit count, not its address.
void Generator::EvaluateName(std::string_view name, uint16_t target) {
    if (const auto local = FindLocal(name)) {
        Emit(FindReference(*local) ? Op::GetReference : Op::Copy, target, *local);
    } else if (const Value* constant = FindConstant(name)) {
        LoadConstant(*constant, target);
    } else if (const auto global = FindGlobal(name)) {
        EmitWide(Op::GetGlobal, target, *global);
    } else if (auto item = FindItem(name)) {
        LoadConstant(std::move(*item), target);
    } else if (const auto place = FindPlace(name)) {
        EmitWide(Op::Visits, target, *place);
    } else if (functions_.contains(name)) {
        Error(Quoted(name) + " is a function; call it with brackets");
    } else {
        Error("There is nothing with the name " + Quoted(name));
    }
}

void Generator::EvaluateTarget(std::string_view name, uint16_t target) {
    // Unlike in EvaluateName, a place wins over a global or constant of the same name here; only a
    // local comes before it.
    const auto place = FindLocal(name) ? std::nullopt : FindPlace(name);
    if (place) {
        LoadConstant(Value::Target(*place), target);
    } else if (FindLocal(name) || FindGlobal(name) || constants_.contains(name)) {
        EvaluateName(name, target);
    } else {
        Error("There is no knot, stitch or label " + Quoted(name));
    }
}

void Generator::EvaluateBinary(const Expression& expression, uint16_t target) {
    const Expression& right = expression.Operands[1];
    // If the right side contains a call, that call could change a local through a reference, so
    // the left value is copied first.
    const uint16_t left = Operand(expression.Operands[0], target, right.Calls);
    Emit(After(Op::Add, expression.Operation, Operator::Add), target, left, LastOperand(right));
}

void Generator::EvaluateList(const Expression& expression, uint16_t target) {
    List items;
    std::vector<const Expression*> others;
    for (const Expression& operand : expression.Operands) {
        const bool isName = operand.What == Expression::Kind::Name && !FindLocal(operand.Name) &&
                            !FindGlobal(operand.Name) && !constants_.contains(operand.Name);
        if (operand.What == Expression::Kind::Constant) {
            Error("A list holds only items");
        } else if (const auto item = isName ? FindItem(operand.Name) : std::nullopt) {
            // Items known by name are joined now and loaded as one constant; only the other
            // operands cost instructions.
            items = items + item->AsList();
        } else {
            others.push_back(&operand);
        }
    }
    // A local target may itself be among the operands. For x = (a, x), loading a into x first
    // would lose the old x, so the list is built in a temporary.
    const uint16_t list = others.empty() || target >= localCount_ ? target : Allocate();
    LoadConstant(std::move(items), list);
    for (const Expression* other : others) {
        const uint16_t free = top_;
        Emit(Op::Add, list, list, Operand(*other));
        top_ = free;
    }
    if (list != target) Emit(Op::Copy, target, list);
}

void Generator::EvaluateCall(const Expression& call, uint16_t target) {
    // The result takes the place of the first argument, so the registers of the call may start with the target itself.
    const uint16_t free = top_;
    // The target can serve as base only if it is the topmost register in use, as the arguments run
    // upwards from it. With localCount_ = 2 and top_ = 5, target 4 becomes the base; targets 1 and
    // 3 get base 5 and a copy at the end.
    const uint16_t base = target >= localCount_ && target + 1 == top_ ? target : top_;
    top_ = base;
    const size_t count = call.Operands.size();

    const auto external = externals_.find(call.Name);
    const auto function = functions_.find(call.Name);
    const BuiltinFunction* builtin = FindBuiltin(call.Name);
    if (external != externals_.end()) {
        const External& declaration = program_->Externals[external->second];
        std::vector<Parameter> parameters(declaration.Parameters);
        // The fallback's parameters say which arguments go by reference or must be targets, so
        // that the same call fits both the host and the fallback.
        if (declaration.Fallback != NONE) parameters = program_->Bodies[declaration.Fallback].Parameters;
        EvaluateArguments(call.Operands, parameters, call.Name);
        EmitWide(onLogicLine_ && collecting_ == 0 ? Op::CallHostOnLine : Op::CallHost, base, external->second);
        // The temporaries below the base belong to the unfinished expression around the call and
        // must survive it: with localCount_ = 2 and base 5, these are the three registers 2 to 4.
        MarkSpot(base - localCount_);
    } else if (function != functions_.end()) {
        EvaluateArguments(call.Operands, program_->Bodies[function->second].Parameters, call.Name);
        EmitWide(onLogicLine_ && collecting_ == 0 ? Op::CallOnLine : Op::Call, base, function->second);
        MarkSpot(base - localCount_);
    } else if (builtin) {
        EvaluateArguments(call.Operands, std::vector<Parameter>(builtin->Parameters), call.Name);
        if (builtin->Function == Builtin::TurnsSince || builtin->Function == Builtin::ReadCount) {
            // A wrong count was reported above but did not stop us, so the operand may not exist.
            if (count == 1) CheckIsTarget(call.Operands[0]);
        }
        Emit(Op::Builtin, base, static_cast<uint16_t>(builtin->Function));
    } else if (const auto family = program_->Lists->FindFamily(call.Name)) {
        if (count > 1) Error("A list takes one number: " + std::string(call.Name) + "(1)");
        for (const Expression& argument : call.Operands) Evaluate(argument, Allocate());
        EmitWide(count == 0 ? Op::EmptyOfFamily : Op::ItemByNumber, base, *family);
    } else {
        Error(FindPlace(call.Name) ? Quoted(call.Name) + " is not a function; divert to it"
                                   : "There is no function " + Quoted(call.Name));
    }
    top_ = std::max<uint16_t>(base + 1, free);
    // A call without arguments has allocated nothing, yet its result needs the base register, so
    // the body's register count is raised here.
    program_->Bodies[body_].Registers = std::max(program_->Bodies[body_].Registers, top_ + 1u);
    if (base != target) Emit(Op::Copy, target, base);
    top_ = free;
}

void Generator::EvaluateArguments(Row<Expression> arguments, const std::vector<Parameter>& parameters,
                                  std::string_view callee) {
    // With a wrong count the arguments are not evaluated, as they cannot be matched to parameters.
    if (arguments.size() != parameters.size()) {
        Error(Quoted(callee) + " takes " + std::to_string(parameters.size()) + " arguments, not " +
              std::to_string(arguments.size()));
        return;
    }
    for (size_t i = 0; i < arguments.size(); ++i) {
        // Arguments must end up side by side in order, because the call instruction names only the
        // first register.
        const uint16_t target = Allocate();
        if (parameters[i].Reference) {
            EvaluateReference(arguments[i], target);
        } else {
            if (parameters[i].Target) CheckIsTarget(arguments[i]);
            Evaluate(arguments[i], target);
        }
    }
}

// A plain address would pass its visit count, which is never meant.
void Generator::CheckIsTarget(const Expression& argument) {
    const bool isName = argument.What == Expression::Kind::Name;
    if (argument.What == Expression::Kind::Constant ||
        (isName && !FindLocal(argument.Name) && !FindGlobal(argument.Name) && FindPlace(argument.Name))) {
        Error("A divert target is needed here: -> name");
    }
}

void Generator::EvaluateReference(const Expression& argument, uint16_t target) {
    const bool isName = argument.What == Expression::Kind::Name;
    if (const auto local = isName ? FindLocal(argument.Name) : std::nullopt) {
        // A reference parameter is passed on as it is, so the callee reaches the original variable
        // rather than the register that refers to it.
        Emit(FindReference(*local) ? Op::CopyReference : Op::ReferToLocal, target, *local);
    } else if (const auto global = isName ? FindGlobal(argument.Name) : std::nullopt) {
        EmitWide(Op::ReferToGlobal, target, *global);
    } else {
        Error("A ref parameter needs a variable");
    }
}

uint32_t Generator::JumpUnless(const Expression& condition) {
    const uint16_t free = top_;
    uint32_t jump;
    // A comparison becomes two instructions, the test and the jump right behind it, which must
    // stay together. Other conditions need a single JumpUnless on their value. Either way the
    // caller has to Bind the returned jump.
    if (IsComparison(condition)) {
        const Expression& right = condition.Operands[1];
        const uint16_t left = Operand(condition.Operands[0], NO_SPARE, right.Calls);
        Emit(After(Op::UnlessEqual, condition.Operation, Operator::Equal), left, LastOperand(right));
        jump = Jump();
    } else {
        jump = EmitWide(Op::JumpUnless, Operand(condition), NONE);
    }
    top_ = free;
    return jump;
}

// Does not restore top_ after LastOperand; the loop over the branches resets it.
uint32_t Generator::JumpUnlessEqual(uint16_t subject, const Expression& value) {
    Emit(Op::UnlessEqual, subject, LastOperand(value));
    return Jump();
}

std::optional<uint16_t> Generator::FindLocal(std::string_view name) const {
    const auto local = locals_.find(name);
    return local == locals_.end() ? std::nullopt : std::optional(local->second);
}

const Parameter* Generator::FindReference(uint16_t local) const {
    const auto& parameters = program_->Bodies[body_].Parameters;
    // Parameters take the first registers of a body, so a local's register is also its index here;
    // higher ones are ordinary locals.
    return local < parameters.size() && parameters[local].Reference ? &parameters[local] : nullptr;
}

std::optional<uint32_t> Generator::FindGlobal(std::string_view name) const {
    const auto global = globals_.find(name);
    return global == globals_.end() ? std::nullopt : std::optional(global->second);
}

std::optional<uint32_t> Generator::FindPlace(std::string_view name) const {
    return placeNames_.Find(name, sections_[body_]);
}

std::optional<Value> Generator::FindItem(std::string_view name) {
    std::optional<uint32_t> item;
    const size_t point = name.find('.');
    if (point != name.npos) {
        const auto family = program_->Lists->FindFamily(name.substr(0, point));
        if (family) item = program_->Lists->FindItem(*family, name.substr(point + 1));
    } else if (const auto found = items_.find(name); found != items_.end()) {
        // A shared name is an error, but the first item found is still returned, so that the name
        // does not count as unknown as well.
        item = found->second[0];
        if (found->second.size() > 1) {
            Error("Several lists have an item " + Quoted(name) + "; write " + program_->Lists->Item(*item).FullName());
        }
    }
    if (!item) return {};
    List list(program_->Lists, program_->Lists->FamilyOf(*item));
    list.AddItem(*item);
    return Value(std::move(list));
}

void Generator::LoadConstant(Value value, uint16_t target) {
    // Integers fit into the instruction itself and take no place in the table; the cast keeps the
    // bits, so -1 travels as 0xFFFFFFFF.
    if (value.Is(Value::Type::Integer)) {
        EmitWide(Op::Integer, target, static_cast<uint32_t>(value.AsInteger()));
        return;
    }
    EmitWide(Op::Constant, target, AddConstant(std::move(value)));
}

uint32_t Generator::AddConstant(Value value) {
    const auto next = static_cast<uint32_t>(program_->Constants.size());
    if (value.Is(Value::Type::Integer)) {
        // Equal integers share one entry: if 7 was stored at index 3, the next 7 returns 3 and
        // adds nothing. Other values get a new entry each time.
        const auto [entry, isNew] = integers_.emplace(value.AsInteger(), next);
        if (!isNew) return entry->second;
    }
    program_->Constants.push_back(std::move(value));
    return next;
}

}  // namespace ink
