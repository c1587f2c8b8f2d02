// What a player waits for when their cloud is silent, slow, out of order, or lies: a table of the seconds of game time
// until they can go on, for each kind of request and each place in the game.
//
// With the journey on the device, silence and errors may take five seconds at most. No start may change the journey,
// and on a new phone none may begin anew without a question.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "../Moments.h"
#include "../parts/Find.h"
#include "../parts/FolderCloud.h"
#include "app/App.h"
#include "engine/core/Loop.h"
#include "engine/input/Input.h"
#include "state/files/DelayedSavingManager.h"
#include "state/flow/IGameSceneService.h"

using namespace game;

namespace {

constexpr double MOST_SECONDS = 5, SLOW_SECONDS = 1.5, NEVER = 300;

enum class Request { None, List, Read, Write, Delete };
BOOST_DESCRIBE_ENUM(Request, None, List, Read, Write, Delete)
enum class Mood { Silent, Fails, Slow, Lies };
BOOST_DESCRIBE_ENUM(Mood, Silent, Fails, Slow, Lies)

/** One kind of request does not go as it should. */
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
        const bool isBad = request == request_;
        if (isBad && mood_ == Mood::Silent) co_await WaitUntil([] { return false; });
        if (isBad && mood_ == Mood::Fails) co_return VarnetError{VarnetError::ServiceUnavailable, "out of order"};
        if (isBad && mood_ == Mood::Lies) co_return lie;
        if (isBad) co_await WaitDelay(SLOW_SECONDS);
        co_return co_await truth();
    }

    const Request request_;
    const Mood mood_;
};

/** In seconds, as the processes tell each other. */
struct Waits {
    double Start, Line, Again, Home, NewPhone;
    bool IsAsked, IsJourneyKept, IsJourneyKeptOnNewPhone;
};

/** Where the story is. */
size_t Journey() { return std::hash<std::string>()(Model<GameStateModel>().CurrentStoryState); }

/** Only in a process of its own. */
class Evening {
  public:
    Evening(const std::filesystem::path& data, std::shared_ptr<FolderCloud> cloud)
        : app_({.Headless = true, .Stepped = true, .Width = 90, .Height = 160, .Language = "en_US", .Data = data}) {
        VarnetGamesSdk::Instance().BlobStoreApi = std::move(cloud);
    }

    /** Seconds until this is there for the player, or a question. */
    template <class Condition>
    double Await(Condition isThere) {
        const double start = Time::Real();
        while (IsCovered() || !(isThere() || IsAsked())) {
            if (!app_.RunFrame() || Time::Real() > start + NEVER) return NEVER;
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
    void Begin(Waits& waits, size_t journey) {
        waits.NewPhone = Await(IsMenuThere);
        waits.IsAsked = IsAsked();
        waits.IsJourneyKeptOnNewPhone = IsAsked() || Journey() == journey;
    }

    double Continue() {
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
        return Await(IsLineThere);
    }
    /** Until the next line is there. */
    double Play(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end && app_.RunFrame();) player_.Act();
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
        while (!sending.IsDone()) app_.RunFrame();
    }

  private:
    static bool IsCovered() {
        const auto screens = Locator::GetAll<IScreenManager>();
        return screens.empty() || screens.front()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID);
    }

    App app_;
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

int main() {
    const auto folder = std::filesystem::temp_directory_path() / ("bad-cloud-" + std::to_string(getpid()));
    void* const shared = mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& journey = *static_cast<size_t*>(shared);
    auto* const rows = reinterpret_cast<Waits*>(&journey + 1);
    Fork([&] {
        Evening evening(folder / "phone", std::make_shared<FolderCloud>(folder / "cloud"));
        evening.Await(IsMenuThere);
        evening.Continue();
        evening.Play(40);
        evening.GoHome();
        evening.Send();
        journey = Journey();
    });
    WaitForAll();

    std::vector<std::pair<Request, Mood>> cases{{Request::None, Mood::Slow}};
    for (const Request request : {Request::List, Request::Read, Request::Write, Request::Delete}) {
        for (const Mood mood : {Mood::Silent, Mood::Fails, Mood::Slow, Mood::Lies}) cases.emplace_back(request, mood);
    }
    for (size_t i = 0; i < cases.size(); ++i) {
        for (const char* const device : {"phone", "new phone"}) {
            const auto own = folder / std::to_string(i) / device;
            std::filesystem::create_directories(own);
            std::filesystem::copy(folder / "cloud", own / "cloud");
            const bool isNew = !std::filesystem::exists(folder / device);
            if (!isNew) std::filesystem::copy(folder / device, own, std::filesystem::copy_options::recursive);
            Fork([&] {
                Evening evening(own, std::make_shared<BadCloud>(own / "cloud", cases[i].first, cases[i].second));
                isNew ? evening.Begin(rows[i], journey) : evening.Play(rows[i], journey);
            });
        }
        // A few at the same time.
        if (i % 4 == 0) WaitForAll();
    }
    WaitForAll();

    bool isWell = true;
    std::printf("\n%-14s%8s%8s%8s%8s%11s\n", "", "start", "line", "again", "home", "new phone");
    for (size_t i = 0; i < cases.size(); ++i) {
        const auto& [request, mood] = cases[i];
        const Waits& row = rows[i];
        const std::string name = request == Request::None ? "good" : EnumName(request) + " " + EnumName(mood);
        const double longest = std::max({row.Start, row.Line, row.Again, row.Home});
        const bool isOnTime = longest <= MOST_SECONDS || (mood != Mood::Silent && mood != Mood::Fails);
        const bool isRight = row.IsJourneyKept && row.IsJourneyKeptOnNewPhone && row.Home > 0 && isOnTime;
        std::printf("%-14s%8.1f%8.1f%8.1f%8.1f%11.1f%s%s\n", name.c_str(), row.Start, row.Line, row.Again, row.Home,
                    row.NewPhone, row.IsAsked ? ", asked to try again" : "", isRight ? "" : "   <- wrong");
        isWell &= isRight;
    }
    std::filesystem::remove_all(folder);
    return !isWell;
}
