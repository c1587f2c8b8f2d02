#include "stage/characters/LoveLeaderboard.h"

#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "state/database/IDbService.h"

namespace game {

RelationshipAvatarItemValues LoveLeaderboardUtils::GetCharacterLovePoints(const std::string& characterTRN) {
    const auto database = Locator::Get<IDbService>();
    auto entity = CharacterUtils::GetEntityOfCharacter(characterTRN);
    if (!entity) {
        entity = Model<EntitiesModel>().GetEntity(database->Load<std::string>("default.entity-trn"));
    }
    const auto typeTRN = database->Load<std::string>("default.relationship-type-trait-trn");
    const auto points =
        EntityExtensions::GetTrait(entity, database->Load<std::string>("default.relationship-points-trait-trn"));
    return {.CharacterTRN = characterTRN,
            .LoveType = RelationshipTypeExtension::GetRelationshipTypeById(
                static_cast<int>(EntityExtensions::GetTraitValue(entity, typeTRN))),
            .OldLovePoints = points ? points->PreviousBaseValue() : 0,
            .NewLovePoints = points ? points->CurrentValue() : 0};
}

std::vector<RelationshipAvatarItemValues> LoveLeaderboardUtils::GetOrderedCharacterLovePoints(
    const std::vector<std::string>& characterTRNs) {
    std::vector<RelationshipAvatarItemValues> rows;
    for (const auto& trn : characterTRNs) rows.push_back(GetCharacterLovePoints(trn));
    // Who has no type comes first.
    const auto typeOf = [](const auto& row) { return row.LoveType ? row.LoveType->TRN : std::string(); };
    std::stable_sort(rows.begin(), rows.end(), [&](const auto& a, const auto& b) {
        const std::string typeA = typeOf(a), typeB = typeOf(b);
        return typeA != typeB ? typeA < typeB : a.OldLovePoints > b.OldLovePoints;
    });
    return rows;
}

}  // namespace game
