#include "content/records/Season.h"
#include "engine/core/Project.h"
#include "framework/models/Store.h"
#include "state/economy/ICurrencyService.h"
#include "state/economy/Rewards.h"
#include "state/flow/IRestartService.h"
#include "state/models/ProgressModel.h"
#include "telemetry/listeners/AnalyticsListener.h"

namespace game {

/** Listens while the menu is there. */
class MenuAnalyticsListenerInitializer : public AnalyticsListener {
  protected:
    void Listen() override {
        ListenToScreensAndAchievements(true);
        On<Chapter>("ReplayChapter", "replayChapter", [this](const Chapter& chapter) {
            SendInContext("replayChapter",
                          {{"replayedChapterID", chapter.TRN}, {"replayedChapterName", chapter.NameLocKey}});
        });
        On<std::shared_ptr<const Item>>(
            "PurchaseItem", "spendCurrency", [this](const std::shared_ptr<const Item>& item) {
                AnalyticsFields fields = {
                    {"itemID", item->TRN}, {"itemString", item->NameLocKey}, {"itemType", item->Category}};
                const AnalyticsFields unlocked = fields;
                if (item->Cost > 0) {
                    fields.Set("currencyBalance", Balance());
                    fields.Set("currencyAmount", item->Cost);
                    SendInContext("spendCurrency", fields);
                }
                SendInContext("unlockItem", unlocked);
            });
        On<int>("GainCurrency", "gainCurrency", [this](int amount) {
            SendInContext("gainCurrency", {{"currencyAmount", amount}, {"currencyBalance", Balance()}});
        });
        On("ReplayStoryEOG", [this] {
            Send("replayStoryEOG",
                 {{"gameID", Project::Get().Name}, {"seasonID", Model<ProgressModel>().CurrentSeasonTrn}});
        });
        listening_ += Locator::Get<IRestartService>()->OnRestart.Subscribe([this] { SendInContext("resetProgress"); });
    }

  private:
    static int Balance() { return Locator::Get<ICurrencyService>()->Currency(); }
};
REGISTER_COMPONENT(MenuAnalyticsListenerInitializer)

}  // namespace game
