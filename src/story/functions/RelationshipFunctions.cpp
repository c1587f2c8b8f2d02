#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "engine/core/Loop.h"
#include "framework/Debug.h"
#include "framework/TextCase.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "stage/Location.h"
#include "stage/characters/LoveLeaderboard.h"
#include "story/blobs/IBlobService.h"
#include "story/functions/FunctionTable.h"
#include "story/models/LoveLeaderboardModel.h"
#include "story/models/LoveTriangleModel.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

namespace {

constexpr auto CHANNEL = "LeaderBoards";

/** Shows the screen, and ends when the player has left it. */
Task<> ShowUntilClosed(const char* id, CancellationToken token) {
    const auto screens = Locator::Get<IScreenManager>();
    co_await screens->ShowScreen(id, token);
    co_await WaitUntil([screens, id] { return !screens->IsScreenOpened(id); }, token);
}

/** The picture behind the screen; empty for a place that does not exist. */
std::string FindBackground(const std::string& locationTRN) {
    const auto data = Locator::Get<IDataManager>();
    return data->ContainsTRN<Location>(locationTRN) ? data->GetByTRN<Location>(locationTRN)->BackgroundTRN
                                                    : std::string();
}

/** The characters of the list that can be ranked, by TRN. */
OrderedMap<std::string, ink::ListItem> FindListed(const ink::List& characters) {
    OrderedMap<std::string, ink::ListItem> listed;
    const auto story = Locator::Get<RuntimeSceneService>();
    for (const ink::ListItem& item : characters.Items()) {
        if (EqualsIgnoringCase(item.Name, "player") || EqualsIgnoringCase(item.Name, "default") ||
            EqualsIgnoringCase(item.Name, "narrator"))
            continue;
        const std::string trn = story->GetTRNFromInkHelper(item);
        if (!trn.empty()) listed.Set(trn, item);
    }
    return listed;
}

std::vector<std::string> FindCast() {
    const auto config = Locator::Get<InteractiveFictionConfig>();
    std::vector<std::string> cast;
    for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
        if (trn != config->PlayerTRN && trn != config->NarratorTRN && trn != config->DefaultCharacterTRN)
            cast.push_back(trn);
    }
    return cast;
}

/** Who likes the player most comes first. */
std::vector<std::string> Rank(const std::vector<std::string>& characters) {
    std::vector<std::pair<float, std::string>> points;
    for (const auto& trn : characters)
        points.emplace_back(LoveLeaderboardUtils::GetCharacterLovePoints(trn).NewLovePoints, trn);
    std::stable_sort(points.begin(), points.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    std::vector<std::string> ranking;
    for (auto& [_, trn] : points) ranking.push_back(std::move(trn));
    return ranking;
}

/** Writes the ranking into the blob, for the story, and returns who is ranked. */
std::vector<std::string> WriteRanking(const ink::List& characters, const std::string& blob) {
    const auto listed = FindListed(characters);
    std::vector<std::string> ranked;
    for (const auto& [trn, item] : listed) ranked.push_back(trn);
    if (ranked.size() <= 1) ranked = FindCast();

    json::array fullNames, names;
    for (const std::string& trn : Rank(ranked)) {
        if (const ink::ListItem* const item = listed.Find(trn)) {
            fullNames.emplace_back(item->FullName());
            names.emplace_back(item->Name);
        } else {
            Debug::LogWarning("characterTRN: " + trn + " not mapped to corresponding inkListItem", CHANNEL);
        }
    }
    const auto blobs = Locator::Get<IBlobService>();
    blobs->AddOrUpdateBlob(blob, {});
    blobs->SetValueOfBlob(blob, "Ink_FullName_ranking", std::move(fullNames));
    blobs->SetValueOfBlob(blob, "Ink_ShortName_ranking", std::move(names));
    return ranked;
}

const std::vector<ArgumentName> LEADERBOARD_ARGUMENTS = {
    {"charactersList", "The start value argument is not a InkList."},
    "location",
    {"globalBlob", "globalBlobID was null or empty"}};

const FunctionTable TABLE{
    WithRestore(Queued(
                    "LoveLeaderboardOpenWithBackgroundExternal", LEADERBOARD_ARGUMENTS,
                    [](ink::List characters, Trn location, std::string blob, CancellationToken token) -> Task<> {
                        const auto ranked = WriteRanking(characters, blob);
                        LoveLeaderboardModel& model = Model<LoveLeaderboardModel>();
                        model.BackgroundTRN = FindBackground(location);
                        if (model.BackgroundTRN.empty())
                            Debug::LogError("Cannot find location data for TRN: " + location + ".", CHANNEL);
                        model.LoveLeaderboardCharacterTRNs = ranked;
                        co_await ShowUntilClosed(ScreenId::LOVE_LEADERBOARD, token);
                    },
                    "Function expects 2 arguments."),
                Queued("", LEADERBOARD_ARGUMENTS,
                       [](ink::List characters, Trn, std::string blob) { WriteRanking(characters, blob); })),

    Queued(
        "LoveTriangleOpenExternal", {"character", "location"},
        [](Trn otherCharacter, Trn location, CancellationToken token) {
            LoveTriangleModel& model = Model<LoveTriangleModel>();
            std::string background = FindBackground(location);
            if (background.empty()) throw std::runtime_error("There is no place with the trn '" + location + "'.");
            model.BackgroundTRN = std::move(background);
            model.OtherCharacterTRN = otherCharacter;
            return ShowUntilClosed(ScreenId::LOVE_TRIANGLE, std::move(token));
        },
        "Function expects 2 arguments."),
};

}  // namespace

}  // namespace game
