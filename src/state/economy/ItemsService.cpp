#include "state/economy/ItemsService.h"

#include "content/data/DataManager.h"
#include "framework/TextCase.h"
#include "framework/models/Store.h"
#include "state/models/BadgeModel.h"

namespace game {
namespace {

constexpr std::pair<const char*, ItemCategoryType> CATEGORIES[] = {
    {ItemCategories::POSSESSION, ItemCategoryType::Possession},
    {ItemCategories::CLOTHING, ItemCategoryType::Clothing},
    {ItemCategories::PICTURE, ItemCategoryType::Pics},
    {ItemCategories::SCENE, ItemCategoryType::Scenes}};

}  // namespace

ItemCategoryType ItemCategories::GetCategoryType(const std::string& name) {
    for (const auto& [category, type] : CATEGORIES) {
        if (category == name) return type;
    }
    return ItemCategoryType::Invalid;
}
std::string ItemCategories::GetCategoryName(ItemCategoryType type) {
    for (const auto& [category, other] : CATEGORIES) {
        if (other == type) return category;
    }
    return {};
}

// ---- RuntimeItem

RuntimeItem::RuntimeItem(std::shared_ptr<const Item> data, std::shared_ptr<ICurrencyService> currencyService,
                         std::shared_ptr<IDbService> dbService, std::shared_ptr<IActionRouter> actionRouter)
    : Data(std::move(data)),
      Category(ItemCategories::GetCategoryType(Data->Category)),
      currencyService_(std::move(currencyService)),
      dbService_(std::move(dbService)),
      actionRouter_(std::move(actionRouter)),
      inventoryKey_("inventory.items." + Data->TRN) {
    if (!dbService_->Exists(inventoryKey_)) dbService_->Save(inventoryKey_, "0");
    See();
}

int RuntimeItem::AmountOwned() const {
    return dbService_->Exists(inventoryKey_) ? dbService_->Load<int>(inventoryKey_) : 0;
}

void RuntimeItem::PurchaseWithCurrency() {
    currencyService_->Adjust(-Data->Cost);
    Purchase();
    Debug::Log("Item purchased: " + Data->NameLocKey, DebugChannels::APP_LIFE_CYCLE);
}
void RuntimeItem::ForcePurchase() {
    Purchase();
    Debug::Log("Item force purchased: " + Data->NameLocKey, DebugChannels::APP_LIFE_CYCLE);
}
bool RuntimeItem::ForcePurchaseIfNotOwned() {
    if (IsOwned()) return false;
    ForcePurchase();
    return true;
}

void RuntimeItem::Purchase() {
    dbService_->Save(inventoryKey_, std::to_string(AmountOwned() + 1));
    actionRouter_->Invoke("PurchaseItem", Data);
    if (Data->Grants) {
        for (const auto& trn : Data->Grants->Equipment) dbService_->Save("equipment." + trn, "true");
        if (Data->Grants->Scene) dbService_->Save("scene." + Data->Grants->Scene->TRN, "true");
    }
    Model<BadgeModel>().SetBadge("RewardBadge", true);
}

// ---- ItemsService

std::vector<std::shared_ptr<RuntimeItem>> ItemsService::GetItems() const {
    std::vector<std::shared_ptr<RuntimeItem>> items;
    for (const auto& [trn, item] : items_) items.push_back(item);
    return items;
}

std::vector<std::shared_ptr<RuntimeItem>> ItemsService::GetItemsWithCategory(const std::string& category) const {
    auto items = GetItems();
    std::erase_if(items, [&](const auto& item) { return ToLower(item->Data->Category) != category; });
    return items;
}

std::shared_ptr<RuntimeItem> ItemsService::GetItem(const std::string& trn) const {
    const auto* const item = items_.Find(trn);
    return item ? *item : nullptr;
}

bool ItemsService::ItemAvailableForPurchase(int currency) const {
    return std::any_of(items_.begin(), items_.end(), [&](const auto& entry) {
        return !entry.second->IsOwned() && entry.second->Data->Cost < currency;
    });
}

IItemsService::Items ItemUtils::CreateItems() {
    const auto currency = Locator::Get<ICurrencyService>();
    const auto database = Locator::Get<IDbService>();
    const auto actionRouter = Locator::Get<IActionRouter>();
    IItemsService::Items items;
    for (const auto& [trn, item] : Locator::Get<IDataManager>()->GetByType<Item>()) {
        items.Set(trn, std::make_shared<RuntimeItem>(item, currency, database, actionRouter));
    }
    return items;
}

class ItemsServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register<IItemsService>(std::make_shared<ItemsService>(ItemUtils::CreateItems()));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<IItemsService>();
    }
};
REGISTER_COMPONENT(ItemsServiceInitializer)

}  // namespace game
