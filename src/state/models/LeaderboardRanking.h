#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

struct LeaderboardRankedItem {
    /** 0 is the first. */
    int Rank = 0;
    std::string CharacterTRN;
    /** The character's love points. */
    float Score = 0;
};
BOOST_DESCRIBE_STRUCT(LeaderboardRankedItem, (), (Rank, CharacterTRN, Score))

/** Characters by rank, and within a rank by TRN. */
class LeaderboardRanking {
  public:
    using IsKnown = std::function<bool(const std::string& characterTRN)>;

    void AddRank(LeaderboardRankedItem item);
    int TotalRanks() const { return static_cast<int>(rankedItems_.size()); }
    /** -1 for who is not ranked. */
    int GetRankByTRN(const std::string& trn) const;
    /** The lowest float for who is not ranked. */
    float GetScoreByTRN(const std::string& trn) const;
    /**
     * The character's place in the list of all, -1 for who is not ranked. With `isKnown`, others of the same rank only
     * count when they are known.
     */
    int GetLeaderboardIndexByTRN(const std::string& trn, const IsKnown& isKnown = {}) const;
    /** How many ranks the character has risen since the other ranking. */
    int GetRankChange(const std::string& trn, const LeaderboardRanking& otherRanking) const;
    /** All, from the first on. */
    std::vector<LeaderboardRankedItem> Items() const;

  private:
    const LeaderboardRankedItem* Find(const std::string& trn) const;
    std::vector<std::vector<LeaderboardRankedItem>> rankedItems_;
};

}  // namespace game
