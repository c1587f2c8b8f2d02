#include "engine/draw/Still.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/core/Ambience.h"
#include "engine/draw/Display.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

/** Painting goes on in steps of so many rows: the driver cuts pictures into squares of this size. */
constexpr int step = 64;

/** All that exist; the one whose turn it is to be painted comes first. */
std::vector<Still*> all;
int64_t picture = 0;

/** How many times smaller something is painted that there is no picture of yet, so that it takes little of a frame. */
int coarseness = 2;
/** Whether this picture needed such a painting. */
bool hasNew = false;
/** For how many pictures the others have waited. */
int waited = 0;

Renderer::Counts counts;

uint64_t SignatureOf(const DrawPlan& plan) {
    uint64_t signature = Display::Number();
    for (const auto& command : plan.Commands) signature = Mix(signature, SignatureOf(command));
    return signature;
}

/** Tells the textures that a plan draws, whatever their materials make of them. */
uint64_t SourcesOf(const DrawPlan& plan) {
    const auto stampOf = [](const auto& texture) { return texture ? texture->Stamp() : 0; };
    uint64_t sources = 1;
    for (const auto& command : plan.Commands) {
        const Ref<const Material>& material = command.Style.Material;
        sources = Mix(sources, stampOf(command.Style.Texture));
        sources = Mix(sources, material ? 1 + stampOf(material->GetTexture("_MainTex")) : 0);
    }
    return sources;
}

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

Affine ToPixels(const View& view) {
    const Vec2 half = Vec2(view.Width, view.Height) / 2;
    return Affine{half.X, 0, 0, half.Y, half.X, half.Y} * view.ToPicture;
}

Rect Map(const Affine& map, const PixelArea& area) {
    const Vec2 corners[] = {map * Vec2(area.Left, area.Bottom), map * Vec2(area.Left, area.Top),
                            map * Vec2(area.Right, area.Top), map * Vec2(area.Right, area.Bottom)};
    Rect bounds{corners[0], corners[0]};
    for (const Vec2 corner : corners) {
        bounds.Min = {std::min(bounds.Min.X, corner.X), std::min(bounds.Min.Y, corner.Y)};
        bounds.Max = {std::max(bounds.Max.X, corner.X), std::max(bounds.Max.Y, corner.Y)};
    }
    return bounds;
}

}  // namespace

Still::Still(std::function<Affine()> place, Content draw) : place_(std::move(place)), draw_(std::move(draw)) {
    all.push_back(this);
}
Still::~Still() { std::erase(all, this); }

void Still::Draw(DrawList& list, const View& view) {
    if (!Display::Get()->GetRenderer().SavesTime()) return draw_(list, view);
    const Affine place = place_();
    const Vec2 middle = ToPixels(view) * Vec2(place.X, place.Y);
    speed_ = lastSeen_ == picture - 1 ? (middle - middle_).Length() : 0;
    if (lastSeen_ < picture - 1) shown_.Signature = 0;
    middle_ = middle;
    view_ = view;
    lastSeen_ = picture;
    if (isReady_ && Ambience::IsStep()) Show();
    if (!shown_.Signature || !IsCovered(ToPixels(view) * place * shown_.FromPixels, view)) {
        // To paint all of it at once takes long, so it is coarse; it is only seen until the next painting is finished.
        const auto start = Clock::now();
        if (Begin(coarseness + hasNew)) {
            Continue(INFINITY), Show(), hasNew = true;
            constexpr double most = 0.004;
            const double passed = SecondsSince(start);
            coarseness = std::clamp(coarseness + (passed > most) - (passed < most / 3), 2, 4);
        }
    }

    const PixelArea& area = shown_.Area;
    if (area.IsEmpty()) return;
    const Vec2 low = Vec2(area.Left, area.Bottom), high = Vec2(area.Right, area.Top);
    const Vec2 part = (high - low) / Vec2(shown_.Sheet->Width(), shown_.Sheet->Height());
    const Affine toWorld = place * shown_.FromPixels;
    list.AddQuad({.Texture = shown_.Sheet.get()},
                 {toWorld * low, toWorld * Vec2(low.X, high.Y), toWorld * high, toWorld * Vec2(high.X, low.Y)},
                 {{0, part.Y}, {part.X, 0}}, {});
}

bool Still::IsCovered(const Affine& moved, const View& view) const {
    if (shown_.All.IsEmpty()) return false;  // there was nothing of it in reach, so nobody knows where it is
    const Rect screen{{}, Vec2(view.Width, view.Height)};
    const Rect seen = Map(moved, shown_.All).Intersection(screen), painted = Map(moved, shown_.Area);
    constexpr float rounding = 1;
    return seen.IsEmpty() || (seen.Min.X > painted.Min.X - rounding && seen.Min.Y > painted.Min.Y - rounding &&
                              seen.Max.X < painted.Max.X + rounding && seen.Max.Y < painted.Max.Y + rounding);
}

bool Still::Begin(int coarseness) {
    if (rowsLeft_ == 0) begun_ = Clock::now();
    isReady_ = false;
    content_.Clear();
    draw_(content_, view_);
    const View view{view_.ToPicture, view_.Width / coarseness, view_.Height / coarseness};
    // The plan is for a screen that is so much larger on all sides, to know where all of it lies.
    constexpr int beyond = 4096;
    const Vec2 size(view.Width, view.Height);
    const Vec2 larger = size + Vec2(2 * beyond, 2 * beyond);
    const DrawPlan plan(content_, Affine{size.X / larger.X, 0, 0, size.Y / larger.Y, 0, 0} * view.ToPicture,
                        static_cast<int>(larger.X), static_cast<int>(larger.Y), counts);
    PixelArea whole;
    for (const auto& command : plan.Commands) whole = whole.IsEmpty() ? command.Visible : whole.Union(command.Visible);
    const uint64_t signature = SignatureOf(plan);
    if (signature == shown_.Signature) return false;

    next_.Signature = signature;
    next_.FromPixels = place_().Inverse() * ToPixels(view).Inverse();
    // One pixel more on each side, for a transparent edge.
    next_.All = {whole.Left - beyond - 1, whole.Bottom - beyond - 1, whole.Right - beyond + 1, whole.Top - beyond + 1};
    if (whole.IsEmpty()) next_.All = {};
    const int margin = (32 + static_cast<int>(std::min(speed_ * 6, 400.0f))) / coarseness;
    next_.Area = next_.All.Intersection({-margin, -margin, view.Width + margin, view.Height + margin});
    if (next_.Area.IsEmpty()) next_.Area = {};

    const int width = next_.Area.Right - next_.Area.Left, height = next_.Area.Top - next_.Area.Bottom;
    rowsLeft_ = height;
    if (height == 0) return true;
    const auto& sheet = next_.Sheet;
    if (!sheet || sheet->Width() < width || sheet->Height() < height ||
        int64_t(sheet->Width()) * sheet->Height() > int64_t(width) * height * 2 + 65536) {
        // A little larger than needed, so that the next paintings fit, too. Drivers that draw on the processor compile
        // anew for powers of two.
        const auto room = [](int side) { return (side * 9 / 8 + step) / step * step | 1; };
        next_.Sheet = std::make_unique<Texture>(room(width), room(height));
    }
    const Vec2 room(next_.Sheet->Width(), next_.Sheet->Height());
    // The sheet's top row comes first.
    const Affine toSheet{2 / room.X,
                         0,
                         0,
                         -2 / room.Y,
                         -1 - 2 * static_cast<float>(next_.Area.Left) / room.X,
                         -1 + 2 * static_cast<float>(next_.Area.Top) / room.Y};
    plan_ = std::make_unique<DrawPlan>(content_, toSheet * ToPixels(view), next_.Sheet->Width(), next_.Sheet->Height(),
                                       counts);
    sources_ = SourcesOf(*plan_);
    return true;
}

bool Still::Continue(double seconds) {
    // Other textures, as after a change of clothes, would not fit what is painted already. Other colours can wait.
    if (rowsLeft_ > 0 && SourcesOf(*plan_) != sources_ && !Begin(1)) {
        rowsLeft_ = 0;
        return true;
    }
    const int width = next_.Area.Right - next_.Area.Left, height = next_.Area.Top - next_.Area.Bottom;
    while (rowsLeft_ > 0) {
        const double possible = secondsForPixel_ > 0 ? seconds / (secondsForPixel_ * width) : step;
        if (possible < step) return false;
        // Some rows take longer than others, so only half of the time is planned with what the last ones took.
        const double part = std::clamp(possible / 2, double(step), 1e6);
        const int rows = std::min(rowsLeft_, static_cast<int>(part) / step * step);
        const int first = height - rowsLeft_;
        const auto start = Clock::now();
        {
            const Renderer::Into into(*next_.Sheet);
            Display::Get()->GetRenderer().Redraw(*plan_, {0, first, width + 1, first + rows + 1});
        }
        glFinish();
        const double passed = SecondsSince(start);
        secondsForPixel_ = passed / rows / width;
        seconds -= passed;
        rowsLeft_ -= rows;
    }
    isReady_ = true;
    ++count_;
    return true;
}

void Still::Show() {
    std::swap(shown_, next_);
    isReady_ = false;
}

void Still::Paint(double seconds, bool isLong) {
    const auto start = Clock::now();
    const int longest = std::exchange(hasNew, false) ? 3 : 1;
    waited = isLong && waited < longest ? waited + 1 : 0;
    if (waited > 0) seconds = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        Still& next = *all.front();
        if (next.lastSeen_ == picture) {
            const double left = seconds - SecondsSince(start);
            if (left <= 0) break;
            // Without time left, it still goes on by a step, and by more when this painting has taken too long.
            constexpr double patience = 0.1;
            const bool isLate = next.rowsLeft_ > 0 && SecondsSince(next.begun_) > patience;
            const double forStep = next.secondsForPixel_ * (next.next_.Area.Right - next.next_.Area.Left) * (step + 1);
            const double least = i > 0 ? 0 : isLate ? std::max(forStep, 0.004) : forStep;
            if (!next.isReady_ && (next.rowsLeft_ > 0 || next.Begin(1)) && !next.Continue(std::max(left, least))) break;
        } else {
            next.rowsLeft_ = 0;
            next.isReady_ = false;
            next.shown_ = Painting();
            next.next_ = Painting();
        }
        std::rotate(all.begin(), all.begin() + 1, all.end());
    }
    ++picture;
}

}  // namespace engine
