#pragma once

#include "engine/core/Assets.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// clang-format off
/**
 * An object with all below it, as data: assets/templates/NAME.json.
 *
 *     {
 *       "name": "Card", "active": true, "layer": "UI", "position": [0, 0], "rotation": 0, "scale": 1,
 *       "components": {
 *         "Image": {"Sprite": "card"},
 *         "Button": {"Focus": "Ring", "OnClick": ["../Deck:Deck.Draw"]}
 *       },
 *       "children": [
 *         {"name": "Ring", "active": false, "components": {"Image": {"Sprite": "ring"}}},
 *         {"template": "ui/text", "name": "Title", "components": {"Label": {"Text": "Hello", "Color": "$color.rose"}}}
 *       ]
 *     }
 *
 * With "template", an object is a copy of another one: what stands beside it is changed or, for children with a new
 * name, added; a component set to null is left out. On a screen, a new child has an "Element" and another component, or
 * "children", if only []: with less, its name is taken for misspelled. What is further down is changed under its path:
 *
 *     {"template": "card", "children": [{"name": "Title/Icon", "components": {"Image": {"Sprite": "ace"}}}]}
 *
 * Several components of one class are told apart by what follows a "#": "Tween#show". "Console?" is left out where the
 * program has no such class, as tools are missing in what players get.
 *
 * "$color.rose" is what assets/style.json says of it, so that all screens share one look; "$color.rose/80" is the same
 * colour with another opacity, 00 to FF.
 *
 * A field that refers to an object or component holds its path from the object that it stands on; one that refers to an
 * asset holds its name. What a template must not leave out is a Required<Label> instead of a Ref<Label>.
 */
// clang-format on
class Template : public Asset {
  public:
    static std::unique_ptr<Template> Load(const std::string& name);
    explicit Template(json::value node) : Node(std::move(node)) {}
    json::value Node;
};

/**
 * Makes a copy under `parent`, or as a root of the active scene. All objects, fields and references of the whole copy
 * are in place before the first hook runs; the creation hooks have run when this returns. A mistake throws one error
 * that names file, object and field, and nothing remains.
 */
SceneObject* Instantiate(const Ref<Template>& source, SceneObject* parent = nullptr);
/** By name; throws when there is no such template. */
SceneObject* Instantiate(const std::string& name, SceneObject* parent = nullptr);
template <class T, class Source>
T* Instantiate(const Source& source, SceneObject* parent = nullptr) {
    return Instantiate(source, parent)->template Get<T>();
}

/** Calls that a template binds: "path:Component.Operation", each a described function without parameters. */
class Calls {
  public:
    void operator()() const;

  private:
    friend struct JsonForm<Calls>;
    struct Call {
        Ref<Component> Target;
        std::string Operation;
    };
    std::vector<Call> calls_;
};
template <>
struct JsonForm<Calls> {
    static void Read(const json::value& from, Calls& into);
};

namespace detail {
/** The object whose fields are being read. */
SceneObject* FindReferenced(const json::value& from);
}  // namespace detail

template <class T>
struct JsonForm<Ref<T>> {
    static void Read(const json::value& from, Ref<T>& into) {
        into = {};
        if (from.is_null() || (from.is_string() && from.get_string().empty())) return;
        if constexpr (std::derived_from<T, Asset>) {
            if (!from.is_string()) detail::FailJson("the name of an asset", from);
            into = Assets::Find<T>(std::string(from.get_string()));
            if (!into) detail::FailJson("the name of an asset that exists", from);
        } else if constexpr (std::is_same_v<T, SceneObject>) {
            into = detail::FindReferenced(from);
        } else {
            into = detail::FindReferenced(from)->template Get<T>();
            if (!into) detail::FailJson("an object with such a component", from);
        }
    }
};

template <class T>
struct JsonForm<Required<T>> {
    static void Read(const json::value& from, Required<T>& into) { JsonForm<Ref<T>>::Read(from, into); }
};

}  // namespace engine
