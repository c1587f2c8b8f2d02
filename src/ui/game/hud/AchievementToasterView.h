#pragma once

#include <deque>

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "state/economy/Rewards.h"
#include "ui/game/common/PlainScreen.h"
#include "ui/game/common/ScreenSound.h"

namespace game {

class RuntimeAchievement;

class IAchievementToasterView {
  public:
    virtual ~IAchievementToasterView() = default;
    virtual Task<> ShowAchievementNotification(std::shared_ptr<const Achievement> achievement,
                                               CancellationToken token) = 0;
};

/**
 * Announces what the player has achieved, one after the other, where it can be seen. The first time, a tutorial follows
 * that tells what achievements are good for.
 */
class AchievementToasterPresenter : public IPresenter<IAchievementToasterView>,
                                    public std::enable_shared_from_this<AchievementToasterPresenter> {
  public:
    void Init(IAchievementToasterView& view) override;
    void Shutdown() override;

  private:
    void OnAchievementStatusUpdated(RuntimeAchievement& runtimeAchievement);
    Task<> ExecuteQueue(CancellationToken token);
    Task<> OnFirstAchievementReceived(CancellationToken token);

    IAchievementToasterView* view_ = nullptr;
    std::deque<std::shared_ptr<const Achievement>> achievementsQueue_;
    bool isExecutingQueue_ = false, firstAchievementReceived_ = false;
    CancellationSource cancellationTokenSource_;
    Connection listening_;
};

class AchievementToasterView : public PlainScreen, public IAchievementToasterView {
  public:
    Ref<IFader> fader;
    Ref<CanvasGroup> canvasGroup;
    Ref<Label> nameText, descriptionText, toasterMessageText;
    float showTime = 5;
    Ref<ScreenSound> toasterTriggerAudio;
    Ref<Button> hideTapButton;

    std::string Name() const override { return ScreenId::ACHIEVEMENT_TOASTER; }
    Task<> Show(CancellationToken token) override;
    Task<> ShowAchievementNotification(std::shared_ptr<const Achievement> achievement,
                                       CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override { presenter_->Shutdown(); }

  private:
    std::shared_ptr<AchievementToasterPresenter> presenter_;
    bool forceFadeOut_ = false;
    Connection hiding_;
};
BOOST_DESCRIBE_STRUCT(AchievementToasterView, (PlainScreen),
                      (fader, canvasGroup, nameText, descriptionText, toasterMessageText, showTime, toasterTriggerAudio,
                       hideTapButton))

}  // namespace game
