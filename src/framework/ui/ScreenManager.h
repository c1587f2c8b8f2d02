#pragma once

#include "engine/ui/Canvas.h"
#include "framework/ui/Screens.h"

namespace game {

/** Makes the objects behind the ids of screens. */
class IScreenHandler {
  public:
    virtual ~IScreenHandler() = default;
    virtual void DisposeScreen(const std::string& id) = 0;
    /** A new one under `parent`; none when it cannot be made. */
    virtual Ref<IScreen> GetScreen(const std::string& id, SceneObject& parent) = 0;
};

/**
 * Shows and closes screens by id, each at most once at a time.
 *
 *     co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::MAIN_MENU, token);
 *
 * A screen is open from the beginning of its show until the end of its close. Closing what is not open fails.
 */
class IScreenManager {
  public:
    virtual ~IScreenManager() = default;

    /** A show has ended. */
    Event<const std::string&> OnScreenShown;

    /** Once, before anything else. Screens stand on the canvas unless they are given another parent. */
    virtual void Init(std::shared_ptr<IScreenHandler> handler, Ref<Canvas> parentCanvas) = 0;
    /** Nothing but a warning when it is open already. */
    virtual Task<> ShowScreen(std::string id, CancellationToken token = {}) = 0;
    virtual Task<> ShowScreen(std::string id, Ref<SceneObject> parent, CancellationToken token = {}) = 0;
    virtual Task<> CloseScreen(std::string id, CancellationToken token = {}) = 0;
    /** Removes the screen at once, without its own Close. */
    virtual void CloseScreenImmediately(const std::string& id) = 0;
    /** Closes the latest screen, then shows this one. When it is cancelled meanwhile, it shows nothing. */
    virtual Task<> CloseAndShowScreen(std::string id, CancellationToken token = {}) = 0;
    virtual bool IsScreenOpened(const std::string& id) const = 0;
    /** In the order in which they were opened. */
    virtual std::vector<std::string> OpenedScreens() const = 0;
    /** Whether the screen's close has begun. */
    virtual bool IsScreenLeaving(const std::string&) const { return false; }
    /** For buttons, which can be pressed twice: closes it unless it is gone or on its way out, and does not wait. */
    void Leave(const std::string& id) {
        if (IsScreenOpened(id) && !IsScreenLeaving(id)) CloseScreen(id).Forget();
    }
    /** Closes all screens, one after the other; when it is cancelled, the rest stays. */
    virtual Task<> Clear(CancellationToken token = {}) = 0;
};

class ScreenManager : public IScreenManager, public std::enable_shared_from_this<ScreenManager> {
  public:
    void Init(std::shared_ptr<IScreenHandler> handler, Ref<Canvas> parentCanvas) override;
    Task<> ShowScreen(std::string id, CancellationToken token) override;
    Task<> ShowScreen(std::string id, Ref<SceneObject> parent, CancellationToken token) override;
    Task<> CloseScreen(std::string id, CancellationToken token) override;
    void CloseScreenImmediately(const std::string& id) override;
    Task<> CloseAndShowScreen(std::string id, CancellationToken token) override;
    bool IsScreenOpened(const std::string& id) const override;
    std::vector<std::string> OpenedScreens() const override;
    bool IsScreenLeaving(const std::string& id) const override;
    Task<> Clear(CancellationToken token) override;

  private:
    /** An empty id is a place that the next screen takes. */
    struct Place {
        std::string Id;
        Ref<IScreen> Screen;
        bool IsLeaving = false;
    };
    const Place* Find(const std::string& id) const;
    const Place& FindOpened(const std::string& id) const;
    void Add(const std::string& id, Ref<IScreen> screen);
    void Remove(const std::string& id);
    void Dispose(const std::string& id);

    std::vector<Place> screens_;
    /** Indices of the empty places; the one that was left last is taken first. */
    std::vector<size_t> freePlaces_;
    /** In the order in which they were opened. */
    std::vector<std::string> activeScreens_;
    std::shared_ptr<IScreenHandler> handler_;
    Ref<Canvas> parentCanvas_;
};

}  // namespace game
