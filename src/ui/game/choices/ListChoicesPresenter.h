#pragma once

#include <map>

#include "story/playing/RuntimeSceneService.h"
#include "ui/game/choices/ListChoicesView.h"

namespace game {

/**
 * Sends each tap to the story, which answers with the list as it is then. The buttons stay from list to list; the close
 * choice, which has none, ends it. Other lines in between are told without the list.
 */
class ListChoicesPresenter : public IPresenter<ListChoicesView>,
                             public std::enable_shared_from_this<ListChoicesPresenter> {
  public:
    void Init(ListChoicesView& view) override;
    void Shutdown() override;

  private:
    bool IsListPending() const;
    Task<> Display(CancellationToken token);
    Task<> StepAside(CancellationToken token);
    void ClearChoices();
    void BuildChoices();
    void Choose(const SceneChoice& choice);
    Task<> Confirm();
    Task<> PickByItself(CancellationToken token);
    Task<> PickByScript(CancellationToken token);
    static Task<> InputDelay(CancellationToken token);

    Ref<ListChoicesView> view_;
    DialogueModel* model_ = nullptr;
    std::shared_ptr<RuntimeSceneService> runtimeSceneService_;
    std::optional<SceneChoice> closeChoice_;
    /** By the choice's index. */
    std::map<int, Ref<ListButton>> buttonChoices_;
    /** Whether the list is hidden until the story comes back to it. */
    bool isAside_ = true;
    /** Above the people, while there is a question. */
    std::shared_ptr<void> room_;
    CancellationSource cancellationTokenSource_, autoSelectCancellationTokenSource_;
    Connections connections_, choosing_;
};

}  // namespace game
