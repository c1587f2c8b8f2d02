/*
 * Runs the game headless in a data folder of its own, waits until the first context is
 * initialized, and then walks the season data once for each language named on the command line.
 * Between a change of language and the printing, frames run until the localization manager reports
 * the new language. Failures are thrown and end in main's handler, which prints them and returns
 * 1.
 */
#include <filesystem>
#include <iostream>

#include "app/App.h"
#include "content/data/DataManager.h"
#include "content/records/Season.h"
#include "content/settings/SettingsModel.h"
#include "engine/core/Time.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "framework/services/Context.h"

using namespace game;

namespace {

constexpr double patience = 20;

// The condition is tested before each frame, so no frame runs if it already holds. The deadline is
// looked at only between frames, so one long frame can overrun it.
void RunUntil(App& app, const char* what, const std::function<bool()>& isThere) {
    for (const double end = Time::Real() + patience; !isThere(); app.RunFrame()) {
        if (Time::Real() > end) throw std::runtime_error(std::string("Still no ") + what);
    }
}

template <class Children, class Print>
void PrintRecord(const char* indent, const std::string& nameKey, const Children& children, Print print) {
    std::cout << indent << ToLocalized(nameKey) << "\n";
    for (const auto& trn : children) print(trn);
}

void PrintTree(IDataManager& data) {
    for (const auto& [trn, season] : data.GetByType<Season>()) {
        PrintRecord("", season->NameLocKey, season->EpisodeTRNs, [&](const std::string& episodeTRN) {
            const auto episode = data.GetByTRN<Episode>(episodeTRN);
            PrintRecord("  ", episode->NameLocKey, episode->ChapterTRNs, [&](const std::string& chapterTRN) {
                std::cout << "    " << ToLocalized(data.GetByTRN<Chapter>(chapterTRN)->NameLocKey) << "\n";
            });
        });
    }
}

}  // namespace

/** Starts the game and prints seasons, episodes and chapters in each language named, switching while it runs. */
int main(int count, char** arguments) try {
    AppOptions options{.Headless = true};
    options.Data = std::filesystem::temp_directory_path() / ("season-tree-" + std::to_string(getpid()));
    App app(options);
    RunUntil(app, "project", [] {
        const auto contexts = Locator::GetAll<Context>();
        return !contexts.empty() && contexts.front()->IsInitialized();
    });
    for (int i = 1; i < count; ++i) {
        const auto language = EnumFromName<Languages>(arguments[i]);
        if (!language) throw std::runtime_error(std::string("There is no language ") + arguments[i]);
        // The setting alone is not enough: ToLocalized() could still answer in the old language,
        // so the printing waits until the manager reports the new one.
        Model<SettingsModel>().Language = static_cast<int64_t>(*language);
        const auto localization = Locator::Get<ILocalizationManager>();
        RunUntil(app, arguments[i], [&] { return localization->CurrentLanguage() == *language; });
        PrintTree(*Locator::Get<IDataManager>());
    }
    std::filesystem::remove_all(options.Data);
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
