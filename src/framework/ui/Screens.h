#pragma once

#include "framework/services/Modules.h"

/** What a screen is made of. ScreenManager.h shows them. */
namespace game {

/** Screens that stand over all others. */
struct UIConstants {
    static constexpr auto MODAL_SCREEN_ID = "Modal", LOADING_SCREEN_ID = "Loading";
};

/** On the root object of a screen's template. */
class IScreen {
  public:
    virtual ~IScreen() = default;
    /** Ends when it has appeared. */
    virtual Task<> Show(CancellationToken token) = 0;
    /** Ends when it has left; then its object is destroyed. */
    virtual Task<> Close(CancellationToken token) = 0;
};

class IView {
  public:
    virtual ~IView() = default;
    /** The id of the screen. */
    virtual std::string Name() const = 0;
};

/** Stands between a view and the game. The view makes it in OnCreate and shuts it down in OnDestroy. */
template <class TView>
class IPresenter : public IShutdowneable {
  public:
    virtual void Init(TView& view) = 0;
};

}  // namespace game
