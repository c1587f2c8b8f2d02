#include "flow/loading/LoadingScreenView.h"

#include "content/assets/ContentPicture.h"
#include "content/data/ContentModule.h"
#include "content/localization/Localization.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "stage/places/SoftPicture.h"
#include "state/flow/LoadingModel.h"

namespace game {

REGISTER_COMPONENT(LoadingScreenView)

void LoadingScreenView::OnCreate() {
    connections_ += Model<LoadingModel>().LoadingPercentage.Subscribe([this](float p) { UpdateProgressBar(p); });
    for (const auto& image : {backgroundImage, logoImage}) image->SetEnabled(static_cast<bool>(image->Sprite.Get()));
    const auto config = Locator::Get<LoadingScreenConfig>();
    if (config->OverrideTemplate) ShowLook(*config);
    ShowTips(config, Lifetime()).Forget();
}

void LoadingScreenView::OnDestroy() {
    connections_.Clear();
    Model<LoadingModel>().IsClosing = false;
}

void LoadingScreenView::ShowLook(const LoadingScreenConfig& config) {
    // The copyright text is a localization key, or the same in every language.
    const auto showCopyright = [this, text = config.CopyrightText](auto&&...) {
        copyrightText->Text = Locator::Get<ILocalizationManager>()->TryGetLocalizedText(text).value_or(text);
    };
    connections_ += Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe(showCopyright);
    showCopyright();
    if (!config.BackgroundImageTRN.empty()) ShowBackground(config.BackgroundImageTRN, Lifetime()).Forget();
    const auto showLogo = [this, config](auto&&...) {
        const std::string trn = config.LogoTRN();
        if (!trn.empty()) ShowPicture(logoImage, trn).Forget();
    };
    if (config.LogoIsLocalized) {
        connections_ += Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe(showLogo);
    }
    showLogo();
}

Task<> LoadingScreenView::ShowBackground(std::string trn, CancellationToken token) {
    const Task<> showing = ShowPicture(backgroundImage, trn);
    if (showing.IsDone() || Display::IsShortOfTime()) co_return;
    // A picture that comes late fades in.
    const auto fade = [this](float alpha) { backgroundImage->Color = Color(1, 1, 1, alpha); };
    fade(0);
    co_await showing;
    if (!token.IsCancelled()) co_await TweenValue(0.0f, 1.0f, fadeDuration, fade, {.Target = this}).End(token);
}

// ---- Tips

Task<> LoadingScreenView::ShowTips(std::shared_ptr<const LoadingScreenConfig> config, CancellationToken token) {
    std::vector<std::string> tips = config->Tips;
    while (config->TipsEnabled && !tips.empty()) {
        const size_t index = Random::Between(0, static_cast<int>(tips.size()) - 1);
        const std::string text = ToLocalized(tips[index]);
        tips.erase(tips.begin() + index);
        co_await FadeTip(0, token);
        if (token.IsCancelled()) co_return;
        tipText->Text = text;
        co_await FadeTip(1, token);
        co_await WaitDelay(config->TimeBetweenTips, token);
        if (token.IsCancelled()) co_return;
    }
}

Task<> LoadingScreenView::FadeTip(float alpha, CancellationToken token) {
    const Color from = tipText->Color, to = {from.R, from.G, from.B, alpha};
    const auto fade = [this](float part) {
        Color color = tipText->Color;
        color.A = part;
        tipText->Color = color;
    };
    co_await TweenValue(from.A, to.A, tipTextFadeDuration, fade, {.Ease = tipTextEase, .Target = this}).End(token);
}

// ---- Progress

void LoadingScreenView::UpdateProgressBar(float percentage) {
    if (!(percentage > currentPercentage_)) return;
    currentPercentage_ = percentage;
    progress_.Kill();
    progress_ = TweenValue(progressBarSlider->Value.Get(), std::min(percentage, 1.0f), progressBarTweenDuration,
                           [this](float value) { progressBarSlider->SetQuietly(value); },
                           {.Ease = progressBarEase, .Target = this});
}

Task<> LoadingScreenView::Close(CancellationToken token) {
    Model<LoadingModel>().IsClosing = true;
    // Frees the pictures at once: they are large, and are loaded again within a moment.
    for (const auto& image : {backgroundImage, logoImage}) LetGo(image);
    UpdateProgressBar(1);
    co_await progress_.End(token);
    if (token.IsCancelled()) co_return;
    if (Display::IsShortOfTime()) co_return co_await WaitForPictures(token);
    auto* const group = Object().Get<CanvasGroup>();
    if (!group) co_return;
    // The scene behind can be touched while this screen still fades.
    group->BlocksPointer = false;
    co_await TweenValue(1.0f, 0.0f, fadeDuration, [group](float alpha) { group->Alpha = alpha; }, {.Target = this})
        .End(token);
}

Task<> LoadingScreenView::WaitForPictures(CancellationToken token) {
    constexpr double patience = 1;
    const auto isReady = [assets = Locator::Get<IAssetManager>(), start = Time::Real()] {
        return !assets->IsLoading() || Time::Real() - start > patience;
    };
    co_await WaitUntil(isReady, token);
}

/** Registers the content's settings for this screen, or the default ones. */
class LoadingScreenConfigInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        const auto loading = LoadDataFile<LoadingScreenConfig, "LoadingScreenConfigFilePath">(token);
        co_await loading.End();
        if (token.IsCancelled()) co_return;
        const LoadingScreenConfig config =
            loading.Failed() ? LoadingScreenConfig{.MaxLoadingTime = 30, .TimeBetweenTips = 1} : *loading.Result();
        Locator::Register(std::make_shared<LoadingScreenConfig>(config));
        isRegistered_ = true;
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        if (std::exchange(isRegistered_, false)) Locator::Unregister<LoadingScreenConfig>();
    }

  private:
    bool isRegistered_ = false;
};
REGISTER_COMPONENT(LoadingScreenConfigInitializer)

}  // namespace game
