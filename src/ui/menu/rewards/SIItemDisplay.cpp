#include "ui/menu/rewards/SIItemDisplay.h"

#include "content/assets/ContentPicture.h"
#include "engine/core/Until.h"

namespace game {

REGISTER_COMPONENT(SIItemDisplay)

void SIItemDisplay::Setup(std::shared_ptr<game::RuntimeItem> item, int currentCurrency, int index) {
    container->SetLocalRotation(static_cast<float>(rotationValues.at(index % rotationValues.size())));
    ItemDisplay::Setup(std::move(item), currentCurrency, index);
}

void SIItemDisplay::RefreshState(int) {
    cantBuyState->SetActive(!RuntimeItem()->IsOwned());
    ownedState->SetActive(RuntimeItem()->IsOwned());
}

void SIItemDisplay::Press() { ShowSpicyPic(RuntimeItem(), revealing_.Renew()).Forget(); }

void SIItemDisplay::ShowSpicyPicWithTRN(const std::string& trn) {
    if (const auto item = Locator::Get<IItemsService>()->GetItem(trn)) ShowSpicyPic(item, revealing_.Renew()).Forget();
}

Task<> SIItemDisplay::ShowSpicyPic(std::shared_ptr<game::RuntimeItem> item, CancellationToken token) {
    const auto& grants = item->Data->Grants;
    if (!grants || grants->SpicyPicTrn.empty()) {
        Debug::LogError("Tried to show a spicy pic reward of an item that doesnt have any: " + item->Data->TRN,
                        "AppLifeCycle");
        co_return;
    }
    ItemDisplay::Setup(item, 0, 0);
    co_await Until(ShowPicture(spicyPicImage, grants->SpicyPicTrn), token);
    if (newState) newState->SetActive(false);
    OnItemSelect();
}

}  // namespace game
