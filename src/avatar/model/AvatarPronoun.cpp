#include "avatar/model/AvatarPronoun.h"

#include <algorithm>

#include "engine/core/Format.h"
#include "framework/Debug.h"
#include "framework/IsBlank.h"
#include "framework/TextCase.h"
#include "framework/localization/ToLocalized.h"

namespace game {

namespace {

constexpr auto CHANNEL = "Pronouns";

struct Words {
    AvatarPronoun Pronoun;
    std::string Subject, Object, LocKey;
};
const Words words[] = {{AvatarPronoun::HeHim, "he", "him", "PronounHeHim"},
                       {AvatarPronoun::SheHer, "she", "her", "PronounSheHer"},
                       {AvatarPronoun::TheyThem, "they", "them", "PronounTheyThem"}};

std::string WordOf(AvatarPronoun pronoun, std::string Words::*kind, const char* name) {
    for (const Words& entry : words) {
        if (entry.Pronoun == pronoun) return entry.*kind;
    }
    Debug::LogError(Format("Could not get {0} pronoun for: {1}", name, EnumName(pronoun)), CHANNEL);
    return {};
}

std::string Capital(std::string word) {
    if (!word.empty()) word[0] = static_cast<char>(std::toupper(word[0]));
    return word;
}

}  // namespace

std::optional<AvatarPronoun> FindPronoun(const std::string& text) {
    const std::string lower = ToLower(text);
    for (const Words& entry : words) {
        if (lower == entry.Subject || lower == entry.Object) return entry.Pronoun;
    }
    return std::nullopt;
}

AvatarPronoun GetPronounFromString(const std::string& text) {
    if (const auto pronoun = FindPronoun(text)) return *pronoun;
    Debug::LogError(
        IsBlank(text) ? "Could not get pronoun for empty string" : "Could not get pronoun enum for: " + text, CHANNEL);
    return DEFAULT_PRONOUN;
}

std::string GetObjectPronoun(AvatarPronoun pronoun) { return WordOf(pronoun, &Words::Object, "object"); }
std::string GetSubjectPronoun(AvatarPronoun pronoun) { return WordOf(pronoun, &Words::Subject, "subject"); }
std::string GetObjectPronounCapital(AvatarPronoun pronoun) { return Capital(GetObjectPronoun(pronoun)); }
std::string GetSubjectPronounCapital(AvatarPronoun pronoun) { return Capital(GetSubjectPronoun(pronoun)); }

std::string GetLocalizedPronoun(AvatarPronoun pronoun) {
    const auto* const entry =
        std::find_if(std::begin(words), std::end(words), [&](const Words& entry) { return entry.Pronoun == pronoun; });
    try {
        return ToLocalized(entry == std::end(words) ? std::string() : entry->LocKey);
    } catch (const std::exception& error) {
        Debug::LogError(std::string("Could not get localized pronoun. Exception: ") + error.what(), CHANNEL);
        return "ERROR";
    }
}

}  // namespace game
