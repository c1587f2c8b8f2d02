#pragma once

#include "state/economy/IItemsService.h"

namespace game {

class ItemsService : public IItemsService {
  public:
    explicit ItemsService(Items itemsDictionary) : items_(std::move(itemsDictionary)) {}
    std::vector<std::shared_ptr<RuntimeItem>> GetItems() const override;
    std::vector<std::shared_ptr<RuntimeItem>> GetItemsWithCategory(const std::string& category) const override;
    std::shared_ptr<RuntimeItem> GetItem(const std::string& trn) const override;
    bool ItemAvailableForPurchase(int currency) const override;
    void SetItems(Items itemsDictionary) override { items_ = std::move(itemsDictionary); }

  private:
    Items items_;
};

}  // namespace game
