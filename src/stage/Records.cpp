#include "content/data/RecordType.h"
#include "stage/EntityDefinitions.h"
#include "stage/Location.h"

namespace game {

REGISTER_RECORDS(EntityDefinition, "EntityDefinitionFilePath")
REGISTER_RECORDS(TraitDefinition, "TraitDefinitionFilePath")
REGISTER_RECORDS(FlagDefinition, "FlagDefinitionFilePath")
REGISTER_RECORDS(TraitModifierDefinition, "TraitModifierDefinitionFilePath")
REGISTER_RECORDS(RelationshipType, "RelationshipTypeFilePath")

static std::shared_ptr<void> MakeLocation(IDataManager&, const InteractiveFictionConfig&, const std::string&) {
    const auto location = std::make_shared<Location>();
    location->TRN = "location-fallback";
    location->NameLocKey = "Fallback Location";
    return location;
}

REGISTER_RECORDS(Location, "LocationFilePath",
                 {.DefaultTRN = &InteractiveFictionConfig::DefaultLocationTRN, .Fallback = &MakeLocation})

}  // namespace game
