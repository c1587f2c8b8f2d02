#include "DrawingTest.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Still.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

/** A square with a corner of another colour, so that one sees which way it stands. */
struct Flag : Drawable {
    Color32 Corner = DrawingTest::Red;
    Still Picture{[this] { return Object().ToWorld(); },
                  [this](DrawList& list, const View&) {
                      const auto fill = [&](float left, float bottom, float right, float top, Color32 color) {
                          const Affine& to = Object().ToWorld();
                          list.AddQuad({},
                                       {to * Vec2(left, bottom), to * Vec2(left, top), to * Vec2(right, top),
                                        to * Vec2(right, bottom)},
                                       DrawList::WholeTexture, color);
                      };
                      fill(-20, -20, 20, 20, DrawingTest::Green);
                      fill(5, 5, 20, 20, Corner);
                  }};

    void Draw(DrawList& list, const View& view) override { Picture.Draw(list, view); }
};

}  // namespace

/** Where the processor draws; on other machines the second picture is the first one. */
TEST(StillTest, LooksLikeTheThingItself) {
    Engine engine(0);  // at the real clock: what must be the same every time is always drawn whole
    auto* const camera = SceneObject::Create("camera")->Add<Camera>();
    camera->Size = 50;
    Flag& flag = *SceneObject::Create("flag")->Add<Flag>();
    SceneObject& place = flag.Object();
    Texture window(100, 100);
    const auto showWindow = [&] {
        const Renderer::Into into(window);
        Display::Get()->GetRenderer().DrawChanges(1, false);
    };
    const struct {
        const char* What;
        std::function<void()> Change;
        int Pictures = 1;
    } steps[] = {
        {"at first", [] {}},
        {"moved", [&] { place.SetPosition(Vec2(7, -12)); }},
        {"mirrored",
         [&] {
             place.SetLocalScale({-1, 1});
         }},
        {"seen from elsewhere", [&] { camera->Object().SetPosition(Vec2(10, 5)); }},
        {"far outside", [&] { place.SetPosition(Vec2(900, 0)); }},
        {"farther still", [&] { place.SetPosition(Vec2(90000, 0)); }, 2},
        {"back from there", [&] { place.SetPosition(Vec2(40, 0)); }},
        {"in other colours", [&] { flag.Corner = DrawingTest::Blue; }, 3},
        {"gone", [&] { place.SetActive(false); }},
        {"there again", [&] { flag.Corner = DrawingTest::White, place.SetActive(true); }},
    };
    for (const auto& [what, change, pictures] : steps) {
        SCOPED_TRACE(what);
        change();
        for (int i = 0; i < pictures; ++i) showWindow();
        const Picture shown = window.Read(), wanted = Display::Get()->Capture();
        int different = 0;
        for (size_t i = 0; i < shown.Pixels().size(); ++i) {
            const Color32 a = shown.Pixels()[i], b = wanted.Pixels()[i];
            different += std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B) > 6;
        }
        EXPECT_EQ(different, 0);
    }
    showWindow();
    const Renderer::Into into(window);
    EXPECT_FALSE(Display::Get()->GetRenderer().DrawChanges(1, false)) << "Nothing has moved";
}
