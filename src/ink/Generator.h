#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "ink/Outline.h"
#include "ink/PlaceNames.h"
#include "ink/Program.h"
#include "ink/Source.h"
#include "ink/Syntax.h"

namespace ink {

// Turns a parsed story into a program: gives every name its meaning and writes the code. Reports what makes no sense.
class Generator {
  public:
    Generator(syntax::Story story, Problems& problems);

    std::shared_ptr<const Program> Generate();

  private:
    // A jump that waits for the place where the flow goes on, from a choice whose content has run out.
    struct LooseEnd {
        uint32_t Jump;
        uint32_t Line;
        uint16_t File;
    };
    using LooseEnds = std::vector<LooseEnd>;
    // Where we are in the source.
    struct Here {
        uint32_t Statement = 0;
        uint32_t Line = 0;
        uint16_t File = 0;
        uint16_t Part = 0;          // spots marked so far
        uint32_t Alternatives = 0;  // counted so far
        uint32_t Branches = 0;      // pieces in braces so far
    };

    // Declarations
    void DeclareLists();
    void DeclareBodies();
    void DeclareBody(const syntax::Passage& body, std::string section, uint32_t knot, uint32_t stitch, bool isFunction);
    void DeclareVariables();
    void DeclareExternals();
    void CheckVariableName(const syntax::Named& name);
    // Warns when a variable takes the name of an item.
    void CheckItemName(std::string_view name, const syntax::Named& where);
    // Warns where the flow only leads on, at last back to where it was.
    void CheckCircles();
    const Value* FindConstant(std::string_view name);
    std::optional<Value> ConstantValue(const syntax::Expression& expression);
    uint32_t AddPlace(std::string_view name, uint32_t body, uint32_t outer);
    // The place of a label in this body.
    uint32_t LabelledPlace(std::string_view label) const;

    // Bodies
    void GenerateBody(const syntax::Passage& body, uint32_t index);
    void CollectTags(const syntax::Passage& body, std::string_view name);
    LooseEnds GenerateWeave(syntax::Block block, size_t& next, uint32_t leastLevel, uint32_t* outerGroup);
    void GenerateChoice(syntax::Block block, size_t& next, uint32_t level, uint32_t& group, LooseEnds& ends);
    void GenerateBlock(syntax::Block block);
    void GenerateStatement(const syntax::Statement& statement);
    void GenerateAssignment(const syntax::Assignment& assignment);

    // Content
    void GenerateContent(syntax::Content content);
    void GeneratePart(const syntax::Text& text);
    void GeneratePart(const syntax::Glue&);
    void GeneratePart(const syntax::Tag& tag);
    void GeneratePart(const syntax::Print& print);
    void GeneratePart(const syntax::Divert& divert);
    void GeneratePart(const syntax::Branches& branches);
    void GeneratePart(const syntax::Variation& variation);
    void GenerateDivert(Op op, const syntax::Divert& divert);

    // Logic. Results go to the register `target`.
    void Evaluate(const syntax::Expression& expression, uint16_t target);
    // The register that holds the value: that of a local itself, unless it may change before it is used; else `spare`,
    // or a new one when `spare` is a local.
    static constexpr uint16_t NO_SPARE = 0xFFFF;
    uint16_t Operand(const syntax::Expression& expression, uint16_t spare = NO_SPARE, bool mayChange = false);
    // The register of an operator's last operand, or a constant.
    uint16_t LastOperand(const syntax::Expression& expression);
    void EvaluateName(std::string_view name, uint16_t target);
    void EvaluateTarget(std::string_view name, uint16_t target);
    void EvaluateBinary(const syntax::Expression& expression, uint16_t target);
    void EvaluateList(const syntax::Expression& expression, uint16_t target);
    void EvaluateCall(const syntax::Expression& call, uint16_t target);
    void EvaluateArguments(Row<syntax::Expression> arguments, const std::vector<Parameter>& parameters,
                           std::string_view callee);
    void CheckIsTarget(const syntax::Expression& argument);
    void EvaluateReference(const syntax::Expression& argument, uint16_t target);
    // Returns the jump that leaves when the condition does not hold.
    uint32_t JumpUnless(const syntax::Expression& condition);
    uint32_t JumpUnlessEqual(uint16_t subject, const syntax::Expression& value);

    std::optional<uint16_t> FindLocal(std::string_view name) const;
    const Parameter* FindReference(uint16_t local) const;
    std::optional<uint32_t> FindGlobal(std::string_view name) const;
    std::optional<uint32_t> FindPlace(std::string_view name) const;
    // The item of this name; reports one that several families share.
    std::optional<Value> FindItem(std::string_view name);

    // Code
    uint32_t Emit(Op op, uint16_t a = 0, uint16_t b = 0, uint16_t c = 0);
    uint32_t EmitWide(Op op, uint16_t a, uint32_t wide);
    uint32_t Jump() { return EmitWide(Op::Jump, 0, NONE); }
    void EmitVisit(uint32_t place);
    void Bind(uint32_t jump);
    void LoadConstant(Value value, uint16_t target);
    uint32_t AddConstant(Value value);
    uint16_t Allocate();
    // Marks a spot where the story may rest, or the line of what follows.
    void MarkSpot(uint16_t held = 0);
    void StartStatement(uint32_t line, uint16_t file, Landmark landmark = {});
    void StartStatement(const syntax::Statement& statement) {
        StartStatement(statement.Line, statement.File, Describe(statement));
    }
    // Goes back to an outer statement after those inside of it were written.
    void ReturnTo(const Here& outer);

    void Error(std::string text) { ErrorAt(here_.Line, here_.File, std::move(text)); }
    void ErrorAt(uint32_t line, uint16_t file, std::string text);
    void Warn(uint32_t line, uint16_t file, std::string text);

    syntax::Story story_;
    Problems& problems_;
    std::shared_ptr<Program> program_ = std::make_shared<Program>();

    PlaceNames placeNames_;
    std::vector<std::string> sections_;                                   // of each body, as PlaceNames has them
    std::vector<std::unordered_map<std::string_view, uint32_t>> labels_;  // places, of each body
    std::unordered_set<uint32_t> startless_;  // knots that begin with a stitch that needs arguments
    std::unordered_map<const syntax::Variation*, uint32_t> alternatives_;
    std::unordered_map<std::string_view, uint32_t> functions_;
    std::unordered_map<std::string_view, uint32_t> externals_;
    std::unordered_map<std::string_view, uint32_t> globals_;
    std::unordered_map<std::string_view, std::vector<uint32_t>> items_;
    struct ConstantEntry {
        const syntax::Declaration* Declaration;
        enum { Waiting, Busy, Known } State;
        std::optional<Value> Value;
    };
    std::unordered_map<std::string_view, ConstantEntry> constants_;
    int constantDepth_ = 0;

    std::unordered_map<int32_t, uint32_t> integers_;  // among the program's constants

    // The body that is being written
    uint32_t body_ = 0;
    std::unordered_map<std::string_view, uint16_t> locals_;
    uint16_t localCount_ = 0;
    uint16_t top_ = 0;  // the first free register
    Here here_;
    uint32_t statements_ = 0;
    uint32_t unnamedChoices_ = 0;
    uint32_t depth_ = 0, branch_ = 0;  // as in Landmark
    bool onLogicLine_ = false;
    int collecting_ = 0;            // pieces of text that are collected, not printed
    bool offersElsewhere_ = false;  // a thread or a block offers choices
    bool live_ = true;              // the code written next can be reached
    std::vector<std::pair<uint32_t, uint32_t>> jumpsToPlaces_;
};

}  // namespace ink
