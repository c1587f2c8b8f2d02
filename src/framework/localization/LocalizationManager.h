#pragma once

#include "engine/core/Event.h"
#include "framework/files/FileManager.h"
#include "framework/localization/Languages.h"

namespace game {

struct LocalizationConstants {
    static constexpr auto LOCALIZATION_LOG_CHANNEL = "Localization", COULD_NOT_LOCALIZE_STRING = "ENTRY_NOT_FOUND";
};

/** A table of texts by key, as files hold it. Texts may have places to fill in: "{0}". */
struct LocalizationFile {
    OrderedMap<std::string, std::string> entries;
};
BOOST_DESCRIBE_STRUCT(LocalizationFile, (), (entries))

class ILocalizationFilesLoader {
  public:
    virtual ~ILocalizationFilesLoader() = default;
    /** Empty when there is no such file; a damaged one is an error that names it. */
    virtual Task<LocalizationFile> LoadFile(std::string fileUri, CancellationToken token) = 0;
};

class FileManagerFilesLoader : public ILocalizationFilesLoader,
                               public std::enable_shared_from_this<FileManagerFilesLoader> {
  public:
    explicit FileManagerFilesLoader(std::shared_ptr<IFileManager> fileManager) : fileManager_(std::move(fileManager)) {}
    Task<LocalizationFile> LoadFile(std::string fileUri, CancellationToken token) override;

  private:
    const std::shared_ptr<IFileManager> fileManager_;
};

/**
 * The texts of all languages, and which of them the player reads. Most code asks ToLocalized; a label in a template
 * follows the language with a LocalizedText.
 */
class ILocalizationManager {
  public:
    virtual ~ILocalizationManager() = default;

    /** Raised by each SetLanguage, also when the language was set already. */
    Event<Languages> OnLanguageChanged;
    /** For callers that need another language's text; nothing in here falls back to it. */
    Languages FallbackLanguage = Languages::en_US;

    /** Whether a missing text is to be seen as one. */
    virtual bool UseMissingLogPrefix() const = 0;
    virtual Languages CurrentLanguage() const = 0;
    /** The one that the player reads: the current one, or what stands in for it. */
    virtual Languages TextLanguage() const = 0;
    /** The language's files should be there by then. Until they can be had, `standIn` has the missing texts. */
    virtual void SetLanguage(Languages language, std::optional<Languages> standIn = {}) = 0;

    virtual Task<> LoadFile(Languages language, std::string fileUri, CancellationToken token = {}) = 0;
    /** Of several texts for a key, the first that came counts. */
    virtual void AddFile(Languages language, const LocalizationFile& file) = 0;

    /** None when there is no such text. */
    virtual std::optional<std::string> TryGetLocalizedTextForLanguage(std::string_view entryName,
                                                                      Languages language) const = 0;
    virtual std::optional<std::string> TryGetLocalizedText(std::string_view entryName) const = 0;
    bool HasLocalizedTextInLanguage(std::string_view entryName, Languages language) const {
        return TryGetLocalizedTextForLanguage(entryName, language).has_value();
    }
    bool HasLocalizedText(std::string_view entryName) const { return TryGetLocalizedText(entryName).has_value(); }
    /** Throw std::runtime_error when there is no such text. */
    virtual std::string GetLocalizedTextForLanguage(std::string_view entryName, Languages language) const = 0;
    std::string GetLocalizedText(std::string_view entryName) const {
        if (auto text = TryGetLocalizedText(entryName)) return *std::move(text);
        return GetLocalizedTextForLanguage(entryName, CurrentLanguage());
    }
};

class LocalizationManager : public ILocalizationManager, public std::enable_shared_from_this<LocalizationManager> {
  public:
    LocalizationManager(std::shared_ptr<ILocalizationFilesLoader> filesLoader, Languages startingLanguage,
                        bool useMissingLogPrefix, Languages fallbackLanguage);

    bool UseMissingLogPrefix() const override { return useMissingLogPrefix_; }
    Languages CurrentLanguage() const override { return currentLanguage_; }
    Languages TextLanguage() const override { return standIn_.value_or(currentLanguage_); }
    void SetLanguage(Languages language, std::optional<Languages> standIn = {}) override;
    Task<> LoadFile(Languages language, std::string fileUri, CancellationToken token) override;
    void AddFile(Languages language, const LocalizationFile& file) override;
    std::optional<std::string> TryGetLocalizedTextForLanguage(std::string_view entryName,
                                                              Languages language) const override;
    std::optional<std::string> TryGetLocalizedText(std::string_view entryName) const override;
    std::string GetLocalizedTextForLanguage(std::string_view entryName, Languages language) const override;
    /** Forgets all texts. */
    void Shutdown() { files_.Clear(); }

  private:
    const std::shared_ptr<ILocalizationFilesLoader> filesLoader_;
    const bool useMissingLogPrefix_;
    Languages currentLanguage_;
    std::optional<Languages> standIn_;
    OrderedMap<Languages, LocalizationFile> files_;
};

}  // namespace game
