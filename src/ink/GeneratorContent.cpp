#include <algorithm>

#include "ink/Generator.h"
#include "ink/Lexer.h"

// Text with logic in it, and the ways through it.

namespace ink {

using namespace syntax;

void Generator::GenerateContent(const Content& content) {
    for (const Part& part : content) {
        std::visit([&](const auto& what) { GeneratePart(what); }, part.what);
    }
}

void Generator::GeneratePart(const Text& text) {
    if (text.text.empty()) return;
    const bool isVisible = !std::all_of(text.text.begin(), text.text.end(), IsBlank);
    EmitWide(Op::Text, isVisible, program_->texts.Add(text.text));
}

void Generator::GeneratePart(const Glue&) { Emit(Op::Glue); }

void Generator::GeneratePart(const Tag& tag) {
    Emit(Op::BeginText);
    ++collecting_;
    GenerateContent(tag.content);
    --collecting_;
    Emit(Op::EndTag);
}

void Generator::GeneratePart(const Print& print) {
    const uint16_t free = top_;
    const uint16_t value = Operand(print.value);
    Emit(Op::Print, value, print.value.kind == Expression::Kind::Call);
    top_ = free;
}

void Generator::GeneratePart(const Divert& divert) {
    if (program_->bodies[body_].isFunction) Error("A function cannot divert or run threads");
    if (collecting_ > 0) Error("The text of a choice, a string or a tag cannot divert");
    switch (divert.kind) {
        case Divert::Kind::Go:
            GenerateDivert(Op::Divert, divert);
            break;
        case Divert::Kind::Tunnel:
        case Divert::Kind::Thread:
            GenerateDivert(divert.kind == Divert::Kind::Tunnel ? Op::Tunnel : Op::Thread, divert);
            offersElsewhere_ = offersElsewhere_ || divert.kind == Divert::Kind::Thread;
            MarkSpot();
            return;
        case Divert::Kind::Leave:
            if (divert.target.empty()) {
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
    const auto place = FindLocal(divert.target) ? std::nullopt : FindPlace(divert.target);
    if (place) {
        const Place& target = program_->places[*place];
        const Body& body = program_->bodies[target.body];
        const bool isLabel = *place != body.Entry();
        if (body.isFunction) return Error("\"" + divert.target + "\" is a function; call it instead");
        if (startless_.contains(*place)) {
            Error("\"" + divert.target + "\" has no start of its own, and its first stitch needs arguments");
        }
        if (isLabel && target.body == body_ && op == Op::Divert && divert.arguments.empty()) {
            jumpsToPlaces_.emplace_back(Jump(), *place);
            return;
        }
        EvaluateArguments(divert.arguments, isLabel ? std::vector<Parameter>() : body.parameters, divert.target);
    } else {
        for (const Expression& argument : divert.arguments) Evaluate(argument, Allocate());
    }
    const uint16_t target = Allocate();
    EvaluateTarget(divert.target, target);
    Emit(op, free, target, static_cast<uint16_t>(divert.arguments.size()));
    top_ = free;
}

void Generator::GeneratePart(const Branches& branches) {
    const uint16_t free = top_;
    const uint16_t subject = Allocate();
    if (branches.subject) Evaluate(*branches.subject, subject);

    std::vector<uint32_t> ends;
    for (const Branches::Branch& branch : branches.branches) {
        std::optional<uint32_t> skip;
        if (branch.condition) {
            here_.line = branch.line;
            top_ = branches.subject ? subject + 1 : free;
            skip = branches.subject ? JumpUnlessEqual(subject, *branch.condition) : JumpUnless(*branch.condition);
        }
        top_ = free;
        GenerateBlock(branch.body);
        const bool isLast = &branch == &branches.branches.back();
        if (live_ && !isLast) ends.push_back(Jump());
        if (skip) Bind(*skip);
    }
    for (const uint32_t end : ends) Bind(end);
}

void Generator::GeneratePart(const Variation& variation) {
    const auto [entry, isNew] = alternatives_.emplace(&variation, static_cast<uint32_t>(program_->alternatives.size()));
    if (isNew) {
        program_->alternatives.push_back({variation.kind, static_cast<uint32_t>(variation.elements.size())});
        program_->alternativeNames.Add(program_->bodies[body_].path + "." + std::to_string(here_.statement) + ".~" +
                                       std::to_string(here_.alternatives++));
    }
    EmitWide(Op::Pick, 0, entry->second);
    std::vector<uint32_t> elements;
    for (size_t i = 0; i < variation.elements.size(); ++i) elements.push_back(Jump());

    std::vector<uint32_t> ends;
    const bool runsOut = variation.kind == Alternative::Kind::Once || variation.kind == Alternative::Kind::ShuffleOnce;
    if (runsOut) ends.push_back(Jump());
    for (size_t i = 0; i < variation.elements.size(); ++i) {
        Bind(elements[i]);
        GenerateBlock(variation.elements[i]);
        if (live_ && i + 1 < variation.elements.size()) ends.push_back(Jump());
    }
    for (const uint32_t end : ends) Bind(end);
}

}  // namespace ink
