#include "ink/Outline.h"

#include <algorithm>

namespace ink {

using namespace syntax;

namespace {

constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
constexpr size_t LENGTH = 8;
constexpr uint32_t NAME_BITS = 9, TEXT_BITS = 24;

class Digest {
  public:
    void Add(std::string_view text, std::string_view rest = {}) {
        for (const std::string_view piece : {text, rest}) {
            for (const char c : piece) value_ = (value_ ^ static_cast<unsigned char>(c)) * 0x100000001b3;
        }
        value_ = (value_ ^ 0xff) * 0x100000001b3;
        isEmpty_ = false;
    }
    // The digest in so many bits, never 0; 0 when nothing was added.
    uint32_t Get(uint32_t bits) const {
        return isEmpty_ ? 0 : 1 + static_cast<uint32_t>((value_ ^ value_ >> 32) % ((1u << bits) - 1));
    }

  private:
    uint64_t value_ = 0xcbf29ce484222325;
    bool isEmpty_ = true;
};

class Describer {
  public:
    Digest Names, Text;

    void Add(const Expression& expression, bool isCondition = false) {
        if (expression.What == Expression::Kind::Constant) {
            const auto* text = std::get_if<std::string_view>(&expression.Constant);
            (isCondition ? Names : Text).Add(text ? *text : TextForm(ValueOf(expression.Constant)).View());
        }
        if (!expression.Name.empty()) Names.Add(expression.Name);
        for (const Expression& operand : expression.Operands) Add(operand, isCondition);
        Add(expression.Text);
    }
    void Add(const Content& content) {
        for (const Part& part : content) {
            std::visit([&](const auto& what) { AddPart(what); }, part.What);
        }
    }

  private:
    void AddPart(const syntax::Text& text) {
        // The speaker's name before a colon is the same in all languages.
        constexpr size_t LONGEST_NAME = 40;
        const size_t colon = text.Text.find(':');
        if (colon < LONGEST_NAME) Names.Add(text.Text.substr(0, colon));
        // A tag behind it, with a blank between them, changes no word.
        const size_t last = text.Text.find_last_not_of(" \t");
        if (last != text.Text.npos) Text.Add(text.Text.substr(0, last + 1));
    }
    void AddPart(const Glue&) {}
    void AddPart(const Tag&) {}
    void AddPart(const Print& print) { Add(*print.Value); }
    void AddPart(const Divert& divert) {
        Names.Add("->", divert.Target);
        for (const Expression& argument : divert.Arguments) Add(argument);
    }
    void AddPart(const Branches& branches) {
        if (branches.Subject) Add(*branches.Subject, true);
        for (const Branches::Branch& branch : branches.Branches) {
            if (branch.Condition) Add(*branch.Condition, true);
            AddInline(branch.Body);
        }
    }
    void AddPart(const Variation& variation) {
        for (const Block& element : variation.Elements) AddInline(element);
    }
    // Adds the lines that are pieces of this statement; others are described by themselves.
    void AddInline(const Block& block) {
        for (const Statement& statement : block) {
            const auto* line = std::get_if<Line>(&statement.What);
            if (line && line->IsInline) Add(line->Content);
        }
    }
};

}  // namespace

Landmark Describe(const Statement& statement) {
    Landmark landmark;
    Describer describer;
    if (const auto* line = std::get_if<Line>(&statement.What)) {
        describer.Add(line->Content);
    } else if (const auto* gather = std::get_if<Gather>(&statement.What)) {
        landmark.What = Landmark::Kind::Gather;
        if (!gather->Label.empty()) describer.Names.Add(gather->Label);
    } else if (const auto* point = std::get_if<const Choice*>(&statement.What)) {
        const Choice& choice = **point;
        landmark.What = Landmark::Kind::Choice;
        if (!choice.Label.empty()) describer.Names.Add(choice.Label);
        for (const Expression& condition : choice.Conditions) describer.Add(condition, true);
        for (const Content content : {choice.Start, choice.Only, choice.Rest, choice.Divert}) describer.Add(content);
    } else {
        landmark.What = Landmark::Kind::Logic;
        if (const auto* assignment = std::get_if<Assignment>(&statement.What)) {
            describer.Names.Add(assignment->Name);
            describer.Add(*assignment->Value);
        } else if (const auto* result = std::get_if<Return>(&statement.What)) {
            if (result->Value) describer.Add(*result->Value);
        } else {
            describer.Add(*std::get<const Expression*>(statement.What));
        }
    }
    landmark.Names = describer.Names.Get(NAME_BITS);
    landmark.Text = describer.Text.Get(TEXT_BITS);
    return landmark;
}

void Append(const Landmark& landmark, std::string& outline) {
    const uint32_t what = static_cast<uint32_t>(landmark.What) << NAME_BITS | landmark.Names;
    for (const uint32_t sixBits :
         {std::min(landmark.Depth, 63u), std::min(landmark.Branch, 63u), what >> 6, what & 63, landmark.Text >> 18,
          landmark.Text >> 12 & 63, landmark.Text >> 6 & 63, landmark.Text & 63}) {
        outline += LETTERS[sixBits];
    }
}

std::vector<Landmark> ReadOutline(std::string_view outline) {
    std::vector<Landmark> landmarks;
    landmarks.reserve(outline.size() / LENGTH);
    const auto at = [&](size_t index) { return static_cast<uint32_t>(LETTERS.find(outline[index]) & 63); };
    for (size_t i = 0; i + LENGTH <= outline.size(); i += LENGTH) {
        const uint32_t what = at(i + 2) << 6 | at(i + 3);
        const uint32_t kind = std::min(what >> NAME_BITS, static_cast<uint32_t>(Landmark::Kind::UnnamedChoice));
        landmarks.push_back({static_cast<Landmark::Kind>(kind), at(i), at(i + 1), what & ((1u << NAME_BITS) - 1),
                             at(i + 4) << 18 | at(i + 5) << 12 | at(i + 6) << 6 | at(i + 7)});
    }
    return landmarks;
}

std::string_view WordsOf(std::string_view outline, uint32_t statement) {
    const size_t start = statement * LENGTH + 2;
    return start < outline.size() ? outline.substr(start, LENGTH - 2) : std::string_view();
}

static constexpr char DIGEST = '#';

std::string DigestOf(std::string_view outline) {
    Digest digest;
    for (size_t i = 0; i + LENGTH <= outline.size(); i += LENGTH) digest.Add(outline.substr(i, 4));
    std::string letters{DIGEST};
    for (uint32_t bits = digest.Get(30); letters.size() < 6; bits >>= 6) letters += LETTERS[bits & 63];
    return letters;
}

bool IsDigest(std::string_view outline) { return outline.starts_with(DIGEST); }

}  // namespace ink
