/*
 * Turns JSON values into what the readers of a skeleton file need: bone and slot indices, colours,
 * inheritance settings and mixes. Names and colours that can't be used are refused through the
 * value itself, while an unknown setting only leaves a remark and falls back to a default.
 */
#include "skeleton/FileReading.h"

#include <cctype>
#include <charconv>

namespace skeleton {

void FileReading::Remark(std::string text) {
    constexpr std::size_t MOST_REMARKS = 100;
    // The limit is tested first, so the set stops growing along with the list. Inserting copies
    // the text, which leaves it free to be moved, and reports false for a duplicate.
    if (remarks_.size() < MOST_REMARKS && remarks_.insert(text).second) Data.Remarks.push_back(std::move(text));
}

void FileReading::Spend(std::size_t numbers, const JsonValue& place) {
    constexpr std::size_t MOST_NUMBERS = 50'000'000;
    // Adds up over the whole reading, so many modest requests are refused just like one huge one.
    spent_ += numbers;
    if (spent_ > MOST_NUMBERS) place.Fail("the file describes more than can be held");
}

int FileReading::Bone(const JsonValue& name) const {
    const int bone = Data.FindBone(name.Text());
    if (bone < 0) name.Fail("there is no bone '" + std::string(name.Text()) + "'");
    return bone;
}

int FileReading::Slot(const JsonValue& name) const {
    const int slot = Data.FindSlot(name.Text());
    if (slot < 0) name.Fail("there is no slot '" + std::string(name.Text()) + "'");
    return slot;
}

// Blanks are skipped in the text but not in the word, so words must be given without them: "No
// Scale" matches noScale.
bool FileReading::IsSameWord(std::string_view text, std::string_view word) {
    std::size_t matched = 0;
    for (const char c : text) {
        if (c == ' ') continue;
        const auto lower = [](char letter) { return std::tolower(static_cast<unsigned char>(letter)); };
        // The length test comes first and keeps the index inside the word. "norm" gets through the
        // loop for "normal" and fails at the final comparison.
        if (matched == word.size() || lower(c) != lower(word[matched])) return false;
        ++matched;
    }
    return matched == word.size();
}

Color ReadColor(const JsonValue& value) {
    const std::string_view digits = value.Text();
    std::uint32_t bits = 0;
    const auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    const bool whole = error == std::errc() && stop == digits.data() + digits.size();
    if (!whole || (digits.size() != 6 && digits.size() != 8)) value.Fail("a colour needs six or eight hex digits");
    // FF8000 becomes FF8000FF, so both forms have red in the top byte.
    if (digits.size() == 6) bits = bits << 8 | 0xFF;
    const auto channel = [&](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

Inherit ReadInherit(const JsonValue& value, FileReading& reading) {
    return reading.Choose(value, Inherit::Normal,
                          {{"normal", Inherit::Normal},
                           {"onlyTranslation", Inherit::OnlyTranslation},
                           {"noRotationOrReflection", Inherit::NoRotationOrReflection},
                           {"noScale", Inherit::NoScale},
                           {"noScaleOrReflection", Inherit::NoScaleOrReflection}});
}

void ReadMixes(const JsonValue& json, ConstraintPose& pose) {
    const auto read = [&](std::string_view newer, std::string_view older, float absent) {
        const JsonValue value = json[newer];
        return value ? value.Number() : json[older].Number(absent);
    };
    pose.MixRotation = read("mixRotate", "rotateMix", 1);
    pose.MixX = read("mixX", "translateMix", 1);
    // Needs MixX to be set already: a lone mixX of 0.5 gives 0.5 for both axes, but translateMix,
    // if present, goes before it.
    pose.MixY = read("mixY", "translateMix", pose.MixX);
    pose.MixScaleX = read("mixScaleX", "scaleMix", 1);
    pose.MixScaleY = read("mixScaleY", "scaleMix", pose.MixScaleX);
    pose.MixShearY = read("mixShearY", "shearMix", 1);
}

}  // namespace skeleton
