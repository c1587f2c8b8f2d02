/*
 * Writes the code for running content: text, glue, tags, printed values, diverts, branches and
 * variations. GenerateContent hands the parts on in source order, and branches and variations call
 * GenerateBlock for what is inside them, so the parts nest. Registers are taken from top_ upwards
 * and given back by resetting top_. Whether the end of a piece can be reached travels in live_,
 * which a divert clears and which decides whether a jump past the other pieces is written.
 */
#include <algorithm>

#include "ink/Generator.h"
#include "ink/Lexer.h"

// Text with logic in it, and the ways through it.

namespace ink {

using namespace syntax;

void Generator::GenerateContent(Content content) {
    for (const Part& part : content) {
        std::visit([&](const auto& what) { GeneratePart(what); }, part.What);
    }
}

void Generator::GeneratePart(const Text& text) {
    if (text.Text.empty()) return;
    const bool isVisible = !std::all_of(text.Text.begin(), text.Text.end(), IsBlank);
    EmitWide(Op::Text, isVisible, program_->Texts.Add(text.Text));
}

void Generator::GeneratePart(const Glue&) { Emit(Op::Glue); }

void Generator::GeneratePart(const Tag& tag) {
    Emit(Op::BeginText);
    // A count and not a flag, because collected text can nest. While it is above zero, diverts are
    // reported and calls take their plain form.
    ++collecting_;
    GenerateContent(tag.Content);
    --collecting_;
    Emit(Op::EndTag);
}

void Generator::GeneratePart(const Print& print) {
    const uint16_t free = top_;
    const uint16_t value = Operand(*print.Value);
    Emit(Op::Print, value, print.Value->What == Expression::Kind::Call);
    top_ = free;
}

void Generator::GeneratePart(const Divert& divert) {
    if (program_->Bodies[body_].IsFunction) Error("A function cannot divert or run threads");
    if (collecting_ > 0) Error("The text of a choice, a string or a tag cannot divert");
    switch (divert.What) {
        case Divert::Kind::Go:
            GenerateDivert(Op::Divert, divert);
            break;
        case Divert::Kind::Tunnel:
        case Divert::Kind::Thread:
            GenerateDivert(divert.What == Divert::Kind::Tunnel ? Op::Tunnel : Op::Thread, divert);
            offersElsewhere_ = offersElsewhere_ || divert.What == Divert::Kind::Thread;
            // The flow comes back after a tunnel or thread, so this case returns early and leaves
            // live_ as it was.
            MarkSpot();
            return;
        case Divert::Kind::Leave:
            if (divert.Target.empty()) {
                Emit(Op::LeaveTunnel);
            } else {
                GenerateDivert(Op::LeaveTunnelTo, divert);
            }
            break;
        case Divert::Kind::Done:
            Emit(Op::Done);
            break;
        case Divert::Kind::End:
            Emit(Op::End);
            break;
    }
    live_ = false;
}

void Generator::GenerateDivert(Op op, const Divert& divert) {
    const uint16_t free = top_;
    // A local hides a place of the same name; its value then gives the target at run time.
    const auto place = FindLocal(divert.Target) ? std::nullopt : FindPlace(divert.Target);
    if (place) {
        const Place& target = program_->Places[*place];
        const Body& body = program_->Bodies[target.Body];
        const bool isLabel = *place != body.Entry();
        if (body.IsFunction) return Error("\"" + std::string(divert.Target) + "\" is a function; call it instead");
        if (startless_.contains(*place)) {
            Error("\"" + std::string(divert.Target) +
                  "\" has no start of its own, and its first stitch needs arguments");
        }
        // A label in the same body needs no target value. Its position may not be known yet, so
        // the jump is noted together with its place.
        if (isLabel && target.Body == body_ && op == Op::Divert && divert.Arguments.empty()) {
            jumpsToPlaces_.emplace_back(Jump(), *place);
            return;
        }
        // A label has no parameters, so any arguments given to it are reported as a wrong count.
        EvaluateArguments(divert.Arguments, isLabel ? std::vector<Parameter>() : body.Parameters, divert.Target);
    } else {
        for (const Expression& argument : divert.Arguments) Evaluate(argument, Allocate());
    }
    // The target goes right behind the arguments. With free = 5 and two arguments, these sit in 5
    // and 6, the target in 7, and the instruction gets 5, 7 and 2.
    const uint16_t target = Allocate();
    EvaluateTarget(divert.Target, target);
    Emit(op, free, target, static_cast<uint16_t>(divert.Arguments.size()));
    top_ = free;
}

void Generator::GeneratePart(const Branches& branches) {
    const uint16_t free = top_;
    const uint16_t subject = Allocate();
    if (branches.Subject) Evaluate(*branches.Subject, subject);

    std::vector<uint32_t> ends;
    for (const Branches::Branch& branch : branches.Branches) {
        std::optional<uint32_t> skip;
        if (branch.Condition) {
            here_.Line = branch.Line;
            // The subject must outlive the conditions, so their registers start above it. A branch
            // body may overwrite it, since once a body runs no later condition is tested.
            top_ = branches.Subject ? subject + 1 : free;
            skip = branches.Subject ? JumpUnlessEqual(subject, *branch.Condition) : JumpUnless(*branch.Condition);
        }
        top_ = free;
        GenerateBlock(branch.Body);
        const bool isLast = &branch == &branches.Branches.back();
        if (live_ && !isLast) ends.push_back(Jump());
        // What is asked next stands in the next branch.
        if (!isLast) here_.Line = (&branch + 1)->Line;
        // Bound after the jump to the end, so that a failed condition lands on the next test and
        // not on that jump.
        if (skip) Bind(*skip);
    }
    for (const uint32_t end : ends) Bind(end);
}

void Generator::GeneratePart(const Variation& variation) {
    // Keyed by the address of the syntax node: if the same variation is written again, it keeps
    // its number and name. The second new one in statement 3 of "cave" is named "cave.3.~1".
    const auto [entry, isNew] = alternatives_.emplace(&variation, static_cast<uint32_t>(program_->Alternatives.size()));
    if (isNew) {
        program_->Alternatives.push_back({variation.What, static_cast<uint32_t>(variation.Elements.size()), body_});
        program_->AlternativeNames.Add(program_->Bodies[body_].Path + "." + std::to_string(here_.Statement) + ".~" +
                                       std::to_string(here_.Alternatives++));
    }
    EmitWide(Op::Pick, 0, entry->second);
    // These jumps form a table right behind Pick, in the order of the elements, so nothing may be
    // written in between.
    std::vector<uint32_t> elements;
    for (size_t i = 0; i < variation.Elements.size(); ++i) elements.push_back(Jump());

    std::vector<uint32_t> ends;
    const bool runsOut = variation.What == Alternative::Kind::Once || variation.What == Alternative::Kind::ShuffleOnce;
    // Kinds that run out get one more entry, which leads past all elements: with three elements,
    // the fourth jump.
    if (runsOut) ends.push_back(Jump());
    for (size_t i = 0; i < variation.Elements.size(); ++i) {
        Bind(elements[i]);
        GenerateBlock(variation.Elements[i]);
        if (live_ && i + 1 < variation.Elements.size()) ends.push_back(Jump());
    }
    for (const uint32_t end : ends) Bind(end);
}

}  // namespace ink
