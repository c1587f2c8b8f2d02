// What a player waits for when their cloud or the content network is silent, slow, out of order, or lies: a table of
// the seconds of game time until they can go on, for each kind of request and each place in the game.
//
//     bad-answers [WORD]        only the rows with this in their name
//
// With journey and pictures on the device, silence and errors may take five seconds at most. No start may change the
// journey, and on a new phone none may begin anew without a question. A new phone's second number, for the content
// network, is how long its first chapter takes to begin.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "../Moments.h"
#include "../parts/ContentNetwork.h"
#include "../parts/Find.h"
#include "../parts/FolderCloud.h"
#include "app/App.h"
#include "content/assets/IAssetManager.h"
#include "engine/core/Loop.h"
#include "engine/input/Input.h"
#include "state/files/DelayedSavingManager.h"
#include "state/flow/IGameSceneService.h"

using namespace game;

namespace {

constexpr double MOST_SECONDS = 5, SLOW_SECONDS = 1.5, NEVER = 300;

enum class Request { None, List, Read, Write, Delete, All };
BOOST_DESCRIBE_ENUM(Request, None, List, Read, Write, Delete, All)
enum class Mood { Silent, Fails, Slow, Lies };
BOOST_DESCRIBE_ENUM(Mood, Silent, Fails, Slow, Lies)

/** A cloud that answers one kind of request badly, or every kind. */
class BadCloud : public FolderCloud {
  public:
    BadCloud(std::filesystem::path folder, Request request, Mood mood)
        : FolderCloud(std::move(folder)), request_(request), mood_(mood) {}

    VarnetTask<std::vector<std::string>> GetPlayerBlobs() override {
        return Answer<std::vector<std::string>>(Request::List, [this] { return FolderCloud::GetPlayerBlobs(); }, {});
    }
    VarnetTask<varnet::ReadPlayerBlobResult> ReadPlayerBlob(std::string name) override {
        return Answer<varnet::ReadPlayerBlobResult>(Request::Read,
                                                    [=, this] { return FolderCloud::ReadPlayerBlob(name); },
                                                    {std::make_shared<std::string>("<html>Sign in</html>"), {}});
    }
    VarnetTask<varnet::WritePlayerBlobResult> WritePlayerBlob(std::string name, Bytes blob) override {
        return Answer<varnet::WritePlayerBlobResult>(
            Request::Write, [=, this] { return FolderCloud::WritePlayerBlob(name, blob); }, {});
    }
    VarnetTask<varnet::WritePlayerBlobResult> DeletePlayerBlob(std::string name) override {
        return Answer<varnet::WritePlayerBlobResult>(Request::Delete,
                                                     [=, this] { return FolderCloud::DeletePlayerBlob(name); }, {});
    }

  private:
    template <class T>
    VarnetTask<T> Answer(Request request, std::function<VarnetTask<T>()> truth, T lie) {
        const bool isBad = request == request_ || request_ == Request::All;
        if (isBad && mood_ == Mood::Silent) co_await WaitUntil([] { return false; });
        if (isBad && mood_ == Mood::Fails) co_return VarnetError{VarnetError::ServiceUnavailable, "out of order"};
        if (isBad && mood_ == Mood::Lies) co_return lie;
        if (isBad) co_await WaitDelay(SLOW_SECONDS);
        co_return co_await truth();
    }

    const Request request_;
    const Mood mood_;
};

struct Case {
    std::string Name;
    Request AskedOfCloud = Request::None;
    Mood Cloud = Mood::Slow;
    /** What the content network is told. Without it, all content is on board. */
    std::string Network = "";
    /** The longest waits that are allowed: on the phone, and until the first chapter on a new one. */
    double Longest = MOST_SECONDS, LongestOnNewPhone = NEVER;
};

std::vector<Case> AllCases() {
    std::vector<Case> cases;
    const std::tuple<std::string, std::string, double> troubles[] = {{"silent", "silent 9999", 10},
                                                                     {"fails", "fails 9999", 10},
                                                                     {"slow", "late 9999", 30},
                                                                     {"lies", "lies 9999", 10}};
    // The slowest cases come first.
    cases.push_back({.Name = "20 KB/s", .Network = "speed 20000", .LongestOnNewPhone = 60});
    // As in a tunnel.
    cases.push_back({"all silent", Request::All, Mood::Silent, "silent 9999"});
    for (const auto& [what, files] : {std::pair("pictures", "webp$|mp3$"),
                                      {"root file", "root.json"},
                                      {"manifest", "manifest.json"},
                                      {"check", "CHECK"}}) {
        for (const auto& [how, order, longest] : troubles) {
            cases.push_back({.Name = what + (" " + how), .Network = order + " " + files, .LongestOnNewPhone = longest});
        }
    }
    for (const Request request : {Request::List, Request::Read, Request::Write, Request::Delete}) {
        for (const Mood mood : {Mood::Silent, Mood::Fails, Mood::Slow, Mood::Lies}) {
            const bool isShort = mood == Mood::Silent || mood == Mood::Fails;
            cases.push_back(
                {EnumName(request) + " " + EnumName(mood), request, mood, "", isShort ? MOST_SECONDS : NEVER});
        }
    }
    cases.push_back({.Name = "good"});
    return cases;
}

/** All waits in seconds, as the processes tell each other. */
struct Waits {
    double Start, Line, Again, Home, NewPhone, NewChapter;
    bool IsAsked, IsJourneyKept, IsJourneyKeptOnNewPhone;
};

/** Tells journeys apart by the story's state. */
size_t Journey() { return std::hash<std::string>()(Model<GameStateModel>().CurrentStoryState); }

/** One evening of the player. Only in a process of its own. */
class Evening {
  public:
    Evening(const std::filesystem::path& data, std::shared_ptr<FolderCloud> cloud, const std::string& network)
        : app_({.Headless = true, .Stepped = true, .Width = 90, .Height = 160, .Language = "en_US", .Data = data}) {
        VarnetGamesSdk::Instance().BlobStoreApi = std::move(cloud);
        if (network.empty()) return;
        Device().Platform = Platform::Android;
        network_ = std::make_unique<ContentNetwork>(data / "phone", "{}");
        network_->Do(network);
        // Time-outs of the network are real, so the game must not run faster.
        if (network != WELL) network_->Do("pace 1");
    }

    /** Seconds until the condition holds and the player can see it, or a question is there. */
    template <class Condition>
    double Await(Condition isThere) {
        const double start = Time::Real();
        while (IsCovered() || !(isThere() || IsAsked())) {
            if (!Frame() || Time::Real() > start + NEVER) return NEVER;
        }
        return Time::Real() - start;
    }
    static bool IsAsked() { return Locator::Get<IScreenManager>()->IsScreenOpened(UIConstants::MODAL_SCREEN_ID); }

    void Play(Waits& waits, size_t journey) {
        waits.Start = Await(IsMenuThere);
        waits.IsJourneyKept = Journey() == journey;
        waits.Line = std::max(Continue(), Play(1));
        waits.Again = RideAgain();
        Play(1);
        waits.Home = GoHome();
    }
    /** Starts a new phone. `journey` is the cloud's, 0 without one. */
    void Begin(Waits& waits, size_t journey) {
        waits.NewPhone = Await(IsMenuThere);
        waits.IsAsked = IsAsked();
        waits.IsJourneyKeptOnNewPhone = journey == 0 || IsAsked() || Journey() == journey;
        if (network_ && !waits.IsAsked) waits.NewChapter = Continue();
    }
    void GetAllPictures() {
        const auto assets = Locator::Get<IAssetManager>();
        const auto entries = assets->GetAssetsDataInManifest();
        const auto isMissing = [&](const auto& entry) {
            return entry->Path.ends_with(".webp") && !assets->AssetExists(entry->TRN);
        };
        while (std::any_of(entries.begin(), entries.end(), isMissing)) Frame();
    }

    double Continue() {
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
        return Await(IsLineThere);
    }
    /** Plays for so many seconds, and gives the wait for the next line. */
    double Play(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end && Frame();) player_.Act();
        return Await(IsLineThere);
    }
    double RideAgain() {
        Locator::Get<RuntimeSceneService>()->OnCompleteScene.Notify();
        Await([] { return Find("Ride again") && FindPlace(*Find("Ride again")); });
        const Vec2 place = *FindPlace(*Find("Ride again"));
        Input::Feed({.What = InputEvent::Kind::PointerDown, .Position = place});
        Input::Feed({.What = InputEvent::Kind::PointerUp, .Position = place});
        return Await(IsLineThere);
    }
    double GoHome() {
        IGameSceneService::Running()->Exit(GameTriggers::GoToMenu);
        return Await(IsMenuThere);
    }
    void Send() {
        const Task<> sending = Locator::Get<DelayedSavingManager>()->FlushTask();
        while (!sending.IsDone()) Frame();
    }

    /** What the content network is told when nothing is wrong with it. */
    static constexpr auto WELL = "speed 0";

  private:
    bool Frame() {
        const bool goesOn = app_.RunFrame();
        if (network_) network_->Update();
        return goesOn;
    }
    static bool IsCovered() {
        const auto screens = Locator::GetAll<IScreenManager>();
        return screens.empty() || screens.front()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID);
    }

    App app_;
    std::unique_ptr<ContentNetwork> network_;
    Player player_{1};
};

template <class Live>
void Fork(Live live) {
    if (fork() != 0) return;
    live();
    _exit(0);
}
void WaitForAll() {
    while (wait(nullptr) > 0) {
    }
}

}  // namespace

int main(int count, char** arguments) {
    const auto folder = std::filesystem::temp_directory_path() / ("bad-answers-" + std::to_string(getpid()));
    void* const shared = mmap(nullptr, 1 << 16, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& journey = *static_cast<size_t*>(shared);
    auto* const rows = reinterpret_cast<Waits*>(&journey + 1);
    Fork([&] {
        Evening evening(folder / "phone", std::make_shared<FolderCloud>(folder / "cloud"), Evening::WELL);
        evening.Await(IsMenuThere);
        evening.Continue();
        evening.Play(40);
        evening.GetAllPictures();
        evening.GoHome();
        evening.Send();
        journey = Journey();
    });
    WaitForAll();
    std::filesystem::remove_all(folder / "phone/phone");

    std::vector<Case> cases = AllCases();
    if (count > 1)
        std::erase_if(cases, [&](const Case& each) { return each.Name.find(arguments[1]) == std::string::npos; });
    int running = 0;
    for (size_t i = 0; i < cases.size(); ++i) {
        for (const char* const device : {"phone", "new phone"}) {
            const auto own = folder / std::to_string(i) / device;
            std::filesystem::create_directories(own);
            const bool isNew = !std::filesystem::exists(folder / device),
                       isFirstStart = isNew && !cases[i].Network.empty();
            if (!isFirstStart) std::filesystem::copy(folder / "cloud", own / "cloud");
            if (!isNew) std::filesystem::copy(folder / device, own, std::filesystem::copy_options::recursive);
            constexpr int most = 16;
            if (++running > most) wait(nullptr);
            Fork([&] {
                const auto cloud = std::make_shared<BadCloud>(own / "cloud", cases[i].AskedOfCloud, cases[i].Cloud);
                Evening evening(own, cloud, cases[i].Network);
                isNew ? evening.Begin(rows[i], isFirstStart ? 0 : journey) : evening.Play(rows[i], journey);
            });
        }
    }
    WaitForAll();

    bool isWell = true;
    std::printf("\n%-17s%8s%8s%8s%8s%11s\n", "", "start", "line", "again", "home", "new phone");
    for (size_t i = 0; i < cases.size(); ++i) {
        const Waits& row = rows[i];
        const bool isOnTime = std::max({row.Start, row.Line, row.Again, row.Home}) <= cases[i].Longest &&
                              row.NewChapter <= cases[i].LongestOnNewPhone;
        const bool isRight = row.IsJourneyKept && row.IsJourneyKeptOnNewPhone && row.Home > 0 && isOnTime;
        std::printf("%-17s%8.1f%8.1f%8.1f%8.1f%11.1f", cases[i].Name.c_str(), row.Start, row.Line, row.Again, row.Home,
                    row.NewPhone);
        if (row.NewChapter > 0) std::printf("%8.1f", row.NewChapter);
        std::printf("%s%s\n", row.IsAsked ? ", asked to try again" : "", isRight ? "" : "   <- wrong");
        isWell &= isRight;
    }
    std::filesystem::remove_all(folder);
    return !isWell;
}
