#pragma once

#include "avatar/model/AvatarElement.h"
#include "avatar/model/Tags.h"

namespace game {

/** Whether an element is free, for sale or bought. The service never answers PurchasableMark. */
enum class AvatarElementState { Normal = 0, Purchasable = 1, Purchased = 2, PurchasableMark = 3 };
BOOST_DESCRIBE_ENUM(AvatarElementState, Normal, Purchasable, Purchased, PurchasableMark)

class IAvatarElementStateService {
  public:
    virtual ~IAvatarElementStateService() = default;

    template <IsAvatarElement Record>
    AvatarElementState GetStateOfAvatarElement(const Record& element) const {
        return StateOf(element.TRN, IsForSale(element.Tags));
    }
    /** For sale as long as one of its pieces is, unless it was bought itself. */
    AvatarElementState GetStateOfAvatarElement(const EquipmentSet& set) const;
    AvatarElementState GetStateOfAvatarElement(const AvatarElement& element) const {
        return std::visit([this](const auto& record) { return GetStateOfAvatarElement(*record); }, element);
    }

  protected:
    static bool IsForSale(const Texts& tags) { return Contains(tags, "purchasable"); }
    virtual AvatarElementState StateOf(const std::string& trn, bool isForSale) const = 0;
};

}  // namespace game
