#include "flow/launch/Splashes.h"

#include <chrono>

#include "content/ApplicationSettings.h"
#include "engine/core/Format.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/motion/Tween.h"
#include "framework/services/ServiceModule.h"

namespace game {

BOOST_DESCRIBE_STRUCT(Splash, (Component), ())
REGISTER_COMPONENT(GenericSplash)
REGISTER_COMPONENT(StaticSplash)
REGISTER_COMPONENT(VarnetSplash)

Task<> GenericSplash::PlayOnce(CancellationToken token) {
    const double step = durationSeconds / 3;
    const auto light = [logo = logo](float part) {
        if (logo) logo->Color = engine::Color{part, part, part, 1};
    };
    light(0);
    co_await TweenValue(0.0f, 1.0f, step, light, {.Ease = Ease::Linear}).End(token);
    co_await WaitDelay(step, token);
    co_await TweenValue(1.0f, 0.0f, step, light, {.Ease = Ease::Linear}).End(token);
    if (logo) logo->Object().SetActive(false);
    co_await WaitFrame(token);
}

Task<> StaticSplash::PlayOnce(CancellationToken token) { co_await WaitDelay(durationSeconds, token); }

Task<> VarnetSplash::PlayOnce(CancellationToken token) {
    const auto fade = [image = image](float alpha) {
        if (image) image->Color = engine::Color{1, 1, 1, alpha};
    };
    fade(1);
    co_await WaitFrame(token);
    co_await WaitUntil([end = Time::Real() + 1] { return Time::Real() >= end; }, token);
    co_await TweenValue(1.0f, 0.0f, 1, fade, {.Ease = Ease::Linear}).End(token);
}

/** Shows the splashes of the settings, one after the other, while the game finds out who plays and asks the network. */
class LaunchScreenInitializer : public Component, public IInitializableAsync {
  public:
    /** The parent of the splashes. */
    Ref<SceneObject> canvas;

    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        showing_ = ShowAll(std::move(token));
        return {};
    }
    /** Ends when the last splash is gone. */
    const Task<>& Showing() const { return showing_; }

  private:
    static constexpr double SPLASH_DELAY = 0.5;

    Task<> ShowAll(CancellationToken token) {
        for (const auto& name : Locator::Get<ApplicationSettings>()->Splashes) co_await Show(name, token);
        canvas->SetActive(false);
        Assets::ReleaseUnused();
    }
    Task<> Show(std::string name, CancellationToken token) {
        const auto source = Assets::Find<Template>(name);
        if (!source) {
            Debug::LogError("There is no splash " + name, DebugChannels::APP_LIFE_CYCLE);
            co_return;
        }
        co_await WaitDelay(SPLASH_DELAY, token);
        co_await WaitFrame(token);
        const Ref<Splash> splash = Instantiate<Splash>(source, canvas.Get());
        if (splash && splash->IsActive()) {
            LogInfo("Splash " + name + " is running");
            const auto start = std::chrono::steady_clock::now();
            co_await splash->PlayOnce(token);
            const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
            LogInfo(Format("Splash {0} took {1}ms", name, static_cast<int64_t>(passed.count())));
        }
        if (splash) splash->Object().Destroy();
    }

    Task<> showing_;
};
BOOST_DESCRIBE_STRUCT(LaunchScreenInitializer, (Component), (canvas))
REGISTER_COMPONENT(LaunchScreenInitializer)

/** Ends when the splashes are gone: everything that starts after it waits for them. */
class LaunchScreenEndInitializer : public Component, public IInitializableAsync {
  public:
    Ref<LaunchScreenInitializer> launchScreen;

    Task<> Init(CancellationToken) override {
        LogLifeCycle(*this, "Init");
        return launchScreen->Showing();
    }
};
BOOST_DESCRIBE_STRUCT(LaunchScreenEndInitializer, (Component), (launchScreen))
REGISTER_COMPONENT(LaunchScreenEndInitializer)

}  // namespace game
