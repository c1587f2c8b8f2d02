#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "engine/scene/Engine.h"

using namespace engine;

TEST(Fingers, TheFirstOneCanBeReplacedWhileAnotherRests) {
    Engine engine{0.02};
    Screen::Set({100, 100});
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    const auto finger = [](uint32_t type, SDL_FingerID id) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        SDL_PushEvent(&event);
    };
    finger(SDL_FINGERDOWN, 70);
    finger(SDL_FINGERDOWN, 80);
    finger(SDL_FINGERUP, 70);
    finger(SDL_FINGERDOWN, 90);
    ReadWindowEvents(nullptr);
    engine.RunFrame();
    std::vector<int> ids;
    for (const InputEvent& event : Input::Events()) ids.push_back(event.Id);
    EXPECT_THAT(ids, testing::ElementsAre(0, 1, 0, 0));
    EXPECT_EQ(Input::TouchCount(), 2);
}
