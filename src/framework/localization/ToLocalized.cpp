#include "framework/localization/ToLocalized.h"

#include <set>

#include "framework/localization/LocalizationManager.h"

namespace game {

static constexpr auto MISSING_LOC_PREFIX = "MISSING:";

std::string ToLocalized(const std::string& key) {
    const auto manager = Locator::Get<ILocalizationManager>();
    if (auto text = manager->TryGetLocalizedText(key)) return *std::move(text);
    static std::set<std::pair<Languages, std::string>> reported;
    if (reported.emplace(manager->CurrentLanguage(), key).second) {
        Debug::LogWarning("Missing localized text for key: " + key, LocalizationConstants::LOCALIZATION_LOG_CHANNEL);
    }
    return manager->UseMissingLogPrefix() ? MISSING_LOC_PREFIX + key : key;
}

}  // namespace game
