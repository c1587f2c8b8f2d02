#include "stage/entities/Relationships.h"

#include "content/data/DataManager.h"
#include "framework/models/SavedModels.h"
#include "framework/services/ServiceModule.h"
#include "stage/characters/CharacterUtils.h"
#include "state/database/IDbService.h"
#include "state/files/ISavePoints.h"

namespace game {

static constexpr auto RELATIONSHIPS = "Relationships";

RelationshipTypeExtension::Type RelationshipTypeExtension::GetRelationshipTypeById(int id) {
    for (const auto& [trn, type] : Locator::Get<IDataManager>()->GetByType<RelationshipType>()) {
        if (type->ValueId == id) return type;
    }
    Debug::LogError(Format("Could not find a relationship type with the id {0}", id), RELATIONSHIPS);
    return nullptr;
}

const RelationshipTier* RelationshipTypeExtension::GetRelationshipTierByPoints(const Type& relationshipType,
                                                                               int points) {
    if (!relationshipType) return nullptr;
    for (const auto& tier : relationshipType->Tiers) {
        if (tier.StartValue <= points && points < tier.EndValue) return &tier;
    }
    Debug::LogWarning(Format("Tier does not exist for value {0}. Returning closest tier.", points), RELATIONSHIPS);
    const auto* const highest = GetRelationshipHighestTier(relationshipType);
    return highest && points < highest->EndValue ? GetRelationshipLowestTier(relationshipType) : highest;
}

const RelationshipTier* RelationshipTypeExtension::GetRelationshipHighestTier(const Type& relationshipType) {
    const RelationshipTier* highest = nullptr;
    if (!relationshipType) return highest;
    for (const auto& tier : relationshipType->Tiers) {
        if (!highest || tier.EndValue > highest->EndValue) highest = &tier;
    }
    return highest;
}

const RelationshipTier* RelationshipTypeExtension::GetRelationshipLowestTier(const Type& relationshipType) {
    const RelationshipTier* lowest = nullptr;
    if (!relationshipType) return lowest;
    for (const auto& tier : relationshipType->Tiers) {
        if (!lowest || tier.StartValue < lowest->StartValue) lowest = &tier;
    }
    return lowest;
}

float RelationshipTypeExtension::GetRelationshipTypeHighestValue(const Type& relationshipType) {
    if (const auto* const tier = GetRelationshipHighestTier(relationshipType)) return tier->EndValue;
    if (relationshipType) {
        Debug::LogError("RelationshipType has no tiers available. Returning Highest Value 0", RELATIONSHIPS);
    }
    return 0;
}

float RelationshipTypeExtension::GetRelationshipTypeLowestValue(const Type& relationshipType) {
    if (const auto* const tier = GetRelationshipLowestTier(relationshipType)) return tier->StartValue;
    if (relationshipType) {
        Debug::LogError("RelationshipType has no tiers available. Returning Lowest Value 0", RELATIONSHIPS);
    }
    return 0;
}

std::vector<std::shared_ptr<Character>> RelationshipService::GetCharactersWithRelationshipTrait() const {
    std::vector<std::shared_ptr<Character>> characters;
    for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
        if (!CharacterUtils::IsPlayer(trn) && !character->EntityTRN.empty() && FindTrait(*character)) {
            characters.push_back(character);
        }
    }
    return characters;
}

std::optional<float> RelationshipService::GetRelationshipPoints(const Character& character) const {
    const auto trait = FindTrait(character);
    return trait ? std::optional(trait->BaseValue()) : std::nullopt;
}

void RelationshipService::AddRelationshipPoints(const Character& character, int points) {
    const auto trait = FindTrait(character);
    if (trait) Change(character, *trait, trait->BaseValue() + static_cast<float>(points));
}

void RelationshipService::SetRelationshipPoints(const Character& character, int points) {
    if (const auto trait = FindTrait(character)) Change(character, *trait, static_cast<float>(points));
}

bool RelationshipService::IsAnyHeartFull() const {
    return std::ranges::any_of(Model<EntitiesModel>().Entities, [this](const auto& entry) {
        const auto* const points = entry.second ? entry.second->Traits.Find(lovePointsTrn_) : nullptr;
        const auto trait = points ? *points : nullptr;
        return trait && trait->Definition && trait->CurrentValue() >= trait->Definition->MaximumValue;
    });
}

std::shared_ptr<Trait> RelationshipService::FindTrait(const Character& character) const {
    const auto fail = [](const std::string& problem) {
        Debug::LogError(problem, RELATIONSHIPS);
        return nullptr;
    };
    if (character.EntityTRN.empty()) return fail("Entity Trn is null or empty");
    const auto entity = Model<EntitiesModel>().GetEntity(character.EntityTRN);
    if (!entity) return fail("No entity with TRN: " + character.EntityTRN);
    if (lovePointsTrn_.empty()) return fail("TRN is null or empty: " + character.EntityTRN);
    const auto* const trait = entity->Traits.Find(lovePointsTrn_);
    return trait ? *trait : fail("No love points trait found");
}

void RelationshipService::Change(const Character& character, Trait& trait, float points) {
    const float before = trait.CurrentValue();
    trait.SetBaseValue(points);
    Debug::Log(Format("Love Points: {0} -> {1}", before, trait.CurrentValue()), RELATIONSHIPS);
    Locator::Get<IModelFileHandler<EntitiesModel>>()->SaveModel().Forget();
    OnPointsChanged.Notify(character, trait.CurrentValue());
}

/** Also keeps for the achievements that a heart was full, however it became so. */
class RelationshipServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register(std::make_shared<RelationshipService>(
            Locator::Get<IDbService>()->Load<std::string>("default.relationship-points-trait-trn")));
        KeepFullHeart();
        saving_ = Locator::Get<ISavePoints>()->OnSaving.Subscribe(KeepFullHeart);
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        saving_.Disconnect();
        Locator::Unregister<RelationshipService>();
    }

  private:
    static void KeepFullHeart() {
        constexpr auto key = "stat.game.max-love";
        const auto db = Locator::Get<IDbService>();
        if (!db->Load<bool>(key) && Locator::Get<RelationshipService>()->IsAnyHeartFull()) db->Save(key, "true");
    }
    Connection saving_;
};
BOOST_DESCRIBE_STRUCT(RelationshipServiceInitializer, (Component), ())

REGISTER_COMPONENT(RelationshipServiceInitializer)

}  // namespace game
