#include "framework/localization/LocalizedText.h"

#include "framework/localization/ToLocalized.h"

namespace game {

REGISTER_COMPONENT(LocalizedText)

void LocalizedText::OnCreate() {
    localizationManager_ = Locator::Get<ILocalizationManager>();
    languageChanging_ = localizationManager_->OnLanguageChanged.Subscribe([this](Languages) { UpdateText(); });
    UpdateText();
}

void LocalizedText::Show(const std::string& entry) {
    entryName = entry;
    if (localizationManager_) UpdateText();
}

void LocalizedText::UpdateText() {
    static constexpr auto CHANNEL = LocalizationConstants::LOCALIZATION_LOG_CHANNEL;
    std::string text = LocalizationConstants::COULD_NOT_LOCALIZE_STRING;
    try {
        text = useUnsafeLoc ? localizationManager_->GetLocalizedText(entryName) : ToLocalized(entryName);
    } catch (const std::exception& e) {
        Debug::LogException(e, CHANNEL, &Object());
    }
    if (Label* const label = Object().Get<Label>()) label->Text = text;
    Debug::Log("Text updated to: " + text, CHANNEL, &Object());
}

}  // namespace game
