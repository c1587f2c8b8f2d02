#pragma once

#include "../../AsTyped.h"
#include "engine/core/Pattern.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

inline std::string PlainText(const std::string& text) {
    static const Pattern tag("<[^<>]*>");
    return tag.Replace(text, [](std::string_view) { return ""; });
}

/** Whether the object cannot be seen, whatever it may still do with pointers. */
inline bool IsFadedOut(const SceneObject& object) {
    float alpha = 1;
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        const auto* const group = above->Get<CanvasGroup>();
        if (group && group->IsRunning()) alpha *= *group->Alpha;
    }
    return alpha < 0.02f;
}

/** A portrait's path ends with whom it shows. */
inline std::string PathOf(const SceneObject& object) {
    const auto* const portrait = object.Get<CharacterPicture>();
    return "/" + object.Path() + (portrait ? "/" + portrait->CharacterTRN : "");
}

/** Finds what the words name: the smallest, topmost thing that can be seen. Quotation marks can be typed ones. */
inline SceneObject* Find(const std::string& thing, bool fadedToo = false) {
    const std::string typed = AsTyped(thing);
    SceneObject* found = nullptr;
    for (Canvas* const canvas : Canvas::All()) {
        for (Element* const element : canvas->Object().GetAllInChildren<Element>()) {
            SceneObject& object = element->Object();
            const auto* const label = object.Get<Label>();
            const bool isText = label && label->IsRunning() && (fadedToo || label->Color->A > 0.02f) &&
                                AsTyped(label->Literal ? *label->Text : PlainText(label->Text)) == typed;
            if (!isText && !PathOf(object).ends_with("/" + thing)) continue;
            if (fadedToo || !IsFadedOut(object)) found = &object;
        }
        if (found) return found;
    }
    return nullptr;
}

/** Where a finger would press it now, in pixels; none when something lies over it, which `inFront` names then. */
inline std::optional<Vec2> FindPlace(SceneObject& object, std::string* inFront = nullptr) {
    const Vec2 place = Element::On(object)->Bounds().Center() * Canvas::Of(object)->PixelScale();
    for (Canvas* const canvas : Canvas::All()) {
        Graphic* const hit = canvas->Hit(canvas->FromScreen(place));
        if (!hit) continue;
        for (const SceneObject* above = &hit->Object(); above; above = above->Parent()) {
            if (above == &object) return place;
        }
        if (inFront) *inFront = hit->Object().Path();
        const auto* const control = hit->Object().GetInParents<Selectable>();
        if (control && control == object.GetInParents<Selectable>() && control->IsUsable()) return place;
        return std::nullopt;
    }
    return std::nullopt;
}

}  // namespace game
