#include "framework/localization/ToLocalized.h"

#include <unicode/coll.h>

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

std::string SortKey(const std::string& text) {
    static const std::unique_ptr<const icu::Collator> order = [] {
        UErrorCode error = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> root(icu::Collator::createInstance(icu::Locale::getRoot(), error));
        return U_SUCCESS(error) ? std::move(root) : nullptr;
    }();
    // Without the library's order, texts are sorted by their bytes.
    if (!order) return text;
    const auto unicode = icu::UnicodeString::fromUTF8(text);
    std::string key(order->getSortKey(unicode, nullptr, 0), 0);
    order->getSortKey(unicode, reinterpret_cast<uint8_t*>(key.data()), static_cast<int32_t>(key.size()));
    return key;
}

}  // namespace game
