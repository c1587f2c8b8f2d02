#pragma once

#include "ui/menu/rewards/ItemDisplay.h"

namespace game {

/** A photograph that comes up on its own card. Pressing it neither buys nor uses it, so its template shows no price. */
class SIItemDisplay : public ItemDisplay {
  public:
    /** Turned by one of `rotationValues`, so that photographs lie askew. */
    Required<SceneObject> container;
    std::vector<int> rotationValues{0};
    Required<Image> spicyPicImage;
    /** The photograph is there. */
    Calls OnItemSelect;

    void Setup(std::shared_ptr<game::RuntimeItem> item, int currentCurrency, int index) override;
    void RefreshState(int currentCurrency) override;
    /** Shows another item in place of this one, with its photograph. */
    void ShowSpicyPicWithTRN(const std::string& trn);

  protected:
    void Press() override;

  private:
    Task<> ShowSpicyPic(std::shared_ptr<game::RuntimeItem> item, CancellationToken token);
    CancellationSource revealing_;
};
BOOST_DESCRIBE_STRUCT(SIItemDisplay, (ItemDisplay), (container, rotationValues, spicyPicImage, OnItemSelect))

}  // namespace game
