#include "stage/entities/Entity.h"

#include "framework/Debug.h"
#include "state/economy/IItemsService.h"

namespace game {
namespace {

constexpr auto ENTITY_SYSTEM = "EntitySystem";

/** Adds the modifier's amounts, `times` of them, to the traits that the entity has. Whether it has any. */
bool Apply(const Entity& entity, const TraitModifierDefinition& modifier, float times) {
    bool changed = false;
    for (const auto& target : modifier.TraitTargets) {
        if (const auto* const trait = entity.Traits.Find(target.TRN)) {
            (*trait)->SetModifiersValue((*trait)->ModifiersValue() + times * target.Amount);
            changed = true;
        }
    }
    return changed;
}

}  // namespace

Trait::Trait(std::shared_ptr<const TraitDefinition> definition, float baseValue)
    : TRN(definition->TRN), Definition(std::move(definition)), baseValue_(baseValue) {}

void Trait::SetBaseValue(float value) {
    previousValue_ = std::exchange(baseValue_, value);
    OnValueChanged.Notify(CurrentValue());
}

void Trait::SetModifiersValue(float value) {
    modifiersValue_ = value;
    OnValueChanged.Notify(CurrentValue());
}

float Trait::Bounded(float value) const {
    if (!Definition) return value;
    if (value < Definition->MinimumValue) return Definition->MinimumValue;
    return std::min(value, Definition->MaximumValue);
}

std::shared_ptr<Trait> EntityExtensions::GetTrait(const Subject& entity, const std::string& traitTRN) {
    const auto fail = [](const std::string& problem) {
        Debug::LogError(problem, ENTITY_SYSTEM);
        return nullptr;
    };
    if (!entity) return fail("Cannot get trait for trn " + traitTRN + ", the entity is null.");
    if (traitTRN.empty()) return fail("The trait trn is null or empty");
    if (const auto* const trait = entity->Traits.Find(traitTRN)) return *trait;
    return fail("The entity of " + entity->TRN + " doesn't have the trait with trn: " + traitTRN);
}

float EntityExtensions::GetTraitValue(const Subject& entity, const std::string& traitTRN) {
    const auto trait = GetTrait(entity, traitTRN);
    return trait ? trait->CurrentValue() : 0;
}

float EntityExtensions::SetTraitValue(const Subject& entity, const std::string& traitTRN, float amount) {
    const auto trait = GetTrait(entity, traitTRN);
    if (!trait) return 0;
    trait->SetBaseValue(amount);
    return trait->CurrentValue();
}

float EntityExtensions::AdjustTraitValue(const Subject& entity, const std::string& traitTRN, float amount) {
    const auto trait = GetTrait(entity, traitTRN);
    if (!trait) return 0;
    trait->SetBaseValue(trait->BaseValue() + amount);
    return trait->CurrentValue();
}

std::shared_ptr<Flag> EntityExtensions::GetFlag(const Subject& entity, const std::string& flagTRN) {
    const auto fail = [](const std::string& problem) {
        Debug::LogError(problem, ENTITY_SYSTEM);
        return nullptr;
    };
    if (!entity) return fail("Cannot get flag for trn " + flagTRN + ", the entity is null.");
    if (flagTRN.empty()) return fail("The flag trn is null or empty");
    if (const auto* const flag = entity->Flags.Find(flagTRN)) return *flag;
    return fail("The  entity of " + entity->TRN + " doesn't have the flag with trn: " + flagTRN);
}

bool EntityExtensions::GetFlagValue(const Subject& entity, const std::string& flagTRN) {
    const auto flag = GetFlag(entity, flagTRN);
    return flag && flag->CurrentValue;
}

void EntityExtensions::SetFlagValue(const Subject& entity, const std::string& flagTRN, bool newValue) {
    if (const auto flag = GetFlag(entity, flagTRN)) flag->CurrentValue = newValue;
}

bool EntityExtensions::HasFlag(const Subject& entity, const std::string& flagTRN) {
    return GetFlag(entity, flagTRN) != nullptr;
}

void EntityExtensions::AddFlag(const Subject& entity, std::shared_ptr<Flag> flag) {
    const std::string trn = flag->TRN;
    entity->Flags.Set(trn, std::move(flag));
}

void EntityExtensions::AddModifier(const Subject& entity,
                                   std::shared_ptr<const TraitModifierDefinition> traitModifier) {
    if (!entity || !traitModifier || entity->CurrentModifiers.Contains(traitModifier->TRN)) return;
    entity->CurrentModifiersTRN.push_back(traitModifier->TRN);
    entity->CurrentModifiers.Set(traitModifier->TRN, traitModifier);
    Apply(*entity, *traitModifier, 1);
}

bool EntityExtensions::RemoveModifier(const Subject& entity, const std::string& modifierTRN) {
    const auto* const found = entity ? entity->CurrentModifiers.Find(modifierTRN) : nullptr;
    if (!found) return false;
    const auto modifier = *found;
    entity->CurrentModifiers.Remove(modifier->TRN);
    std::erase(entity->CurrentModifiersTRN, modifier->TRN);
    Apply(*entity, *modifier, -1);
    return true;
}

bool EntityExtensions::RemoveModifiersWithTag(const Subject& entity, const std::string& tag) {
    if (!entity) return false;
    const std::vector applied(entity->CurrentModifiers.begin(), entity->CurrentModifiers.end());
    bool removed = false;
    for (auto entry = applied.rbegin(); entry != applied.rend(); ++entry) {
        const auto& tags = entry->second->Tags;
        if (std::find(tags.begin(), tags.end(), tag) != tags.end()) removed |= RemoveModifier(entity, entry->first);
    }
    return removed;
}

std::string CharacterBioFlagExtensions::BadgeOf(CharacterBioTraitType type, const std::string& entityTRN) {
    static constexpr const char* tabs[] = {"valuesTab.", "interestsTab.", "secretTab"};
    return tabs[static_cast<int>(type)] + entityTRN;
}

std::optional<FlagCharacterBioMetadata> CharacterBioFlagExtensions::GetBioMetadata(const FlagDefinition& definition) {
    try {
        return FromJsonText<std::optional<FlagCharacterBioMetadata>>(definition.Metadata, definition.TRN);
    } catch (const JsonError& error) {
        Debug::LogException(error, ENTITY_SYSTEM);
        return std::nullopt;
    }
}

std::shared_ptr<const Item> CharacterBioFlagExtensions::SetFlagWithReward(const std::shared_ptr<Entity>& entity,
                                                                          const std::string& flagTRN, bool newValue) {
    const auto flag = EntityExtensions::GetFlag(entity, flagTRN);
    if (!flag) return nullptr;
    flag->CurrentValue = newValue;
    const auto metadata = flag->Definition ? GetBioMetadata(*flag->Definition) : std::nullopt;
    if (!metadata || metadata->ItemRewardTRN.empty()) return nullptr;
    const auto reward = Locator::Get<IItemsService>()->GetItem(metadata->ItemRewardTRN);
    return reward && reward->ForcePurchaseIfNotOwned() ? reward->Data : nullptr;
}

}  // namespace game

namespace engine {
namespace {

struct SavedTrait {
    std::string TRN;
    float BaseValue = 0, ModifiersValue = 0;
};
BOOST_DESCRIBE_STRUCT(SavedTrait, (), (TRN, BaseValue, ModifiersValue))

}  // namespace

void JsonForm<game::Trait>::Read(const json::value& from, game::Trait& into) {
    const auto saved = FromJson<SavedTrait>(from);
    into.TRN = saved.TRN;
    into.baseValue_ = saved.BaseValue;
    into.modifiersValue_ = saved.ModifiersValue;
}

void JsonForm<game::Trait>::Write(JsonWriter& writer, const game::Trait& value) {
    WriteJson(writer, SavedTrait{value.TRN, value.baseValue_, value.modifiersValue_});
}

}  // namespace engine
