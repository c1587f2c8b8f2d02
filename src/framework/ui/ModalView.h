#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/ModalService.h"
#include "framework/ui/PopUpTweener.h"

namespace game {

class IModalView : public IView {
  public:
    Event<> OnPositiveButtonClick, OnNegativeButtonClick, OnBackgroundButtonClick;

    virtual void SetupForDecision(const std::string& title, const std::string& description,
                                  const std::string& positiveButtonText, const std::string& negativeButtonText) = 0;
    virtual void SetupForWarning(const std::string& title, const std::string& description,
                                 const std::string& positiveButtonText, const std::string& negativeButtonText) {
        SetupForDecision(title, description, positiveButtonText, negativeButtonText);
    }
    virtual void SetupForNotification(const std::string& title, const std::string& description,
                                      const std::string& confirmButtonText) = 0;
    virtual void SetupForLoading(const std::string& title, const std::string& description) = 0;
};

/** Keeps the view at what the model says, and answers its buttons. */
class ModalPresenter : public IPresenter<IModalView>, public std::enable_shared_from_this<ModalPresenter> {
  public:
    void Init(IModalView& view) override;
    void Shutdown() override;

  private:
    void SetupView(IModalView& view);
    Task<> Answer(ModalModel::Callback callback);

    std::shared_ptr<IModalService> modalService_;
    std::shared_ptr<ModalModel> model_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
    bool isAnswered_ = false;
};

/**
 * Keeps keys and controllers in the dialog: selects the first button that can be used, and gives the selection back to
 * whoever had it.
 */
class ModalViewNavigationHandler : public Component {
  public:
    std::vector<Ref<Selectable>> selectables;

    /** Gives the selection back at once, not only when the dialog is gone. */
    void OnCancel();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

  private:
    Ref<Selectable> prevSelectable_;
};
BOOST_DESCRIBE_STRUCT(ModalViewNavigationHandler, (Component), (selectables))

/**
 * Stands on a screen that is to be seen while it asks something: dialogs over it take this place, and its width.
 * Meanwhile `others` are faded out, and `night` is faded in.
 */
class DialogPlace : public Component {
  public:
    std::vector<Ref<CanvasGroup>> others;
    Ref<CanvasGroup> night;

    /** The place that was switched on last; none on most screens. */
    static DialogPlace* Current();
    void SetTaken(bool isTaken);

    void OnEnable() override;
    void OnDisable() override;
};
BOOST_DESCRIBE_STRUCT(DialogPlace, (Component), (others, night))

class ModalView : public Component, public IScreen, public IModalView {
  public:
    Required<Element> panel;
    /** `backgroundButton` covers everything behind the dialog. */
    Ref<Button> negativeButton, positiveButton, backgroundButton;
    Ref<Label> titleLabel, negativeButtonLabel, positiveButtonLabel, descriptionLabel;
    Ref<SceneObject> loadingPanel;

    std::string Name() const override { return UIConstants::MODAL_SCREEN_ID; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override;
    void SetupForDecision(const std::string& title, const std::string& description,
                          const std::string& positiveButtonText, const std::string& negativeButtonText) override;
    void SetupForWarning(const std::string& title, const std::string& description,
                         const std::string& positiveButtonText, const std::string& negativeButtonText) override;
    void SetupForNotification(const std::string& title, const std::string& description,
                              const std::string& confirmButtonText) override;
    void SetupForLoading(const std::string& title, const std::string& description) override;

    void OnCreate() override;
    void OnUpdate() override { FindPlace(); }
    void OnDestroy() override;

  private:
    void FindPlace();
    /** Lets the buttons change places when the pointer is on the positive one, which cannot be undone. */
    void MovePositiveButtonFromPointer();
    void Setup(ModalType type, const std::string& title, const std::string& description);

    Ref<DialogPlace> place_;
    struct Stand {
        Anchors Anchor;
        Vec2 Pivot{0.5f, 0.5f}, Position;
        float Width = 0;
        bool operator==(const Stand&) const = default;
    };
    /** Where the panel stands by its template, and where it stands on a DialogPlace. */
    Stand own_;
    std::optional<Stand> taken_;
    Ref<IPopupTweener> popUpTweener_;
    Ref<ModalViewNavigationHandler> navHandler_;
    std::shared_ptr<ModalPresenter> presenter_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(ModalView, (Component),
                      (panel, negativeButton, positiveButton, backgroundButton, titleLabel, negativeButtonLabel,
                       positiveButtonLabel, descriptionLabel, loadingPanel))

}  // namespace game
