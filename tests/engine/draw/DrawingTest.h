#pragma once

#include <GLES3/gl3.h>
#include <gmock/gmock.h>

#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Engine.h"

namespace engine {

inline std::ostream& operator<<(std::ostream& out, Color32 c) {
    return out << "(" << int(c.R) << ", " << int(c.G) << ", " << int(c.B) << ", " << int(c.A) << ")";
}

/** One hidden display of 100 by 100 pixels for all tests, an engine for each. */
struct DrawingTest : testing::Test {
    static constexpr Color32 Clear{0, 0, 0, 0}, White{255, 255, 255}, Black{0, 0, 0}, Red{255, 0, 0}, Green{0, 255, 0},
        Blue{0, 0, 255};

    static DrawList::Corners Box(float left, float bottom, float right, float top) {
        return {Vec2{left, bottom}, {left, top}, {right, top}, {right, bottom}};
    }
    static void Fill(DrawList& list, float left, float bottom, float right, float top, Color32 color,
                     const DrawStyle& style = {}) {
        list.AddQuad(style, Box(left, bottom, right, top), DrawList::WholeTexture, color);
    }
    static Ref<Texture> Plain(Color32 color) { return Assets::Add(std::make_unique<Texture>(Picture(1, 1, color))); }

    /** Units are pixels, y up; so `At(x, 99 - y)`. */
    static Picture Draw(const DrawList& list, const Color& background = {0, 0, 0, 0}) {
        Texture target(100, 100);
        Renderer& renderer = Display::Get()->GetRenderer();
        const Renderer::Into into(target);
        renderer.Clear(background);
        renderer.Draw(list, View::OfPixels(100, 100));
        return target.Read();
    }

    ~DrawingTest() { EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR)); }

    Engine Running{0.01};
};

/** Each part may be off by `most`. */
MATCHER_P2(IsNear, color, most, "") {
    return std::abs(arg.R - color.R) <= most && std::abs(arg.G - color.G) <= most &&
           std::abs(arg.B - color.B) <= most && std::abs(arg.A - color.A) <= most;
}

}  // namespace engine
