#pragma once

#include "framework/services/ActionRouter.h"
#include "state/database/IDbService.h"
#include "state/economy/ICurrencyService.h"
#include "state/economy/Rewards.h"

namespace game {

enum class ItemCategoryType { Invalid = 0, Possession = 1, Clothing = 2, Pics = 3, Scenes = 4 };

struct ItemCategories {
    static constexpr auto POSSESSION = "possession", CLOTHING = "clothing", PICTURE = "picture", SCENE = "scene";
    /** Exactly these names; Invalid for any other. */
    static ItemCategoryType GetCategoryType(const std::string& name);
    /** Empty for Invalid. */
    static std::string GetCategoryName(ItemCategoryType type);
};

/** An item, and how many of it the player has. */
class RuntimeItem {
  public:
    RuntimeItem(std::shared_ptr<const Item> data, std::shared_ptr<ICurrencyService> currencyService,
                std::shared_ptr<IDbService> dbService, std::shared_ptr<IActionRouter> actionRouter);

    const std::shared_ptr<const Item> Data;
    const ItemCategoryType Category;
    int AmountOwned() const;
    bool IsOwned() const { return AmountOwned() > 0; }
    /** Whether there is more of it than at the start, or than when the player last looked. */
    bool RecentlyOwned() const { return AmountOwned() > amountSeen_; }
    void See() { amountSeen_ = AmountOwned(); }
    /** The caller has to know that the player can afford the item. */
    void PurchaseWithCurrency();
    /** Gives the player the item for nothing. */
    void ForcePurchase();
    /** Answers whether it was not. */
    bool ForcePurchaseIfNotOwned();

  private:
    void Purchase();

    const std::shared_ptr<ICurrencyService> currencyService_;
    const std::shared_ptr<IDbService> dbService_;
    const std::shared_ptr<IActionRouter> actionRouter_;
    const std::string inventoryKey_;
    int amountSeen_ = 0;
};

/** Everything that can be owned. Buying changes the database; keeping that is the caller's. */
class IItemsService {
  public:
    using Items = OrderedMap<std::string, std::shared_ptr<RuntimeItem>>;

    virtual ~IItemsService() = default;
    virtual std::vector<std::shared_ptr<RuntimeItem>> GetItems() const = 0;
    virtual std::vector<std::shared_ptr<RuntimeItem>> GetItemsWithCategory(const std::string& category) const = 0;
    /** None when there is none. */
    virtual std::shared_ptr<RuntimeItem> GetItem(const std::string& trn) const = 0;
    /** Whether something that is not owned costs less than this. */
    virtual bool ItemAvailableForPurchase(int currency) const = 0;
    virtual void SetItems(Items itemsDictionary) = 0;
};

struct ItemUtils {
    /** All items of the content, with what the database says of them. */
    static IItemsService::Items CreateItems();
};

}  // namespace game
