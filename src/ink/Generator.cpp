#include "ink/Generator.h"

#include <algorithm>
#include <utility>

#include "ink/Error.h"
#include "ink/Lexer.h"

// Declarations, and the shape of bodies.

namespace ink {

using namespace syntax;

namespace {

constexpr uint16_t kMostRegisters = 500;
constexpr uint16_t kMostLocals = 250;
constexpr int kDeepestConstant = 100;

std::string Quoted(const std::string& name) { return "\"" + name + "\""; }

uint32_t LevelOf(const Statement& statement) {
    if (const auto* choice = std::get_if<Choice>(&statement.what)) return choice->level;
    if (const auto* gather = std::get_if<Gather>(&statement.what)) return gather->level;
    return 0;
}

bool EndsInGlue(const Content& content) {
    const auto last = std::find_if_not(content.rbegin(), content.rend(), IsBlankText);
    return last != content.rend() && std::holds_alternative<Glue>(last->what);
}

}  // namespace

Generator::Generator(const Story& story, Problems& problems) : story_(story), problems_(problems) {
    program_->files = story.files;
}

std::shared_ptr<const Program> Generator::Generate() {
    DeclareLists();
    for (const Declaration& constant : story_.constants) {
        constants_.try_emplace(constant.name, ConstantEntry{&constant, ConstantEntry::Waiting, {}});
    }
    DeclareBodies();
    DeclareVariables();
    DeclareExternals();

    uint32_t index = 0;
    GenerateBody(story_.text, index++);
    for (const Knot& knot : story_.knots) {
        GenerateBody(knot, index++);
        for (const Passage& stitch : knot.stitches) GenerateBody(stitch, index++);
    }
    for (const auto& [jump, place] : jumpsToPlaces_) {
        const uint32_t code = program_->places[place].code;
        program_->code[jump].op = code <= jump ? Op::JumpBack : Op::Jump;
        program_->code[jump].SetWide(code);
    }
    return problems_.HasErrors() ? nullptr : program_;
}

void Generator::DeclareLists() {
    std::vector<std::string> families;
    std::vector<ListItem> items;
    std::unordered_set<std::string_view> known;
    for (const auto& variable : story_.variables) {
        const auto* family = std::get_if<Family>(&variable);
        if (!family || !known.insert(family->name).second) continue;
        families.push_back(family->name);
        for (const Family::Item& item : family->items) items.push_back({family->name, item.name, item.number});
    }
    const size_t count = items.size();
    program_->lists = std::make_shared<ListFamilies>(std::move(families), std::move(items));
    for (uint32_t item = 0; item < count; ++item) items_[program_->lists->Item(item).name].push_back(item);
}

void Generator::DeclareBodies() {
    DeclareBody(story_.text, "", kNone, kNone, false);
    for (const Knot& knot : story_.knots) {
        Section outline{knot.name, knot.isFunction, !knot.parameters.empty(), {}};
        const auto index = static_cast<uint32_t>(program_->bodies.size());
        const uint32_t place = AddPlace(knot.name, index, kNone);
        if (!placeNames_.Add(knot.name, place) && !knot.name.empty()) {
            ErrorAt(knot.line, knot.file, "There are two knots with the name " + Quoted(knot.name));
        }
        if (knot.isFunction) functions_.emplace(knot.name, index);
        if (knot.block.empty() && !knot.stitches.empty() && !knot.stitches[0].parameters.empty()) {
            startless_.insert(place);
        }
        DeclareBody(knot, knot.name, place, kNone, knot.isFunction);

        for (const Passage& stitch : knot.stitches) {
            outline.stitches.push_back({stitch.name, false, !stitch.parameters.empty(), {}});
            const std::string name = knot.name + "." + stitch.name;
            const uint32_t stitchPlace = AddPlace(name, static_cast<uint32_t>(program_->bodies.size()), place);
            if (program_->sections.contains(name)) {
                ErrorAt(stitch.line, stitch.file, "This knot has two stitches with the name " + Quoted(stitch.name));
            } else if (!placeNames_.Add(name, stitchPlace)) {
                Warn(stitch.line, stitch.file, "The label " + Quoted(stitch.name) + " hides this stitch");
            }
            DeclareBody(stitch, name, place, stitchPlace, false);
        }
        program_->outline.push_back(std::move(outline));
    }
    for (const Knot& knot : story_.knots) {
        for (const Passage& stitch : knot.stitches) {
            if (placeNames_.Find(stitch.name, "")) {
                Warn(stitch.line, stitch.file, "There is also a knot with the name " + Quoted(stitch.name));
            }
        }
    }
}

void Generator::DeclareBody(const Passage& source, std::string section, uint32_t knot, uint32_t stitch,
                            bool isFunction) {
    const auto index = static_cast<uint32_t>(program_->bodies.size());
    Body& body = program_->bodies.emplace_back();
    body.path = section.empty() ? "0" : stitch == kNone ? section + ".0" : section;
    body.knot = knot;
    body.stitch = stitch;
    body.isFunction = isFunction;
    body.parameters = source.parameters;

    const auto addLocal = [&](const std::string& name) {
        // Beyond the limit there is an error anyway.
        const bool isNew = body.locals.size() > kMostLocals ||
                           std::find(body.locals.begin(), body.locals.end(), name) == body.locals.end();
        if (isNew && body.locals.size() <= kMostLocals) body.locals.push_back(name);
        return isNew;
    };
    for (const Parameter& parameter : source.parameters) {
        if (!addLocal(parameter.name)) {
            ErrorAt(source.line, source.file, "There are two parameters with the name " + Quoted(parameter.name));
        }
    }
    for (Parameter& parameter : body.parameters) {
        if (!parameter.reference) continue;
        body.hasReferences = true;
        parameter.home = static_cast<uint32_t>(body.locals.size());
        addLocal("&" + parameter.name);
    }
    for (const Named& temporary : source.temporaries) addLocal(temporary.name);
    if (body.locals.size() > kMostLocals) {
        ErrorAt(source.line, source.file, "There are too many parameters and temporary variables here");
        body.locals.resize(kMostLocals);
    }

    for (const Named& label : source.labels) {
        const uint32_t place = AddPlace(body.path + "." + label.name, index, stitch == kNone ? knot : stitch);
        labels_.emplace(std::to_string(index) + "." + label.name, place);
        if (!placeNames_.Add(section + "." + label.name, place)) {
            Warn(label.line, label.file, "The label " + Quoted(label.name) + " cannot be reached: its name is taken");
        } else if (stitch != kNone) {
            placeNames_.AddShortcut(section.substr(0, section.find('.')) + "." + label.name, place);
        }
    }
    if (body.Entry() != kNone) program_->sections.emplace(section, body.Entry());
    sections_.push_back(std::move(section));
}

void Generator::DeclareVariables() {
    const auto add = [&](const Named& name, Value value) {
        if (!globals_.emplace(name.name, static_cast<uint32_t>(program_->globals.size())).second ||
            constants_.contains(name.name)) {
            ErrorAt(name.line, name.file, "There are two variables with the name " + Quoted(name.name));
        }
        CheckVariableName(name);
        program_->globals.push_back(name.name);
        program_->initialValues.push_back(std::move(value));
    };
    for (const auto& variable : story_.variables) {
        if (const auto* family = std::get_if<Family>(&variable)) {
            const uint32_t index = *program_->lists->FindFamily(family->name);
            List value(program_->lists, index);
            for (const Family::Item& item : family->items) {
                const auto known = program_->lists->FindItem(index, item.name);
                if (item.isIncluded && known) value.AddItem(*known);
            }
            add(*family, std::move(value));
        } else {
            const auto& declaration = std::get<Declaration>(variable);
            here_ = {0, declaration.line, declaration.file, 0, 0};
            add(declaration, ConstantValue(declaration.value).value_or(Value()));
        }
    }
    for (const Declaration& constant : story_.constants) {
        CheckVariableName(constant);
        if (constants_.at(constant.name).declaration != &constant) {
            ErrorAt(constant.line, constant.file, "There are two constants with the name " + Quoted(constant.name));
        }
        FindConstant(constant.name);
    }
}

void Generator::DeclareExternals() {
    for (const Announcement& external : story_.externals) {
        const auto index = static_cast<uint32_t>(program_->externals.size());
        const auto parameters = static_cast<uint32_t>(external.parameters.size());
        if (!externals_.emplace(external.name, index).second) continue;
        uint32_t fallback = kNone;
        if (const auto function = functions_.find(external.name); function != functions_.end()) {
            const bool fits = program_->bodies[function->second].parameters.size() == parameters;
            if (fits) fallback = function->second;
        }
        program_->externals.push_back({external.name, parameters, fallback});
    }
}

void Generator::CheckVariableName(const Named& name) {
    if (placeNames_.Find(name.name, "")) {
        Warn(name.line, name.file, "The variable " + Quoted(name.name) + " hides the knot of that name");
    }
}

const Value* Generator::FindConstant(const std::string& name) {
    const auto found = constants_.find(name);
    if (found == constants_.end()) return nullptr;
    ConstantEntry& entry = found->second;
    if (entry.state == ConstantEntry::Busy) {
        ErrorAt(entry.declaration->line, entry.declaration->file, "This constant depends on itself");
        entry.state = ConstantEntry::Known;
    } else if (entry.state == ConstantEntry::Waiting) {
        if (constantDepth_ == kDeepestConstant) {
            Error("This constant depends on too many others");
            return nullptr;
        }
        ++constantDepth_;
        const Here before = here_;
        here_ = {0, entry.declaration->line, entry.declaration->file, 0, 0};
        entry.state = ConstantEntry::Busy;
        entry.value = ConstantValue(entry.declaration->value).value_or(Value(0));
        entry.state = ConstantEntry::Known;
        here_ = before;
        --constantDepth_;
    }
    return entry.value ? &*entry.value : nullptr;
}

// The value of an expression that holds nothing but constants; reports anything else.
std::optional<Value> Generator::ConstantValue(const Expression& expression) {
    using Kind = Expression::Kind;
    std::vector<Value> operands;
    if (expression.kind != Kind::Text && expression.kind != Kind::Call) {
        for (const Expression& operand : expression.operands) {
            auto value = ConstantValue(operand);
            if (!value) return {};
            operands.push_back(std::move(*value));
        }
    }
    try {
        switch (expression.kind) {
            case Kind::Constant:
                return expression.constant;
            case Kind::Negate:
                return Negated(operands[0]);
            case Kind::Not:
                return !IsTrue(operands[0]);
            case Kind::Binary:
                return Apply(expression.operation, operands[0], operands[1]);
            case Kind::List: {
                List list;
                for (const Value& value : operands) {
                    if (!value.Is(Value::Type::List)) throw ink::Error("A list holds only items");
                    list = list + value.AsList();
                }
                return Value(std::move(list));
            }
            case Kind::Target:
                if (const auto place = FindPlace(expression.name)) return Value::Target(*place);
                Error("There is no knot or stitch " + Quoted(expression.name));
                return {};
            case Kind::Name:
                if (const Value* constant = FindConstant(expression.name)) return *constant;
                if (auto item = FindItem(expression.name)) return item;
                Error("The first value of a variable cannot depend on " + Quoted(expression.name));
                return {};
            case Kind::Text:
                Error("The first value of a variable cannot be a text that varies");
                return {};
            case Kind::Call:
                Error("The first value of a variable cannot call " + Quoted(expression.name));
                return {};
        }
    } catch (const ink::Error& error) {
        Error(error.what());
    }
    return {};
}

uint32_t Generator::AddPlace(std::string_view name, uint32_t body, uint32_t outer) {
    program_->places.push_back({body, kNone, outer});
    return program_->placeNames.Add(name);
}

uint32_t Generator::LabelledPlace(const std::string& label) const {
    return labels_.at(std::to_string(body_) + "." + label);
}

void Generator::GenerateBody(const Passage& source, uint32_t index) {
    body_ = index;
    Body& body = program_->bodies[index];
    locals_.clear();
    for (const std::string& name : body.locals) locals_.emplace(name, static_cast<uint16_t>(locals_.size()));
    localCount_ = top_ = static_cast<uint16_t>(body.locals.size());
    body.parameterCount = static_cast<uint32_t>(body.parameters.size());
    body.localCount = localCount_;
    body.registers = localCount_ + 1u;
    statements_ = unnamedChoices_ = 0;
    offersElsewhere_ = false;
    live_ = true;
    StartStatement(source.line, source.file);
    const auto checkLocal = [&](const std::string& name, const Named& where) {
        if (!globals_.contains(name) && !constants_.contains(name)) return;
        Warn(where.line, where.file, Quoted(name) + " hides the variable of that name");
    };
    for (const Parameter& parameter : source.parameters) checkLocal(parameter.name, source);
    for (const Named& temporary : source.temporaries) checkLocal(temporary.name, temporary);

    body.start = static_cast<uint32_t>(program_->code.size());
    const uint32_t place = body.Entry();
    if (place != kNone) EmitVisit(place);
    CollectTags(source, sections_[index]);

    // A knot without text of its own begins with its first stitch.
    const bool isHead = body.knot != kNone && body.stitch == kNone;
    const bool hasStitch = index + 1 < program_->bodies.size() && program_->bodies[index + 1].knot == body.knot;
    if (isHead && source.block.empty() && hasStitch) {
        if (program_->bodies[index + 1].parameters.empty()) {
            LoadConstant(Value::Target(program_->bodies[index + 1].stitch), Allocate());
            Emit(Op::Divert, localCount_, localCount_, 0);
        }
        live_ = false;
    }

    size_t next = 0;
    const LooseEnds ends = GenerateWeave(source.block, next, 1, nullptr);
    for (const LooseEnd& end : ends) {
        Bind(end.jump);
        if (place != kNone && !body.isFunction && !offersElsewhere_) {
            Warn(end.line, end.file, "The story can run out of content behind this; does it need a divert?");
        }
    }
    Emit(body.isFunction ? Op::ReturnNothing : place == kNone ? Op::OutOfText : Op::OutOfContent);
    body.effort = 1 + (static_cast<uint32_t>(program_->code.size()) - body.start) / 32;
}

// Tags on lines of their own before the first text.
void Generator::CollectTags(const Passage& source, const std::string& name) {
    std::vector<std::string> tags;
    for (const Statement& statement : source.block) {
        const auto* line = std::get_if<Line>(&statement.what);
        if (!line) break;
        const bool onlyTags = std::all_of(line->content.begin(), line->content.end(),
                                          [](const Part& part) { return std::holds_alternative<Tag>(part.what); });
        if (!onlyTags) break;
        for (const Part& part : line->content) {
            std::string tag;
            for (const Part& piece : std::get<Tag>(part.what).content) {
                if (const auto* text = std::get_if<Text>(&piece.what)) tag += text->text;
            }
            while (!tag.empty() && IsBlank(tag.back())) tag.pop_back();
            tags.push_back(std::move(tag));
        }
    }
    if (!tags.empty()) program_->tags.emplace_back(name, std::move(tags));
}

// Writes the choices, gathers and lines from `next` on, up to a point with fewer bullets than `leastLevel`, and returns
// the ends that no gather has caught. `outerGroup` is the last choice that the surrounding text has offered so far:
// with it, that text goes on behind this weave. Without it, the flow stops here to await a choice.
Generator::LooseEnds Generator::GenerateWeave(const Block& block, size_t& next, uint32_t leastLevel,
                                              uint32_t* outerGroup) {
    LooseEnds ends;
    uint32_t level = 0;
    uint32_t group = outerGroup ? *outerGroup : kNone;
    std::optional<uint32_t> outerText;  // a jump to where the surrounding text goes on

    while (next < block.size()) {
        const Statement& statement = block[next];
        const uint32_t point = LevelOf(statement);
        if (point == 0) {
            GenerateStatement(statement);
            ++next;
            continue;
        }
        if (point < leastLevel) break;
        if (level == 0 || point < level) level = point;
        if (point > level) {
            LooseEnds inner = GenerateWeave(block, next, level + 1, &group);
            ends.insert(ends.end(), inner.begin(), inner.end());
        } else if (std::holds_alternative<Choice>(statement.what)) {
            GenerateChoice(block, next, level, group, ends);
        } else {
            if (group != kNone) {
                if (outerGroup && !outerText) {
                    outerText = Jump();
                    *outerGroup = group;
                } else {
                    EmitWide(Op::AwaitChoice, 0, group);
                }
                live_ = false;
                group = kNone;
            }
            for (const LooseEnd& end : ends) Bind(end.jump);
            ends.clear();
            StartStatement(statement.line, statement.file);
            const auto& gather = std::get<Gather>(statement.what);
            if (!gather.label.empty()) {
                EmitVisit(LabelledPlace(gather.label));
            }
            ++next;
        }
    }

    if (outerGroup && !outerText) {
        *outerGroup = group;
        return ends;
    }
    if (group != kNone) {
        EmitWide(Op::AwaitChoice, 0, group);
    } else if (live_) {
        ends.push_back({Jump(), here_.line, here_.file});
    }
    live_ = false;
    if (outerText) Bind(*outerText);
    return ends;
}

void Generator::GenerateChoice(const Block& block, size_t& next, uint32_t level, uint32_t& group, LooseEnds& ends) {
    const Statement& statement = block[next++];
    const auto& choice = std::get<Choice>(statement.what);
    StartStatement(statement.line, statement.file);
    if (program_->bodies[body_].isFunction) Error("A function cannot offer choices");
    if (collecting_ > 0) Error("The text of a choice cannot hold choices");

    const auto index = static_cast<uint32_t>(program_->choices.size());
    ChoicePoint point;
    point.sticky = choice.sticky;
    point.fallback = choice.fallback;
    point.previous = group;
    if (!choice.label.empty()) point.place = LabelledPlace(choice.label);
    // Without a name, or when the name belongs to another choice already, it is known by its number.
    if (choice.label.empty() || program_->places[point.place].code != kNone) {
        const std::string number = std::to_string(unnamedChoices_++);
        point.place = AddPlace(program_->bodies[body_].path + ".*" + number, body_, kNone);
    }
    program_->choices.push_back(point);
    group = index;

    std::vector<uint32_t> skips;
    if (!choice.sticky) {
        EmitWide(Op::SkipChoice, 0, index);
        skips.push_back(Jump());
    }
    for (const Expression& condition : choice.conditions) skips.push_back(JumpUnless(condition));
    Emit(Op::BeginText);
    ++collecting_;
    GenerateContent(choice.start);
    Emit(Op::SplitChoice);
    GenerateContent(choice.only);
    --collecting_;
    EmitWide(Op::Offer, 0, index);
    skips.push_back(Jump());

    const bool wasLive = live_;
    live_ = true;
    EmitVisit(point.place);
    GenerateContent(choice.start);
    MarkSpot();
    program_->choices[index].code = static_cast<uint32_t>(program_->code.size());
    // The offered text is repeated without its glue.
    if (EndsInGlue(choice.start)) Emit(Op::Glue);
    GenerateContent(choice.rest);
    if (!choice.start.empty() || !choice.rest.empty()) {
        Emit(Op::EndLine);
        MarkSpot();
    }
    GenerateContent(choice.divert);
    const Here here = here_;
    const LooseEnds inner = GenerateWeave(block, next, level + 1, nullptr);
    ends.insert(ends.end(), inner.begin(), inner.end());

    ReturnTo(here);
    for (const uint32_t skip : skips) Bind(skip);
    live_ = wasLive;
}

// Lines inside braces. The flow goes on behind them, also when they offer choices.
void Generator::GenerateBlock(const Block& block) {
    const Here here = here_;
    size_t next = 0;
    uint32_t group = kNone;
    for (const LooseEnd& end : GenerateWeave(block, next, 1, &group)) {
        ErrorAt(end.line, end.file, "The content of a choice inside braces must end in a divert");
    }
    if (group != kNone) offersElsewhere_ = true;
    ReturnTo(here);
}

void Generator::GenerateStatement(const Statement& statement) {
    const auto* line = std::get_if<Line>(&statement.what);
    if (!line || !line->isInline) StartStatement(statement.line, statement.file);
    const uint16_t free = top_;
    const bool wasOnLogicLine = std::exchange(onLogicLine_, !line);
    if (line) {
        GenerateContent(line->content);
        if (line->ends) {
            Emit(Op::EndLine);
            MarkSpot();
        }
    } else if (const auto* expression = std::get_if<Expression>(&statement.what)) {
        Evaluate(*expression, Allocate());
    } else if (const auto* assignment = std::get_if<Assignment>(&statement.what)) {
        GenerateAssignment(*assignment);
    } else if (const auto* result = std::get_if<Return>(&statement.what)) {
        if (!program_->bodies[body_].isFunction) Error("Only a function can return; a tunnel ends with ->->");
        if (result->value) {
            Emit(Op::Return, Operand(*result->value));
        } else {
            Emit(Op::ReturnNothing);
        }
        live_ = false;
    }
    top_ = free;
    onLogicLine_ = wasOnLogicLine;
}

void Generator::GenerateAssignment(const Assignment& assignment) {
    const std::string& name = assignment.name;
    if (const auto local = FindLocal(name)) {
        if (FindReference(*local)) {
            Emit(Op::SetReference, *local, Operand(assignment.value));
        } else if (assignment.value.kind == Expression::Kind::Binary &&
                   assignment.value.operands[0].kind != Expression::Kind::Binary) {
            Evaluate(assignment.value, *local);
        } else {
            Emit(Op::Assign, *local, Operand(assignment.value));
        }
    } else if (const auto global = FindGlobal(name)) {
        EmitWide(Op::SetGlobal, Operand(assignment.value), *global);
    } else if (constants_.contains(name)) {
        Error("The constant " + Quoted(name) + " cannot be changed");
    } else {
        Error("There is no variable " + Quoted(name) + "; declare it with VAR or temp");
    }
}

uint32_t Generator::Emit(Op op, uint16_t a, uint16_t b, uint16_t c) {
    program_->code.push_back({op, a, b, c});
    return static_cast<uint32_t>(program_->code.size()) - 1;
}

uint32_t Generator::EmitWide(Op op, uint16_t a, uint32_t wide) {
    const uint32_t index = Emit(op, a);
    program_->code[index].SetWide(wide);
    return index;
}

// Counts a visit here; a divert to the place leads here too.
void Generator::EmitVisit(uint32_t place) {
    uint32_t& code = program_->places[place].code;
    if (code == kNone) code = static_cast<uint32_t>(program_->code.size());
    MarkSpot();
    EmitWide(Op::Visit, 0, place);
}

void Generator::Bind(uint32_t jump) {
    program_->code[jump].SetWide(static_cast<uint32_t>(program_->code.size()));
    live_ = true;
    MarkSpot();
}

uint16_t Generator::Allocate() {
    if (top_ == kMostRegisters) {
        Error("This line holds too much logic");
        return top_;
    }
    const uint16_t free = top_++;
    program_->bodies[body_].registers = std::max(program_->bodies[body_].registers, top_ + 1u);
    return free;
}

void Generator::MarkSpot(uint16_t held) {
    const auto code = static_cast<uint32_t>(program_->code.size());
    if (!program_->spots.empty() && program_->spots.back().code == code) return;
    program_->spots.push_back({code, here_.statement, here_.line, here_.part++, held, here_.file, collecting_ == 0});
}

void Generator::StartStatement(uint32_t line, uint16_t file) {
    here_ = {statements_++, line, file, 0, 0};
    const auto code = static_cast<uint32_t>(program_->code.size());
    if (!program_->spots.empty() && program_->spots.back().code == code) program_->spots.pop_back();
    MarkSpot();
}

void Generator::ReturnTo(const Here& outer) {
    if (here_.statement != outer.statement) here_ = outer;
}

void Generator::ErrorAt(uint32_t line, uint16_t file, std::string text) {
    problems_.Add(Problem::Kind::Error, program_->files[file], line, std::move(text));
}

void Generator::Warn(uint32_t line, uint16_t file, std::string text) {
    problems_.Add(Problem::Kind::Warning, program_->files[file], line, std::move(text));
}

}  // namespace ink
