/*
 * Puts content textures on an Image and, while only a fallback could be had, keeps trying in the
 * background. Each Show cancels the token of the one before, which also ends that one's retries.
 * After each wait the token and the image are checked again, as either may be gone by then.
 */
#include "content/assets/ContentPicture.h"

#include "content/assets/IAssetManager.h"
#include "content/assets/LaterTries.h"
#include "framework/ui/kit/EngineExtensions.h"

namespace game {

REGISTER_COMPONENT(ContentPicture)

void ContentPicture::OnCreate() {
    // A Show that came before OnCreate wins over the stored TRN.
    if (!isAsked_ && !TRN.empty()) Show(TRN).Forget();
}

Task<> ContentPicture::Show(std::string trn) {
    isAsked_ = true;
    TRN = trn;
    latest_.Cancel();
    latest_ = CancellationSource::Linked(Lifetime());
    const CancellationToken token = latest_.Token();
    const Ref<Image> image = Object().Get<Image>();
    // Comes after the cancelling, so an earlier load cannot switch the image on again.
    if (trn.empty()) co_return image->SetEnabled(false);
    const auto assets = Locator::Get<IAssetManager>();
    const auto loading = assets->GetAsset<Texture>(trn, token);
    // A picture that is ready at once replaces the old one without a gap.
    if (!loading.IsDone()) image->SetEnabled(false);
    const Ref<Texture> picture = co_await loading;
    if (token.IsCancelled() || !image) co_return;
    image->Sprite = picture ? ConvertToSprite(picture) : nullptr;
    image->SetEnabled(picture ? true : false);
    // A fallback is a texture too, so only the asset's presence in memory tells success. A TRN
    // outside the catalogue is not retried.
    if (!assets->AssetIsLoadedInMemory(trn) && assets->ContainsAssetData(trn)) ShowLater(trn, token).Forget();
}

Task<> ContentPicture::ShowLater(std::string trn, CancellationToken token) {
    const Ref<Image> image = Object().Get<Image>();
    const auto assets = Locator::Get<IAssetManager>();
    for (LaterTries tries; !assets->AssetIsLoadedInMemory(trn);) {
        co_await tries.Next({trn});
        if (token.IsCancelled() || !image) co_return;
        const Ref<Texture> picture = co_await assets->GetAsset<Texture>(trn, token);
        if (token.IsCancelled() || !image) co_return;
        // Still the fallback, or nothing: what is shown stays.
        if (!picture || !assets->AssetIsLoadedInMemory(trn)) continue;
        image->Sprite = ConvertToSprite(picture);
        image->SetEnabled(true);
    }
}

Task<> ShowPicture(const Ref<Image>& image, std::string trn) {
    auto* picture = image->Object().Get<ContentPicture>();
    if (!picture) picture = image->Object().Add<ContentPicture>();
    return picture->Show(std::move(trn));
}

Connection Bind(const Ref<Image>& image, SubscribableValue<std::string>& trn) {
    return trn.SubscribeAndInvoke([image](const std::string& current) {
        if (image) ShowPicture(image, current).Forget();
    });
}

}  // namespace game
