#include <gmock/gmock.h>

#include "engine/core/Random.h"
#include "engine/core/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Engine.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

/** Drawing only what changed gives the same picture as drawing everything. */
TEST(ChangesTest, WhatChangedIsAllThatIsDrawn) {
    constexpr int width = 120, height = 160;
    const auto display = Display::OpenHidden(width, height);
    Engine engine(0.02);
    Screen::Set({width, height});
    Renderer& renderer = display->GetRenderer();

    SceneObject* const camera = SceneObject::Create("Camera");
    camera->Add<Camera>();
    const auto sprite = Assets::Add(
        std::make_unique<Sprite>(Assets::Add(std::make_unique<Texture>(Picture(60, 40, {200, 120, 40, 180})))));
    std::vector<SceneObject*> things;
    for (int i = 0; i < 6; ++i) {
        things.push_back(SceneObject::Create("Sprite"));
        things.back()->Add<SpriteRenderer>()->Sprite = sprite;
    }
    SceneObject* const canvas = SceneObject::Create("Canvas");
    canvas->Add<Canvas>()->ReferenceResolution = {width, height};
    for (int i = 0; i < 5; ++i) {
        // Two of three images stand in the mask of the one before.
        SceneObject* const child = SceneObject::Create("Image", i % 3 ? things.back() : canvas);
        child->Add<Element>()->Size = {50, 40};
        child->Add<Image>()->Color = {0.2f * i, 0.5f, 1, 0.7f};
        child->Add<Mask>();
        things.push_back(child);
    }

    int still = 0;
    for (int round = 0; round < 12; ++round) {
        Texture window(width, height);
        {
            const Renderer::Into into(window);
            renderer.DrawChanges(1, true);
            EXPECT_FALSE(renderer.DrawChanges(1, false));
            for (int frame = 0; frame < 6; ++frame) {
                SceneObject* const thing = things[Random::Between(0, static_cast<int>(things.size()) - 1)];
                const float x = Random::Between(-3, 3), y = Random::Between(-4, 4);
                if (Element* const element = Element::On(*thing)) {
                    element->Position = Vec2{x, y} * 12;
                } else {
                    thing->SetPosition({x, y, 0});
                }
                if (frame == 4) thing->SetActive(!thing->IsActiveSelf());
                engine.RunFrame();
                still += !renderer.DrawChanges(1, false);
            }
        }
        const Picture shown = window.Read(), whole = display->Capture();
        int different = 0;
        for (size_t i = 0; i < whole.Pixels().size(); ++i) different += shown.Pixels()[i] != whole.Pixels()[i];
        ASSERT_EQ(different, 0) << "in round " << round;
    }
    EXPECT_LT(still, 30);
    Assets::DestroyAll();
}

}  // namespace
