#include "stage/entities/EntitiesModel.h"

#include "content/data/DataManager.h"
#include "framework/models/SavedModels.h"
#include "framework/services/ServiceModule.h"

namespace game {
namespace {

constexpr auto ENTITY_SYSTEM = "EntitySystem";

SAVED_MODEL(EntitiesModel, "entities", {.IsInSnapshots = true})

/** None when the content has no such record any more: a substitute would be somebody else's. */
template <class T>
std::shared_ptr<const T> Find(IDataManager& data, const std::string& trn, const char* what) {
    if (data.ContainsTRN<T>(trn)) return data.GetByTRN<T>(trn);
    Debug::LogWarning(std::string("Could not find the ") + what + trn, ENTITY_SYSTEM);
    return nullptr;
}
auto FindTrait(IDataManager& data, const std::string& trn) {
    return Find<TraitDefinition>(data, trn, "trait definition with the Id ");
}
auto FindFlag(IDataManager& data, const std::string& trn) {
    return Find<FlagDefinition>(data, trn, "flag definition with the Id ");
}

/** Adds the traits and flags that the entity does not have yet, with the values of a new game. */
void AddMissing(Entity& entity, IDataManager& data) {
    for (const auto& start : entity.Definition->Traits) {
        if (entity.Traits.Contains(start.TRN)) continue;
        const auto definition = FindTrait(data, start.TRN);
        if (definition) entity.Traits.Set(start.TRN, std::make_shared<Trait>(definition, start.StartingValue));
    }
    for (const auto& start : entity.Definition->Flags) {
        if (entity.Flags.Contains(start.TRN)) continue;
        const auto definition = FindFlag(data, start.TRN);
        if (definition) entity.Flags.Set(start.TRN, std::make_shared<Flag>(definition, start.StartingValue));
    }
}

/** Adds up the modifiers anew, since the content may have changed their amounts. */
void CountModifiers(Entity& entity) {
    for (const auto& [trn, trait] : entity.Traits) {
        float sum = 0;
        for (const auto& [name, modifier] : entity.CurrentModifiers) {
            for (const auto& target : modifier->TraitTargets) sum += target.TRN == trn ? target.Amount : 0;
        }
        if (trait) trait->SetModifiersValue(sum);
    }
}

void FindDefinitions(Entity& entity, IDataManager& data) {
    entity.Definition = Find<EntityDefinition>(data, entity.TRN, "entity definition with the Id ");
    for (const auto& [trn, trait] : entity.Traits)
        if (trait) trait->Definition = FindTrait(data, trn);
    for (const auto& [trn, flag] : entity.Flags)
        if (flag) flag->Definition = FindFlag(data, trn);
    for (const auto& trn : entity.CurrentModifiersTRN) {
        const auto modifier = Find<TraitModifierDefinition>(data, trn, "trait modifier definition with the trn ");
        if (modifier) entity.CurrentModifiers.Set(trn, modifier);
    }
}

}  // namespace

void EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(EntitiesModel& entitiesModel) {
    entitiesModel.Reset();
    SetEntityDefinitions(entitiesModel);
}

void EntitiesModelExtensions::SetEntityDefinitions(EntitiesModel& entitiesModel) {
    const auto data = Locator::Get<IDataManager>();
    for (const auto& [trn, entity] : entitiesModel.Entities)
        if (entity) FindDefinitions(*entity, *data);
    for (const auto& [trn, definition] : data->GetByType<EntityDefinition>()) {
        auto& entity = entitiesModel.Entities[trn];
        if (!entity) entity = std::make_shared<Entity>();
        entity->TRN = trn;
        entity->Definition = definition;
        AddMissing(*entity, *data);
        CountModifiers(*entity);
    }
}

/** Gives every entity its definition, or makes all of them for a new game. */
class EntitiesInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken cancellationToken) override {
        LogLifeCycle(*this, "Init");
        auto& model = Model<EntitiesModel>();
        const bool isNew = model.Entities.IsEmpty();
        try {
            if (!isNew) co_return EntitiesModelExtensions::SetEntityDefinitions(model);
            EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(model);
            co_await Locator::Get<IModelFileHandler<EntitiesModel>>()->SaveModel();
            if (cancellationToken.IsCancelled()) co_return;
            Debug::Log("Entities created based on the loaded entity definitions", ENTITY_SYSTEM);
        } catch (const std::exception& error) {
            Debug::LogException(
                isNew ? "Could not create entities based on definitions" : "Could not set entities definitions.",
                ENTITY_SYSTEM, error);
        }
    }
    void Shutdown() override { LogLifeCycle(*this, "Shutdown"); }
};
BOOST_DESCRIBE_STRUCT(EntitiesInitializer, (Component), ())

REGISTER_COMPONENT(EntitiesInitializer)

}  // namespace game
