#pragma once

#include "engine/ui/InputField.h"
#include "stage/entities/EntitiesModel.h"
#include "state/economy/IItemsService.h"

namespace game {

/** A panel for development: sets flags of the story's entities, with the reward that a flag of a bio brings. */
class EntityFlagUnlock : public Component {
  public:
    Ref<Dropdown> entityDropdown, flagDropdown;
    Ref<Button> unlockButton, unlockAllButton;
    /** Whether the chosen flag is set. */
    Ref<Label> valueText;

    static constexpr auto Name = "EntityFlagUnlock";
    /** To be called when the panel opens, since there may be other entities by now. */
    void Show();

    void OnCreate() override;

  private:
    void ShowFlags();
    void ShowValue() const;
    void Unlock(size_t first, size_t last);

    std::vector<std::shared_ptr<Entity>> entities_;
    std::vector<std::shared_ptr<Flag>> flags_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(EntityFlagUnlock, (Component),
                      (entityDropdown, flagDropdown, unlockButton, unlockAllButton, valueText))

/** A panel for development: gives the player things for nothing. */
class ItemUnlocker : public Component {
  public:
    Ref<Dropdown> itemsDropdown;
    Ref<Button> unlockButton;
    /** How many of the chosen item the player has. */
    Ref<Label> amountText;

    static constexpr auto Name = "ItemUnlocker";
    void Show();

    void OnCreate() override;

  private:
    std::shared_ptr<RuntimeItem> Selected() const;
    void ShowAmount() const;

    std::vector<std::shared_ptr<RuntimeItem>> items_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(ItemUnlocker, (Component), (itemsDropdown, unlockButton, amountText))

}  // namespace game
