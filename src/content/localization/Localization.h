#pragma once

#include <set>

#include "content/assets/IAssetManager.h"
#include "content/settings/SettingsModel.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** A language of the content: by which codes of the platform it is chosen, and in whose folder its tables lie. */
struct LocalizationData {
    std::string language;
    std::vector<std::string> codes;
    std::string folder;
};
BOOST_DESCRIBE_STRUCT(LocalizationData, (), (language, codes, folder))

struct LocalizationDirectory {
    std::vector<LocalizationData> localizations;

    /** Null when there is none. */
    const LocalizationData* GetLocalizationData(Languages language) const;
    const LocalizationData* GetLocalizationDataByCode(const std::string& code) const;
};
BOOST_DESCRIBE_STRUCT(LocalizationDirectory, (), (localizations))

/**
 * Brings the texts: English and the player's language before anything else starts, and others when the player changes
 * the language. The latest choice wins, whatever arrives first. What cannot be had is English until it can.
 */
class LocalizationManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    Task<> ChangeLanguage(Languages language, CancellationToken token);
    Task<> WaitForTexts(Languages language, std::set<std::string> missing, CancellationToken token);

    std::shared_ptr<LocalizationManager> localizationManager_;
    CancellationSource changing_;
    Connection listening_;
};

/** Runs a function of the story that is being played, for texts that depend on it. */
class IStoryFunctions {
  public:
    virtual ~IStoryFunctions() = default;
    virtual std::string Evaluate(const std::string& function, const std::vector<std::string>& arguments) = 0;
};

struct LocalizationUtilities {
    /** `None` becomes what the platform prefers, or English. */
    static Languages GetLanguage(int64_t language);
    /** The text of the key is the TRN of an asset. English when the language has none; empty when English lacks it too.
     */
    static std::string ToLocalizedAssetTRN(const std::string& key);
    static std::string ToLocalizedWithPronouns(const std::string& key);
    /** Fills marks like {S("he", "she", "they")} in by calling the story's function S. */
    static std::string GetPronounReplacement(const std::string& localizedText);
    /** Loads all tables of the language. Gives the TRNs of those that cannot be had. */
    static Task<std::set<std::string>> UpdateLocalizationMap(Languages language,
                                                             std::shared_ptr<ILocalizationManager> localizationManager,
                                                             CancellationToken token);
    /** Loads the tables and sets the language. English stands in for what cannot be had, and for unknown languages. */
    static Task<std::set<std::string>> TakeLanguage(Languages language,
                                                    std::shared_ptr<ILocalizationManager> localizationManager,
                                                    CancellationToken token);
};

/** Shows, on the image beside it, the picture that a localization key names. */
class LocalizedImage : public Component {
  public:
    std::string entryName;
    void OnCreate() override;

  private:
    Connection listening_;
};
BOOST_DESCRIBE_STRUCT(LocalizedImage, (Component), (entryName))

/** Hides its object in one language. */
class DisableForLanguage : public Component {
  public:
    Languages language = Languages::en_US;
    void OnCreate() override;

  private:
    Connection listening_;
};
BOOST_DESCRIBE_STRUCT(DisableForLanguage, (Component), (language))

}  // namespace game
