/*
 * Runs the application frame by frame, from start to shutdown. Steps that other parts registered
 * for a phase run in between the World's hooks and the Loop's tasks, in the order that RunFrame
 * fixes. An Engine owns the Loop and the World, while the flags and the remainder of fixed time
 * are shared by the whole file and reset by each new Engine. Quit only sets a flag; whoever calls
 * RunFrame has to ask IsQuitting.
 */
#include "engine/scene/Engine.h"

#include <array>
#include <thread>
#include <vector>

#include "engine/core/Ambience.h"
#include "engine/core/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/MustFinish.h"
#include "engine/core/Project.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

auto& Steps() {
    static std::array<std::vector<void (*)()>, static_cast<size_t>(FramePhase::Count)> steps;
    return steps;
}

void Run(FramePhase phase) {
    for (const auto step : Steps()[static_cast<size_t>(phase)]) {
        try {
            step();
        } catch (...) {
            LogException(std::current_exception());
        }
    }
}

using Clock = std::chrono::steady_clock;
constexpr auto LONGEST_FINISH = std::chrono::seconds(5);

Loop* loop = nullptr;
bool quitting = false;
bool sceneIsNew = false;
double untilFixedStep = 0;

void FinishWhatMust() {
    HoldPool(false);
    // Posted tasks must go on running here, since they may be what the unfinished work waits for.
    // After five seconds it is given up.
    for (const auto end = Clock::now() + LONGEST_FINISH; MustFinish::IsAny() && Clock::now() < end;) {
        loop->RunPosted();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

}  // namespace

FrameStep::FrameStep(FramePhase phase, void (*step)()) { Steps()[static_cast<size_t>(phase)].push_back(step); }

struct Engine::Parts {
    Loop Tasks;
    World Objects;
};

Engine::Engine(double clockStep) {
    Time::Start(clockStep);
    if (Time::IsStepped()) Random::Seed(0);
    Project::Forget();
    quitting = sceneIsNew = false;
    untilFixedStep = 0;
    parts_ = std::make_unique<Parts>();
    loop = &parts_->Tasks;
}

Engine::~Engine() {
    parts_->Objects.ForAll("OnQuit", [](Component& component) { component.OnQuit(); });
    FinishWhatMust();
    // Coroutines go while the objects still stand. Then the World goes before the Loop, as members
    // are destroyed in reverse order, and the assets last.
    parts_->Tasks.DestroyCoroutines();
    parts_.reset();
    Assets::DestroyAll();
}

void Engine::RunFrame() {
    auto& [tasks, objects] = *parts_;
    Time::Advance();
    Ambience::Advance();
    tasks.BeginFrame();
    Run(FramePhase::Input);
    Run(FramePhase::Interaction);
    tasks.RunPosted();
    objects.RunStartHooks();
    // Time that fills no whole step is kept for the next frame: after two and a half steps' worth,
    // two run and half a step remains.
    for (untilFixedStep += Time::Delta(); untilFixedStep >= Time::FixedDelta; untilFixedStep -= Time::FixedDelta) {
        objects.RunHooks(ComponentType::FixedUpdate);
    }
    objects.RunHooks(ComponentType::Update);
    Run(FramePhase::Motion);
    // Coroutines that began to wait when the scene was created go on now, and may read sizes.
    if (std::exchange(sceneIsNew, false)) Run(FramePhase::Layout);
    tasks.RunWaits();
    objects.RunHooks(ComponentType::LateUpdate);
    Run(FramePhase::Layout);
    Run(FramePhase::Drawing);
    // Only after drawing, so that what was doomed in this frame lasts to its end. A scene loaded
    // next gets its first hooks of a frame in the following one.
    objects.RunDestruction();
    sceneIsNew = objects.LoadNextScene();
}

void Engine::RestUntil(Clock::time_point nextFrame) { parts_->Tasks.RunPostedUntil(nextFrame); }

void Engine::Quit() { quitting = true; }
bool Engine::IsQuitting() { return quitting; }

void Engine::SetPaused(bool paused) {
    World::Get().ForAll("OnPause", [paused](Component& component) { component.OnPause(paused); });
    // A phone may give no frame any more, and end the game.
    if (paused) FinishWhatMust();
}

}  // namespace engine
