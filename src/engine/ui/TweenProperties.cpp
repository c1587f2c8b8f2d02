#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Image.h"

/** What of a canvas can move, besides places. */
namespace engine {
namespace {

using Value = TweenProperty::Value;

const TweenProperty offset(
    "Offset", 2,
    [](SceneObject& object, Value& value) {
        const Element* const element = Element::On(object);
        if (element) value = {element->Offset->X, element->Offset->Y};
        return element != nullptr;
    },
    [](SceneObject& object, const Value& value) {
        Element::On(object)->Offset = {value[0], value[1]};
    });

const TweenProperty color(
    "Color", 4,
    [](SceneObject& object, Value& value) {
        const auto* const graphic = object.Get<Graphic>();
        if (graphic) value = {graphic->Color->R, graphic->Color->G, graphic->Color->B, graphic->Color->A};
        return graphic != nullptr;
    },
    [](SceneObject& object, const Value& value) {
        object.Get<Graphic>()->Color = Color{value[0], value[1], value[2], value[3]};
    });

/** Fades everything on the object when it has a canvas group, else its picture. */
const TweenProperty alpha(
    "Alpha", 1,
    [](SceneObject& object, Value& value) {
        const auto* const group = object.Get<CanvasGroup>();
        const auto* const graphic = object.Get<Graphic>();
        if (group || graphic) value = {group ? *group->Alpha : graphic->Color->A};
        return group || graphic;
    },
    [](SceneObject& object, const Value& value) {
        if (auto* const group = object.Get<CanvasGroup>()) {
            group->Alpha = value[0];
        } else {
            auto* const graphic = object.Get<Graphic>();
            graphic->Color = graphic->Color->WithAlpha(value[0]);
        }
    });

const TweenProperty fillAmount(
    "FillAmount", 1,
    [](SceneObject& object, Value& value) {
        const auto* const image = object.Get<Image>();
        if (image) value = {*image->FillAmount};
        return image != nullptr;
    },
    [](SceneObject& object, const Value& value) { object.Get<Image>()->FillAmount = value[0]; });

}  // namespace
}  // namespace engine
