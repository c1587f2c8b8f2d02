#pragma once

#include "stage/entities/EntitiesModel.h"
#include "state/Character.h"

namespace game {

/** Relationship types and their tiers. What cannot be found is logged, and answered with none or 0. */
struct RelationshipTypeExtension {
    using Type = std::shared_ptr<RelationshipType>;

    static Type GetRelationshipTypeById(int id);
    /** The tier lives as long as its type. Points outside of all tiers belong to the nearest one. */
    static const RelationshipTier* GetRelationshipTierByPoints(const Type& relationshipType, int points);
    static const RelationshipTier* GetRelationshipHighestTier(const Type& relationshipType);
    static const RelationshipTier* GetRelationshipLowestTier(const Type& relationshipType);
    static float GetRelationshipTypeHighestValue(const Type& relationshipType);
    static float GetRelationshipTypeLowestValue(const Type& relationshipType);
};

/**
 * Love points of the cast. What is changed here, by tools, is saved. Registered in the locator under its own class.
 */
class RelationshipService {
  public:
    /** The trait that holds the love points. */
    explicit RelationshipService(std::string lovePointsTrn) : lovePointsTrn_(std::move(lovePointsTrn)) {}

    /** This service has changed somebody's points. */
    Event<const Character&, float /* points */> OnPointsChanged;

    /** In the catalogue's order, without the player. */
    std::vector<std::shared_ptr<Character>> GetCharactersWithRelationshipTrait() const;
    std::optional<float> GetRelationshipPoints(const Character& character) const;
    void AddRelationshipPoints(const Character& character, int points);
    void SetRelationshipPoints(const Character& character, int points);
    void ClearRelationshipPoints(const Character& character) { SetRelationshipPoints(character, 0); }
    /** Whether somebody likes the player as much as can be. */
    bool IsAnyHeartFull() const;

  private:
    std::shared_ptr<Trait> FindTrait(const Character& character) const;
    void Change(const Character& character, Trait& trait, float points);

    const std::string lovePointsTrn_;
};

}  // namespace game
