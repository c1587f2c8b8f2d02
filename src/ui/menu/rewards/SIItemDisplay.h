#pragma once

#include "ui/menu/rewards/ItemDisplay.h"

namespace game {

/** A photograph that comes up on its own card. Pressing it neither buys nor uses it, so its template shows no price. */
class SIItemDisplay : public ItemDisplay {
  public:
    /** Lies askew, by each of these angles in turn. */
    Required<SceneObject> container;
    std::vector<int> rotationValues{0};
    Required<Image> spicyPicImage;
    /** The photograph is there. */
    Calls OnItemSelect;

    void Setup(std::shared_ptr<game::RuntimeItem> item, int currentCurrency, int index) override;
    void RefreshState(int currentCurrency) override;
    /** Another item takes the place of the one that was here. */
    void ShowSpicyPicWithTRN(const std::string& trn);

  protected:
    void Press() override;

  private:
    Task<> ShowSpicyPic(std::shared_ptr<game::RuntimeItem> item, CancellationToken token);
    CancellationSource revealing_;
};
BOOST_DESCRIBE_STRUCT(SIItemDisplay, (ItemDisplay), (container, rotationValues, spicyPicImage, OnItemSelect))

}  // namespace game
