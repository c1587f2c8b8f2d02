#pragma once

#include "story/playing/RuntimeSceneService.h"
#include "ui/game/choices/GridChoicesView.h"

namespace game {

/** Brings lines with "choices-ui=grid" to their screen, and what the player chose there to the story. */
class GridChoicesPresenter : public IPresenter<GridChoicesView>,
                             public std::enable_shared_from_this<GridChoicesPresenter> {
  public:
    void Init(GridChoicesView& view) override;
    void Shutdown() override;

  private:
    Task<> Display(CancellationToken token);
    Task<> DisplayChoices(CancellationToken token);
    Task<> Choose(SceneChoice choice);
    Task<> GoOnByItself(CancellationToken token);
    Task<> Finish(CancellationToken token);
    Task<> StepAside(CancellationToken token);

    Ref<GridChoicesView> view_;
    DialogueModel* model_ = nullptr;
    bool isAsking_ = false;
    /** Above the people, while there is a question. */
    std::shared_ptr<void> room_;
    std::shared_ptr<RuntimeSceneService> runtimeSceneService_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

}  // namespace game
