#pragma once

#include "framework/services/ActionRouter.h"
#include "telemetry/IAnalyticsService.h"

namespace game {

/** Where in the story the player is; most events begin with it. */
AnalyticsFields ContextFields();
/** The game's state; before there is one, the scene. */
std::string CurrentStateId();
/** Puts the player's place in the story into reports of an unexpected end. */
void UpdateCrashMetadata();

/** A module that turns what it hears, from its Init to its Shutdown, into events. */
class AnalyticsListener : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() final;
    void Shutdown() final;

  protected:
    virtual void Listen() = 0;
    virtual void Forget() {}

    void Send(const std::string& event, AnalyticsFields fields) const { analyticsService_->LogEvent(event, fields); }
    /** The fields come behind ContextFields. */
    void SendInContext(const std::string& event, const AnalyticsFields& fields = {}) const;
    /** `event` is for the log, should the action carry anything else than a T. */
    template <class T>
    void On(const char* action, const char* event, std::function<void(const T&)> handler) {
        listening_ += Locator::Get<IActionRouter>()->Subscribe(action, [handler, event](const std::any& data) {
            if (const T* const found = std::any_cast<T>(&data)) return handler(*found);
            LogWrongData(event, typeid(T));
        });
    }
    void On(const char* action, std::function<void()> handler) {
        listening_ += Locator::Get<IActionRouter>()->Subscribe(action, [handler](const std::any&) { handler(); });
    }
    /** Tells of screens and achievements, in the story as in the menu. */
    void ListenToScreensAndAchievements(bool withClaims);

    std::shared_ptr<IAnalyticsService> analyticsService_;
    Connections listening_;

  private:
    static void LogWrongData(const char* event, const std::type_info& expected);
};

}  // namespace game
