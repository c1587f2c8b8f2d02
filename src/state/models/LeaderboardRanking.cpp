#include "state/models/LeaderboardRanking.h"

#include <algorithm>
#include <limits>

namespace game {

void LeaderboardRanking::AddRank(LeaderboardRankedItem item) {
    if (item.Rank >= TotalRanks()) rankedItems_.resize(item.Rank + 1);
    auto& group = rankedItems_[item.Rank];
    const auto place = std::upper_bound(group.begin(), group.end(), item,
                                        [](const auto& a, const auto& b) { return a.CharacterTRN < b.CharacterTRN; });
    group.insert(place, std::move(item));
}

const LeaderboardRankedItem* LeaderboardRanking::Find(const std::string& trn) const {
    for (const auto& group : rankedItems_) {
        for (const auto& item : group) {
            if (item.CharacterTRN == trn) return &item;
        }
    }
    return nullptr;
}

int LeaderboardRanking::GetRankByTRN(const std::string& trn) const {
    const auto* const item = Find(trn);
    return item ? item->Rank : -1;
}

float LeaderboardRanking::GetScoreByTRN(const std::string& trn) const {
    const auto* const item = Find(trn);
    return item ? item->Score : std::numeric_limits<float>::lowest();
}

int LeaderboardRanking::GetLeaderboardIndexByTRN(const std::string& trn, const IsKnown& isKnown) const {
    const auto* const item = Find(trn);
    if (!item) return -1;
    int index = 0;
    for (int rank = 0; rank < item->Rank; ++rank) index += static_cast<int>(rankedItems_[rank].size());
    for (const auto& other : rankedItems_[item->Rank]) {
        if (other.CharacterTRN == trn) break;
        if (!isKnown || isKnown(other.CharacterTRN)) ++index;
    }
    return index;
}

int LeaderboardRanking::GetRankChange(const std::string& trn, const LeaderboardRanking& otherRanking) const {
    const int rank = GetRankByTRN(trn), otherRank = otherRanking.GetRankByTRN(trn);
    if (rank != otherRank || rank < 0) return otherRank - rank;
    // A character has also risen when it has left behind another one that shared its rank.
    return otherRanking.TotalRanks() < TotalRanks() && rankedItems_[rank].size() == 1 &&
           GetScoreByTRN(trn) > otherRanking.GetScoreByTRN(trn);
}

std::vector<LeaderboardRankedItem> LeaderboardRanking::Items() const {
    std::vector<LeaderboardRankedItem> items;
    for (const auto& group : rankedItems_) items.insert(items.end(), group.begin(), group.end());
    return items;
}

}  // namespace game
