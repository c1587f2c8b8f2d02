#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "engine/scene/Engine.h"

using namespace engine;

struct Fingers : testing::Test {
    Fingers() {
        Screen::Set({100, 100});
        SDL_InitSubSystem(SDL_INIT_EVENTS);
    }
    void Touch(uint32_t type, SDL_FingerID id) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        SDL_PushEvent(&event);
    }
    Engine engine{0.02};
};

TEST_F(Fingers, TheFirstOneCanBeReplacedWhileAnotherRests) {
    Touch(SDL_FINGERDOWN, 70);
    Touch(SDL_FINGERDOWN, 80);
    Touch(SDL_FINGERUP, 70);
    Touch(SDL_FINGERDOWN, 90);
    ReadWindowEvents(nullptr);
    engine.RunFrame();
    std::vector<int> ids;
    for (const InputEvent& event : Input::Events()) ids.push_back(event.Id);
    EXPECT_THAT(ids, testing::ElementsAre(0, 1, 0, 0));
    EXPECT_EQ(Input::TouchCount(), 2);
}

TEST_F(Fingers, WhatThePhoneTakesAwayDoesNotTap) {
    Touch(SDL_FINGERDOWN, 70);
    Touch(SDL_FINGERDOWN, 80);
    CancelTouches();
    Touch(SDL_FINGERUP, 70);
    Touch(SDL_FINGERUP, 80);
    Touch(SDL_FINGERDOWN, 90);
    Touch(SDL_FINGERUP, 90);
    ReadWindowEvents(nullptr);
    engine.RunFrame();
    using Kind = InputEvent::Kind;
    std::vector<Kind> kinds;
    for (const InputEvent& event : Input::Events()) kinds.push_back(event.What);
    EXPECT_THAT(kinds, testing::ElementsAre(Kind::PointerDown, Kind::PointerDown, Kind::PointerCancel,
                                            Kind::PointerCancel, Kind::PointerDown, Kind::PointerUp));
}
