// two-journeys [SEEDS [FIRST]]: somebody plays on two or three devices by turns. They buy things, start over, turn the
// device, change its language, read the news and get new content. What goes wrong meanwhile is in TROUBLES: each seed
// has some of them.
//
// - A journey gives way only to one that has grown out of it, or by the player's answer. Two are never mixed.
// - The player is asked where both have gone on to different places, and nowhere else. Only where something else has
//   played in the cloud there may be a question too many, for nobody knows what that has grown out of.
// - In the end all devices have the same journey, and the beginnings of all chapters that it names. For the latter, see
//   `LosesBeginnings`.
#include <iostream>
#include <random>

#include "../Player.h"
#include "state/models/BadgeModel.h"
#include "state/models/DbModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"

using namespace game;

namespace {

constexpr int SITTINGS = 12;

struct Trouble {
    /** How often it comes, in percent of the sittings. */
    int Percent;
    /**
     * What a journey has left is deleted after three months, though another device may still need it. And what has not
     * reached the cloud is lost with the device's folder, or when that device goes on with another journey.
     */
    bool LosesBeginnings = false;
};
const std::map<std::string, Trouble> TROUBLES = {
    {"weeks later", {50, true}},
    {"with a wrong clock", {20, true}},
    {"with an old folder put back", {25, true}},
    {"after something else has played in the cloud", {15}},
    {"without the cloud", {30}},
    {"without the list of blobs", {25, true}},
    {"after the cloud has damaged the moment", {30}},
    {"with blobs that are not found yet", {25}},
    {"with lost requests", {50}},
    {"until the connection breaks off", {30}},
    {"until it dies", {50}},
};

/** A journey is told by its steps: "A1.A2.B3." was begun on one device, and went on with the other. */
bool GoesOn(const std::string& journey, const std::string& earlier) { return journey.starts_with(earlier); }

std::string Told(const DbModel& model, const char* key) {
    const auto* const value = model.Database.Find(key);
    return value ? *value : "";
}

/** The journey in the file that holds all of the player's progress. */
std::string JourneyIn(const std::string& moment) {
    const Journey journey = OpenMoment(std::make_shared<std::string>(moment)).Content;
    return Told(FromJsonText<DbModel>(journey.Models.At("db").Text, "db"), "journey");
}

class Devices {
  public:
    Devices(std::filesystem::path folder, int seed) : folder_(std::move(folder)), dice_(seed), count_(2 + seed % 2) {
        for (const auto& [name, trouble] : TROUBLES) {
            if (!Chance(40)) continue;
            troubles_.insert(name);
            losesBeginnings_ |= trouble.LosesBeginnings;
        }
        // What plays elsewhere forgets which times a wrong clock has used, and they may come again. And it is known
        // here by the moment that it leaves as it was.
        if (troubles_.contains("after something else has played in the cloud")) {
            troubles_.erase("with a wrong clock");
            troubles_.erase("after the cloud has damaged the moment");
        }
    }

    int Questions = 0;

    /** Empty when all was well. */
    std::string Play() {
        for (int i = 0; i < SITTINGS; ++i) Sit(dice_() % count_, true);
        // In the end nothing goes wrong, twice: each device may have something that those before it lack.
        troubles_.clear();
        for (int device = 0; device < count_; ++device) Sit(device, true);
        for (int device = 0; device < count_; ++device) Sit(device, false);
        return problem_.empty() ? "" : problem_ + story_;
    }

  private:
    bool Chance(int percent) { return static_cast<int>(dice_() % 100) < percent; }
    bool Happens(const std::string& trouble) {
        if (!troubles_.contains(trouble) || !Chance(TROUBLES.at(trouble).Percent)) return false;
        story_ += " " + trouble;
        return true;
    }
    void Fail(const std::string& problem) {
        if (problem_.empty()) problem_ = problem;
    }

    std::filesystem::path FolderOf(int device) const { return folder_ / std::to_string(device); }
    std::string OnDevice(int device) const {
        const auto moment = ReadFile(FolderOf(device) / "local_replica/anna/moment.save");
        return moment ? JourneyIn(*moment) : "";
    }
    std::string InCloud() const { return Moment() == momentBefore_ ? playedElsewhere_ : JourneyIn(*Moment()); }
    Bytes Moment() const {
        for (const char* const name : {MOMENT_FILE, MOMENT_COPY_FILE}) {
            const Bytes* const moment = cloud_->Blobs.Find(name);
            if (moment && OpenMoment(*moment).IsThere()) return *moment;
        }
        return nullptr;
    }
    bool IsGivenUp(const std::string& journey) const {
        return std::ranges::any_of(givenUp_, [&](const std::string& whole) { return GoesOn(whole, journey); });
    }

    void Sit(int device, bool isPlayedOn) {
        if (!problem_.empty()) return;
        story_ += "\n" + std::to_string(device);
        now_ += std::chrono::hours(1 + dice_() % 24);
        if (Happens("weeks later")) now_ += std::chrono::days(dice_() % 45);
        const std::chrono::days wrong(Happens("with a wrong clock") ? static_cast<int>(dice_() % 400) - 200 : 0);
        KeepOrPutBack(device);
        if (Happens("after something else has played in the cloud")) PlayElsewhere();
        // The copy serves as soon as the player's progress has come there, too.
        const bool hasCopy = cloud_->Blobs.Contains(MOMENT_COPY_FILE) && cloud_->Blobs.Contains("progress");
        if (hasCopy && Happens("after the cloud has damaged the moment"))
            cloud_->Blobs.Set(MOMENT_FILE, std::make_shared<std::string>("{"));
        const bool isAway = Happens("without the cloud"), isListLost = Happens("without the list of blobs");
        const int losses = Happens("with lost requests") ? 30 : 0;
        const bool isSettling = Happens("with blobs that are not found yet");
        cloud_->Misses = [=, dice = std::minstd_rand(dice_())]() mutable {
            return isSettling && Time::Now() < 20 && dice() % 3 > 0;
        };
        int answers = INT_MAX;
        cloud_->IsReachable = !isAway;
        cloud_->Loses = [=, &answers, dice = std::minstd_rand(dice_())](const std::string& name) mutable {
            return (name.empty() && isListLost) || static_cast<int>(dice() % 100) < losses || --answers < 0;
        };

        const std::string own = OnDevice(device), cloud = InCloud();
        // Nobody keeps what the other journey has already.
        const bool keepsDevice = Chance(50) && !GoesOn(cloud, own);
        std::string journey;
        {
            PlayersDevice player({.Data = FolderOf(device),
                                  .Name = std::to_string(device),
                                  .Cloud = cloud_,
                                  .Answers = {keepsDevice ? "DataConflictLocalButton" : "DataConflictCloudButton",
                                              "DataUnreadableGoOnButton", "DataUnreadableRetryButton"},
                                  .Step = 0.5,
                                  .Ahead = now_ + wrong});
            journey = Told(Model<DbModel>(), "journey");
            const bool isAsked = player.Dialogs->Title == "DataConflictTitle";
            story_ += ": had " + own + ", the cloud " + cloud + ", now " + journey + (isAsked ? ", asked" : "");
            if (isAsked) {
                ++Questions;
                givenUp_.push_back(keepsDevice ? cloud : own);
                if (journey != (keepsDevice ? own : cloud)) Fail("The player has got another journey than asked for");
            }
            const bool isCloudSeen = !isAway && !isListLost && !isSettling && losses == 0;
            for (const std::string& earlier : {own, isCloudSeen ? cloud : ""}) {
                if (!GoesOn(journey, earlier) && !IsGivenUp(earlier)) Fail("Nobody has given up " + earlier);
            }
            if (!IsWhole()) Fail("Two journeys are mixed");
            if (isAsked && playedElsewhere_.empty() && (GoesOn(own, cloud) || GoesOn(cloud, own)))
                Fail("It is one journey, and the player was asked");
            if (!isPlayedOn && (isAsked || journey != cloud)) Fail("The devices do not agree in the end");
            if (!isPlayedOn && !losesBeginnings_) CheckBeginnings(player);

            if (Happens("until the connection breaks off")) answers = dice_() % 12;
            if (isPlayedOn) PlayOn(player, "ABC"[device], journey);
            if (!Happens("until it dies")) {
                player.Save();
                player.SendToCloud();
            }
        }
        if (OnDevice(device) != journey) Fail("The device has not kept " + journey);
        if (!GoesOn(InCloud(), cloud) && !IsGivenUp(cloud)) Fail("The cloud has lost " + cloud);
    }
    void CheckBeginnings(PlayersDevice& player) {
        for (const auto& [name, snapshot] : Model<ProgressSnapshotsModel>().Snapshots) {
            const auto reading = ProgressSnapshot::Read(snapshot);
            while (!reading.IsDone()) player.Run(0.5);
            if (reading.Failed()) Fail("The beginning " + name + " is lost");
        }
    }

    /** What a backup does. Without one, the game is installed anew. */
    void KeepOrPutBack(int device) {
        const auto now = FolderOf(device), kept = folder_ / ("kept-" + std::to_string(device));
        const auto copy = [](const std::filesystem::path& from, const std::filesystem::path& to) {
            std::filesystem::remove_all(to);
            if (std::filesystem::exists(from))
                std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
        };
        if (Happens("with an old folder put back")) return copy(kept, now);
        if (Chance(40)) copy(now, kept);
    }

    /** Something that only knows the models' own files, goes on with them if they fit together. */
    void PlayElsewhere() {
        const auto models = std::make_shared<SharedCloud>();
        models->Blobs = cloud_->Blobs;
        for (const char* const moment : {MOMENT_FILE, MOMENT_COPY_FILE}) models->Blobs.Remove(moment);
        std::filesystem::remove_all(folder_ / "elsewhere");
        PlayersDevice player(
            {.Data = folder_ / "elsewhere", .Name = "elsewhere", .Cloud = models, .Step = 0.5, .Ahead = now_});
        std::string journey = Told(Model<DbModel>(), "journey");
        if (journey != InCloud() || !IsWhole()) return;
        GoOn('X', journey);
        // It writes this at each line.
        auto& isReached = Model<ProgressModel>().IsComingSoonContentReached;
        isReached = !isReached;
        player.Run(1);
        player.Save();
        player.SendToCloud();
        for (const char* const name : {"db", "progress", "game-state"}) {
            const Bytes* const blob = models->Blobs.Find(name);
            if (!blob) continue;
            json::value model = ParseJson(**blob, name);
            for (const char* const member : {"HasMoment", "HasMomentCopy"}) model.as_object().erase(member);
            cloud_->Blobs.Set(name, std::make_shared<std::string>(ToJson(model)));
        }
        momentBefore_ = Moment();
        playedElsewhere_ = journey;
    }

    void PlayOn(PlayersDevice& player, char device, std::string& journey) {
        if (Chance(50)) {
            Look();
            player.Save();
        }
        for (int steps = dice_() % 4; steps > 0; --steps) {
            GoOn(device, journey);
            auto& beginnings = Model<ProgressSnapshotsModel>().Snapshots;
            if (Chance(10)) beginnings.Clear();  // as after starting over
            if (Chance(30)) beginnings.Set(journey, ProgressSnapshot::Take());
            Look();
            player.Save();
            if (Chance(20)) {
                cloud_->IsReachable = true;
                player.Run(59);
                // Plays on while the device looks for the cloud.
                for (int i = 0; i < 6; ++i) {
                    Look();
                    player.Saves->Save({}).Forget();
                    player.Run(0.5);
                }
                player.Save();
                player.Run(1);
            }
            if (Chance(30)) player.SendToCloud();
        }
    }

    /** With the story's next line, or something that is bought. */
    void GoOn(char device, std::string& journey) {
        journey += device + std::to_string(++step_) + ".";
        auto& database = Model<DbModel>().Database;
        database.Set("journey", journey);
        if (Chance(20)) return database.Set("inventory.items." + std::to_string(step_), "1");
        database.Set("story", journey);
        Model<ProgressModel>().CurrentChapterTRN = journey;
        Model<GameStateModel>().GoOn(journey);
    }

    /** Things that are no step of the journey. There is other news, or none any more, as in a new game. */
    void Look() {
        auto& state = Model<GameStateModel>();
        if (Chance(50)) state.CurrentCameraX = dice_() % 2;
        if (Chance(50)) state.DialogueHistoryList = {{"ben", Chance(50) ? "Listen" : "Hör mal"}};
        if (Chance(20))
            Model<DbModel>().Database.Set("inventory.items.new" + std::to_string(++state.ContentTimestamp), "0");
        auto& news = Model<BadgeModel>().Badges;
        const std::string latest = Chance(50) ? std::to_string(++step_) : "";
        news.Clear();
        if (!latest.empty()) news.Set(latest, true);
        Model<DbModel>().Database.Set("news", latest);
    }

    /** Whether all models are of one journey. */
    static bool IsWhole() {
        const std::string story = Told(Model<DbModel>(), "story"), latest = Told(Model<DbModel>(), "news");
        const auto& news = Model<BadgeModel>().Badges;
        return Model<ProgressModel>().CurrentChapterTRN.Value() == story &&
               Model<GameStateModel>().CurrentStoryState.Value() == story &&
               (latest.empty() ? news.IsEmpty() : news.Contains(latest));
    }

    const std::filesystem::path folder_;
    const std::shared_ptr<SharedCloud> cloud_ = std::make_shared<SharedCloud>();
    std::mt19937 dice_;
    const int count_;
    std::set<std::string> troubles_;
    bool losesBeginnings_ = false;
    /** Since the first sitting. */
    std::chrono::hours now_{};
    int step_ = 0;
    std::vector<std::string> givenUp_;
    /** What something else has last made of the cloud's journey, and the moment that it has left as it was. */
    std::string playedElsewhere_;
    Bytes momentBefore_;
    std::string story_, problem_;
};

}  // namespace

int main(int count, char** arguments) {
    const int seeds = count > 1 ? std::atoi(arguments[1]) : 100, first = count > 2 ? std::atoi(arguments[2]) : 1;
    const auto folder = std::filesystem::temp_directory_path() / ("two-journeys-" + std::to_string(getpid()));
    Debug::Configure({.LogType = LogType::Exception});
    int failed = 0, questions = 0;
    for (int seed = first; seed < first + seeds; ++seed) {
        Devices devices(folder, seed);
        const std::string problem = devices.Play();
        questions += devices.Questions;
        std::filesystem::remove_all(folder);
        if (problem.empty()) continue;
        ++failed;
        std::cout << "Seed " << seed << ": " << problem << std::endl;
    }
    std::cout << seeds << " evenings on several devices with " << questions << " questions, " << failed
              << " went wrong\n";
    return failed > 0;
}
