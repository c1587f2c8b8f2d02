#pragma once

#include "engine/ui/Label.h"
#include "framework/localization/LocalizationManager.h"

namespace game {

/** Writes the text of a key into the label beside it, and again whenever the player changes the language. */
class LocalizedText : public Component {
  public:
    std::string entryName;
    /** A missing text then reads ENTRY_NOT_FOUND. */
    bool useUnsafeLoc = false;

    void OnCreate() override;
    /** Shows the text of another key from now on. */
    void Show(const std::string& entry);

  private:
    void UpdateText();

    std::shared_ptr<ILocalizationManager> localizationManager_;
    Connection languageChanging_;
};
BOOST_DESCRIBE_STRUCT(LocalizedText, (Component), (entryName, useUnsafeLoc))

}  // namespace game
