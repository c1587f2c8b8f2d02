#include "DrawingTest.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"

using namespace engine;
using testing::FloatNear;

namespace {

struct CameraTest : DrawingTest {
    static SceneObject* Make(const std::string& json) {
        return Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
    }
    static SpriteRenderer* Show(Color32 color, int width, int height) {
        auto* renderer = SceneObject::Create("sprite")->Add<SpriteRenderer>();
        renderer->Sprite = Assets::Add(
            std::make_unique<Sprite>(Assets::Add(std::make_unique<Texture>(Picture(width, height, color)))));
        return renderer;
    }
};

}  // namespace

TEST_F(CameraTest, ConvertsBetweenScreenAndWorld) {
    Display::Get()->Resize(200, 100);
    auto* camera = Make(R"({"position": [3, 1], "components": {"Camera": {"Size": 2}}})")->Get<Camera>();
    EXPECT_EQ(camera->Aspect(), 2);
    const Vec2 corner = camera->ScreenToWorld({200, 100});
    EXPECT_EQ(corner, Vec2(7, 3));
    EXPECT_EQ(camera->ViewportToWorld({0.5f, 0}), Vec2(3, -1));
    EXPECT_EQ(camera->WorldToScreen(corner), Vec2(200, 100));
    camera->Object().SetRotation(90);
    EXPECT_THAT(camera->ScreenToWorld({200, 50}).Y, FloatNear(5, 1e-5f));
    Display::Get()->Resize(100, 100);
}

TEST_F(CameraTest, ShowsSpritesOfItsLayers) {
    auto* camera = Make(R"({"components": {"Camera": {"Size": 0.5, "Background": "#00000000"}}})")->Get<Camera>();
    camera->Layers.Toggle(3);
    auto* red = Show(Red, 20, 40);
    red->Object().SetPosition({0.2f, 0.3f, 0});
    Show(Blue, 100, 100)->Object().SetLayer(3);
    EXPECT_THAT(red->Bounds().Min.Y, FloatNear(0.1f, 1e-6f));
    EXPECT_THAT(red->Bounds().Width(), FloatNear(0.2f, 1e-6f));

    ASSERT_TRUE(camera->Layers.Has(0));
    const Picture picture = camera->Render(200, 100)->Read();
    EXPECT_EQ(picture.At(120, 20), Red);
    EXPECT_EQ(picture.At(111, 39), Red);
    EXPECT_EQ(picture.At(109, 20), Clear);
    EXPECT_EQ(picture.At(120, 41), Clear);

    EXPECT_EQ(red->Sprite->Texture->RefCount(), 1) << "Nothing but the sprite should hold on to it";

    red->Object().SetActive(false);
    EXPECT_EQ(camera->Render(200, 100)->Read().At(120, 20), Clear);
}

TEST_F(CameraTest, FillTheScreenOneAfterTheOther) {
    const auto cameraOf = [](float depth, const Color& background) {
        auto* camera = SceneObject::Create("camera")->Add<Camera>();
        camera->Depth = depth;
        camera->Background = background;
        return camera;
    };
    EXPECT_FALSE(Camera::Main());
    auto* main = cameraOf(0, {0, 1, 0, 1});
    cameraOf(-100, {1, 0, 0, 1});
    auto* other = cameraOf(0, {0, 0, 1, 1});
    EXPECT_EQ(Camera::Main(), main);
    EXPECT_EQ(Display::Get()->Capture().At(50, 50), Blue);
    other->Clears = false;
    EXPECT_EQ(Display::Get()->Capture().At(50, 50), Green);
}

TEST_F(CameraTest, EndsWhereAnotherCameraHasItsWindow) {
    auto* wall =
        Make(R"({"position": [50, 0], "components": {"Camera": {"Size": 1}}, "children": [{"name": "Pane"}]})");
    auto* pane = Show(White, 100, 100);
    pane->Object().SetParent(wall->Children()[0].get());
    pane->Object().SetLocalPosition({-0.5f, 0.5f, 0});
    pane->Object().SetActive(false);
    Show(Red, 5000, 5000);
    auto* camera = Make(R"({"position": [3, 4], "components": {"Camera": {"Size": 7, "Background": "#00000000"}}})");
    camera->Get<Camera>()->Window = pane;
    const Picture picture = camera->Get<Camera>()->Render(100, 100)->Read();
    EXPECT_EQ(picture.At(2, 2), Red);
    EXPECT_EQ(picture.At(48, 48), Red);
    EXPECT_EQ(picture.At(52, 48), Clear);
    EXPECT_EQ(picture.At(48, 52), Clear);
}

TEST_F(CameraTest, DrawsTwoThousandSpritesAtOnce) {
    auto* camera = SceneObject::Create("camera")->Add<Camera>();
    const auto sprite = Assets::Add(std::make_unique<Sprite>(Plain(Red)));
    for (int i = 0; i < 2000; ++i) {
        auto* renderer = SceneObject::Create("sprite")->Add<SpriteRenderer>();
        renderer->Sprite = sprite;
        renderer->Order = i * 7 % 13;
    }
    camera->Render(10, 10);
    const auto before = Display::Get()->GetRenderer().GetCounts();
    camera->Render(10, 10);
    const auto after = Display::Get()->GetRenderer().GetCounts();
    EXPECT_EQ(after.DrawCalls - before.DrawCalls, 1);
    EXPECT_EQ(after.NewBuffers - before.NewBuffers, 0);
}
