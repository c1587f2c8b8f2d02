// What years of play cost. On a show that tests/season/long-show.py has made, it makes players who have played so many
// chapters of it and know everybody, and says what the same evening costs each of them:
//
//     long-life CONTENT [CHAPTERS...]
//
// Times are the processor's, so that a busy machine counts little.
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <iostream>

#include "../Moments.h"
#include "../Resident.h"
#include "app/App.h"
#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "stage/entities/EntitiesModel.h"
#include "state/files/ISavePoints.h"
#include "state/flow/IGameSceneService.h"
#include "state/models/ProgressSnapshotsModel.h"
#include "state/models/UserModel.h"
#include "story/playing/SeasonStory.h"

using namespace game;

namespace {

constexpr int LINES = 20;

AppOptions OptionsFor(const std::filesystem::path& content, const std::filesystem::path& data) {
    return {.Headless = true, .Width = 90, .Height = 160, .Data = data, .Content = content};
}

template <class T>
T Wait(App& app, Task<T> task) {
    while (!task.IsDone()) app.RunFrame();
    return static_cast<T>(task.Result());
}

void AwaitMenu(App& app) {
    const auto isCovered = [] { return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID); };
    while (!IsMenuThere() || isCovered()) app.RunFrame();
}

// ---- Making a player

/** Plays the story alone, without its stage, and keeps what the game would have kept. */
class Years {
  public:
    explicit Years(App& app) : app_(app) {}

    /** Plays so many chapters, up to the first line of the next one. */
    void Play(int chapters) {
        Begin(Wait(app_, SeasonStory::Get({})));
        while (chapter_ <= chapters) {
            ink::Story& story = *scene_->Story();
            const int before = chapter_;
            if (story.CanContinue()) {
                story.Continue();
            } else if (const auto choices = story.Choices(); !choices.empty()) {
                story.Choose(choices[dice_() % choices.size()].Index);
            } else if (const auto next = Wait(app_, SeasonStory::GetNext(scene_, {}))) {
                Begin(next);
            } else {
                throw std::runtime_error("The show is over after " + std::to_string(chapter_) + " chapters");
            }
            if (chapter_ > before) Keep();
        }
        Wait(app_, Locator::Get<ISavePoints>()->Save());
    }

  private:
    void Begin(std::shared_ptr<RuntimeScene> scene) {
        scene_ = std::move(scene);
        ink::Story& story = *scene_->Story();
        const auto trnOf = [&story](const StoryValues& arguments) { return story.Call("GetTRN", arguments).ToText(); };
        story.Bind("SeasonSetExternal", {}, [trnOf](const StoryValues& season) {
            Model<ProgressModel>().CurrentSeasonTrn = trnOf(season);
            return StoryValue();
        });
        story.Bind("AddListenerExternal", {}, [](const StoryValues& listener) {
            Model<GameStateModel>().InkListeners.Set(listener[0].ToText(), listener[1].ToText());
            return StoryValue();
        });
        story.Bind("ChapterSetExternal", {}, [trnOf, this](const StoryValues& chapter) {
            Model<ProgressModel>().MoveToChapter(trnOf(chapter));
            ++chapter_;
            return StoryValue();
        });
    }

    void Keep() {
        auto& state = Model<GameStateModel>();
        state.CurrentStitch = scene_->Story()->Previous()->Knot;
        state.GoOn(scene_->CurrentState());
        state.StorySeasonTRN = SeasonStory::SeasonOf(*scene_);
        const std::string chapter = Model<ProgressModel>().CurrentChapterTRN;
        Model<ProgressSnapshotsModel>().Snapshots.Set(chapter, ProgressSnapshot::Take());
        Wait(app_, Locator::Get<ISavePoints>()->Save());
    }

    App& app_;
    std::shared_ptr<RuntimeScene> scene_;
    std::minstd_rand dice_;
    int chapter_ = 0;
};

void Make(AppOptions options, int chapters) {
    options.Stepped = true;
    App app(options);
    AwaitMenu(app);
    Model<UserModel>().HasPlayerAvatarBeenCreated = true;
    const std::string known = Locator::Get<InteractiveFictionConfig>()->KnownByPlayerFlagTRN;
    for (const auto& [trn, entity] : Model<EntitiesModel>().Entities) {
        if (const auto* const flag = entity->Flags.Find(known)) (*flag)->CurrentValue = true;
    }
    Years(app).Play(chapters);
}

/** Plays the evening before, so that there are photographs of everybody in sight. */
void Visit(AppOptions options) {
    options.Stepped = true;
    App app(options);
    AwaitMenu(app);
    const auto rest = [&app] {
        for (const double end = Time::Now() + 5; Time::Now() < end;) app.RunFrame();
    };
    rest();
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
    while (!IsLineThere()) app.RunFrame();
    rest();
}

// ---- The evening

/** Megabytes that this process has written. */
double Written() {
    std::ifstream io("/proc/self/io");
    std::string name;
    double bytes = 0;
    io >> name >> bytes >> name >> bytes;
    return bytes * 1e-6;
}

double SizeOf(const std::filesystem::path& folder, const std::string& name) {
    double size = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const bool isMeant = file.is_regular_file() && file.path().filename().string().starts_with(name);
        if (isMeant) size += static_cast<double>(file.file_size()) * 1e-6;
    }
    return size;
}

double LongestFrameUntil(App& app, const std::function<bool()>& isOver) {
    double longest = 0;
    while (!isOver()) {
        const Moment start;
        app.RunFrame();
        longest = std::max(longest, Moment().Main - start.Main);
    }
    return longest;
}

using Row = std::pair<const char*, double>;

std::vector<Row> Spend(const AppOptions& options) {
    std::vector<Row> rows;
    const auto saves = options.Data / "local_replica";
    const bool hasSaves = std::filesystem::exists(saves);
    rows.emplace_back("all saves, MB", hasSaves ? SizeOf(saves, "") : 0);
    rows.emplace_back("of them read at a start, MB",
                      hasSaves ? SizeOf(saves, "") - SizeOf(saves, "progress-snapshot-") : 0);
    const Moment start;
    App app(options);
    const auto isCovered = [] { return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID); };
    const double longest = LongestFrameUntil(app, [&] { return IsMenuThere() && !isCovered(); });
    rows.emplace_back("start to the menu, s", Moment().All - start.All);
    rows.emplace_back("- its longest frame, ms", longest * 1e3);
    rows.emplace_back("memory in the menu, MB", Resident().Now);

    for (const char* const name : {"\"Continue\" to the first line, s", "the same once more, s"}) {
        const Moment pressed;
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
        while (!IsLineThere() || isCovered()) app.RunFrame();
        rows.emplace_back(name, Moment().All - pressed.All);
        if (rows.back().first == name && name[0] == 't') break;
        rows.emplace_back("most memory until then, MB", Resident().Most);
        Locator::Get<IGameSceneService>()->Exit(GameTriggers::GoToMenu);
        AwaitMenu(app);
    }

    Player player(1);
    std::vector<double> frames;
    const auto& state = Model<GameStateModel>();
    const double writtenBefore = Written();
    for (int line = 0; line < LINES; ++line) {
        const std::string before = state.CurrentStoryState;
        frames.push_back(LongestFrameUntil(app, [&] {
            player.Act();
            return state.CurrentStoryState.Value() != before;
        }));
    }
    std::nth_element(frames.begin(), frames.begin() + LINES / 2, frames.end());
    rows.emplace_back("one line, its longest frame, ms", frames[LINES / 2] * 1e3);
    rows.emplace_back("written for it, MB", (Written() - writtenBefore) / LINES);

    const Moment began;
    const double writtenFor = Written();
    Model<ProgressSnapshotsModel>().Snapshots.Set("here", ProgressSnapshot::Take());
    const Task<> saving = Locator::Get<ISavePoints>()->Save();
    rows.emplace_back("a chapter's beginning, main thread, ms", (Moment().Main - began.Main) * 1e3);
    while (!saving.IsDone()) app.RunFrame();
    rows.emplace_back("- written for it, MB", Written() - writtenFor);
    return rows;
}

/** Runs each life in a process of its own. */
template <class Live>
bool IsWell(Live live) {
    if (fork() == 0) {
        try {
            live();
        } catch (const std::exception& error) {
            std::cerr << "long-life: " << error.what() << "\n";
            _exit(1);
        }
        _exit(0);
    }
    int status = 0;
    wait(&status);
    return status == 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "long-life CONTENT [CHAPTERS...]\n";
        return 2;
    }
    const auto folder = std::filesystem::temp_directory_path() / ("long-life-" + std::to_string(getpid()));
    std::vector<std::string> lives(arguments + 2, arguments + count);
    if (lives.empty()) lives = {"3"};
    std::vector<std::string> names;
    std::map<std::string, std::string> table;
    std::string head;
    bool isWell = true;
    for (const std::string& chapters : lives) {
        const AppOptions options = OptionsFor(std::filesystem::absolute(arguments[1]), folder / chapters);
        const auto file = folder / (chapters + ".txt");
        isWell = isWell && IsWell([&] { Make(options, std::stoi(chapters)); }) && IsWell([&] { Visit(options); }) &&
                 IsWell([&] {
                     std::ofstream out(file);
                     for (const auto& [name, value] : Spend(options)) out << name << "\t" << value << "\n";
                 });
        std::ifstream rows(file);
        for (std::string name, value; std::getline(rows, name, '\t') && std::getline(rows, value);) {
            if (!table.contains(name)) names.push_back(name);
            table[name] += "\t" + value;
        }
        head += "\t" + chapters;
    }
    std::filesystem::remove_all(folder);
    std::cout << "chapters played" << head << "\n";
    for (const auto& name : names) std::cout << name << table[name] << "\n";
    return !isWell;
}
