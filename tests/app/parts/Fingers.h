#pragma once

#include <map>

#include "engine/core/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"

namespace game {

/**
 * What can be pressed now and is smaller than a finger needs, with its size in canvas units. Counts where a press would
 * reach it, not what is painted. In a row of many, things may be a little smaller in one direction. What a list or the
 * edge of the screen cuts off is left out.
 */
inline std::map<std::string, std::string> TooSmallForFingers() {
    // 48 density-independent pixels of a phone that is 360 of them wide.
    constexpr float FINGER = 96, IN_A_ROW = 76, STEP = 4;
    std::map<const Selectable*, Rect> reached;
    Canvas* const canvas = Canvas::All().empty() ? nullptr : Canvas::All().front();
    if (!canvas) return {};
    const Vec2 size = canvas->FromScreen(Screen::Size());
    for (float y = STEP / 2; y < size.Y; y += STEP) {
        for (float x = STEP / 2; x < size.X; x += STEP) {
            const SceneObject* const pressed = FindWhatIsPressed(Vec2{x, y} * canvas->PixelScale());
            const auto* const control = pressed ? pressed->Get<Selectable>() : nullptr;
            if (!control || !control->IsUsable()) continue;
            const Rect cell{{x - STEP / 2, y - STEP / 2}, {x + STEP / 2, y + STEP / 2}};
            Rect& all = reached.try_emplace(control, cell).first->second;
            all.Min = {std::min(all.Min.X, cell.Min.X), std::min(all.Min.Y, cell.Min.Y)};
            all.Max = {std::max(all.Max.X, cell.Max.X), std::max(all.Max.Y, cell.Max.Y)};
        }
    }
    std::map<std::string, std::string> small;
    for (const auto& [control, area] : reached) {
        const Vec2 extent = area.Max - area.Min;
        if (std::max(extent.X, extent.Y) >= FINGER - STEP && std::min(extent.X, extent.Y) >= IN_A_ROW - STEP) continue;
        Rect room{{0, 0}, size};
        if (const auto* const list = control->Object().GetInParents<ScrollView>())
            room = Element::On(list->Object())->Bounds();
        const Rect whole = Element::On(control->Object())->Bounds();
        const bool isCut = whole.Min.X < std::max(room.Min.X, 0.0f) || whole.Min.Y < std::max(room.Min.Y, 0.0f) ||
                           whole.Max.X > std::min(room.Max.X, size.X) || whole.Max.Y > std::min(room.Max.Y, size.Y);
        if (isCut) continue;
        small[control->Object().Path()] =
            std::to_string(static_cast<int>(extent.X)) + " x " + std::to_string(static_cast<int>(extent.Y));
    }
    return small;
}

}  // namespace game
