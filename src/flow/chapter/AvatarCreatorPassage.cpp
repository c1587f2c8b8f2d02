#include "engine/core/Loop.h"
#include "framework/models/Store.h"
#include "framework/services/Context.h"
#include "framework/services/ServiceModule.h"
#include "state/files/ISavePoints.h"
#include "state/flow/GameStates.h"
#include "state/models/GameStateModel.h"

namespace game {

/** As long as there is no avatar creator, whoever is sent there comes back as they went. */
class AvatarCreatorPassage : public Component, public IInitializable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        GoBack(Object().GetInParents<Context>(), Lifetime()).Forget();
    }

  private:
    static Task<> GoBack(Ref<Context> context, CancellationToken token) {
        co_await WaitUntil([context] { return !context || context->IsInitialized(); }, token);
        if (token.IsCancelled()) co_return;
        const bool wasInGame = std::exchange(Model<GameStateModel>().IsInAvatarCreatorFromGame, false);
        co_await Locator::Get<ISavePoints>()->Save();
        if (!token.IsCancelled()) {
            Locator::Get<IGameFSM>()->SetTrigger(wasInGame ? GameTriggers::Play : GameTriggers::GoToMenu);
        }
    }
};
REGISTER_COMPONENT(AvatarCreatorPassage)

}  // namespace game
