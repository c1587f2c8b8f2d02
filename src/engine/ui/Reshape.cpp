/*
 * Turns a living copy of one template into a copy of another by comparing their two JSON trees.
 * Reshape pairs objects by name and components by type, and checks the paired components before
 * the first change to that copy. Then it removes components, changes fields, objects and children,
 * and adds components, in that order. The pairs point into the JSON of both templates, so both
 * have to stay alive meanwhile. Where a changed field names another template, copies of the old
 * one further down are reshaped the same way at the end.
 */
#include "engine/ui/Reshape.h"

#include <algorithm>

#include "engine/scene/Builder.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

// A component as the two templates see it: with Living and After it is changed, without After it
// is removed, without Living it is added. Name is the whole key and points into the JSON.
struct Part {
    std::string_view Name;
    /** The copy's component; none when only the new template has it. */
    Ref<Component> Living;
    /** The component's fields in the old and the new template; null where there is no such component. */
    const json::object *Before, *After;
};

/** An object that both templates have. */
struct Pair {
    Ref<SceneObject> Object;
    const json::object *Before, *After;
    std::vector<Part> Parts;
};

const json::object& Components(const json::object& node) {
    static const json::object none;
    const json::value* const components = node.if_contains("components");
    return components ? components->get_object() : none;
}

/** Null also for a component that a template leaves out. */
const json::object* Find(const json::object& components, std::string_view name) {
    const json::value* const found = components.if_contains(name);
    return found ? found->if_object() : nullptr;
}

const json::object* FindChild(const json::object& node, std::string_view name) {
    const json::value* const children = node.if_contains("children");
    if (!children) return nullptr;
    for (const json::value& child : children->get_array()) {
        const json::value* const own = child.get_object().if_contains("name");
        if (own && own->get_string() == name) return &child.get_object();
    }
    return nullptr;
}

// Each key of the old template takes the first living component of its type that is still free, so
// the order of the components counts. The keys "Text" and "Text#2" both look for the type "Text"
// and get the first and the second one.
std::vector<Part> MatchParts(const SceneObject& object, const json::object& before, const json::object& after) {
    std::vector<Part> parts;
    const auto &own = Components(before), &others = Components(after);
    std::vector<Component*> living;
    for (const auto& component : object.Components()) living.push_back(component.get());
    for (const auto& [name, fields] : own) {
        if (!fields.is_object()) continue;
        const auto type = std::string_view(name).substr(0, name.find('#'));
        const auto found = std::find_if(living.begin(), living.end(),
                                        [&](Component* component) { return component->Type().Name == type; });
        // A component that is gone from the copy gets no part. The second loop does not add it
        // either, as the old template has it, so what code removed stays removed.
        if (found == living.end()) continue;
        parts.push_back({name, *found, &fields.get_object(), Find(others, name)});
        living.erase(found);
    }
    for (const auto& [name, fields] : others) {
        // A component that the old template leaves out, with something other than an object as its
        // value, counts as new here.
        if (fields.is_object() && !Find(own, name)) parts.push_back({name, {}, nullptr, &fields.get_object()});
    }
    return parts;
}

// Parents come before their children in the list. A child that either template lacks gets no pair,
// and neither does anything below it.
void Match(SceneObject& object, const json::object& before, const json::object& after, std::vector<Pair>& pairs) {
    pairs.push_back({&object, &before, &after, MatchParts(object, before, after)});
    for (const auto& child : object.Children()) {
        const auto *const own = FindChild(before, child->Name), *const other = FindChild(after, child->Name);
        if (own && other) Match(*child, *own, *other, pairs);
    }
}

/** Sets all of an element's fields anew, as they depend on each other. What code has moved stays where it moved it. */
void Place(Element& element, const json::object& before, const json::object& after) {
    const SceneObject* const parent = element.Object().Parent();
    const bool isArranged = parent && parent->Get<LayoutGroup>();
    // Kept before the fields are reset, to tell below whether code has moved the element.
    const Vec2 place = element.Position;
    const auto read = [](const json::object& fields, const char* name, auto value) {
        if (const json::value* const found = fields.if_contains(name)) ReadJson(*found, value);
        return value;
    };
    // Anchor and Pivot are set before the rest, and the loop skips them. A field missing here
    // falls back to its default, not to what the old template had.
    element.Anchor = read(after, "Anchor", Anchors());
    element.Pivot = read(after, "Pivot", Vec2(0.5f, 0.5f));
    element.Size = Vec2(100, 100);
    element.Position = Vec2();
    for (const auto& [name, value] : after) {
        if (name != "Anchor" && name != "Pivot") Builder::SetField(element, name, value);
    }
    // With Margins, or without a Position, there is no plain place in the template to compare the
    // living one with.
    const auto saysPlace = [](const json::object& fields) {
        return fields.contains("Position") && !fields.contains("Margins");
    };
    if (!isArranged && saysPlace(before) && saysPlace(after)) {
        // Each axis is judged by itself. If the old template says X 10 and the element is at 50,
        // it is 40 off and stays at 50; at 10.3 it is within half a unit and takes the new
        // template's X.
        const Vec2 usual = read(before, "Position", Vec2());
        const auto isMoved = [](float now, float then) { return std::abs(now - then) > 0.5f; };
        element.Position = {isMoved(place.X, usual.X) ? place.X : element.Position->X,
                            isMoved(place.Y, usual.Y) ? place.Y : element.Position->Y};
    }
    Layout::ContentChanged(element.Object());
}

/** Refuses a field that the new template no longer sets: nobody knows the value that the component began with. */
void Check(const Part& part) {
    // Elements are exempt because Place has starting values for Anchor, Pivot, Size and Position.
    // Components that only one template has are added or removed whole, so there is nothing to
    // compare.
    if (!part.Living || !part.After || dynamic_cast<Element*>(part.Living.Get())) return;
    for (const auto& [name, value] : *part.Before) {
        if (part.After->contains(name)) continue;
        throw std::invalid_argument(part.Living->Object().Path() + ": " + std::string(part.Name) + "." +
                                    std::string(name) + " is only set in one of two templates");
    }
}

using Counterparts = std::vector<std::pair<Ref<Template>, Ref<Template>>>;

// A field that is equal in both templates is not written, so a value that code has given it since
// then survives.
void ChangePart(const Part& part, Counterparts& counterparts) {
    if (*part.Before == *part.After) return;
    if (auto* const element = dynamic_cast<Element*>(part.Living.Get()))
        return Place(*element, *part.Before, *part.After);
    for (const auto& [name, value] : *part.After) {
        const json::value* const before = part.Before->if_contains(name);
        if (before && *before == value) continue;
        Builder::SetField(*part.Living, name, value);
        // Only a string with a slash that replaces another string is looked up as a template.
        if (!before || !before->is_string() || !value.is_string() || value.get_string().find('/') == std::string::npos)
            continue;
        const auto from = Assets::Find<Template>(FromJson<std::string>(*before));
        const auto to = Assets::Find<Template>(FromJson<std::string>(value));
        // Remembered only when both names lead to a template; Reshape then turns copies of the
        // first into copies of the second.
        if (from && to) counterparts.emplace_back(from, to);
    }
}

void ChangeObject(const Pair& pair) {
    const auto isDifferent = [&](const char* name) {
        const auto *const before = pair.Before->if_contains(name), *const after = pair.After->if_contains(name);
        // With one of them missing, the pointers are compared: they differ when just one template
        // has the field and are equal when neither has.
        return before && after ? *before != *after : before != after;
    };
    // A field that the new template dropped goes back to the default given by the caller: scale 1,
    // active.
    const auto read = [&](const char* name, auto value) {
        if (const json::value* const found = pair.After->if_contains(name)) ReadJson(*found, value);
        return value;
    };
    if (isDifferent("scale")) pair.Object->SetLocalScale(read("scale", Vec2(1, 1)));
    if (isDifferent("active")) pair.Object->SetActive(read("active", true));
}

void ChangeChildren(const Pair& pair) {
    // Walks a copy of the list, so that destroying a child cannot disturb the loop.
    for (const auto& child : std::vector(pair.Object->Children().begin(), pair.Object->Children().end())) {
        // Children that neither template names were added by code and stay.
        if (FindChild(*pair.Before, child->Name) && !FindChild(*pair.After, child->Name)) child->Destroy();
    }
    const json::value* const children = pair.After->if_contains("children");
    if (!children) return;
    for (const json::value& child : children->get_array()) {
        const auto name = FromJson<std::string>(child.at("name"));
        // Asks the old template, not the living object, so a child that code has destroyed is not
        // made again.
        if (!FindChild(*pair.Before, name)) Builder::Instantiate(child, pair.Object.Get());
    }
}

}  // namespace

void Reshape(SceneObject& copy, const Ref<Template>& into) {
    auto* const origin = copy.Get<Origin>();
    if (!origin || !origin->Source) throw std::invalid_argument(copy.Path() + " is no copy of a template");
    // A reference of its own, since origin->Source is overwritten below while the pairs still
    // point into this template's JSON.
    const Ref<Template> from = origin->Source;
    if (from == into) return;
    std::vector<Pair> pairs;
    Match(copy, from->Node.get_object(), into->Node.get_object(), pairs);
    // All parts are checked in a pass of their own, so that a refusal comes before anything on
    // this copy has changed.
    for (const Pair& pair : pairs) std::for_each(pair.Parts.begin(), pair.Parts.end(), Check);
    origin->Source = into;
    // Components that go are removed first, as they may put other things back to where they were.
    for (const Pair& pair : pairs) {
        for (const Part& part : pair.Parts) {
            if (!part.Living || part.After) continue;
            part.Living->SetEnabled(false);
            part.Living->Destroy();
        }
    }
    Counterparts counterparts;
    for (const Pair& pair : pairs) {
        for (const Part& part : pair.Parts) {
            if (part.Living && part.After) ChangePart(part, counterparts);
        }
        ChangeObject(pair);
        ChangeChildren(pair);
    }
    // New components come last, when the fields and children around them already have their new
    // form.
    for (const Pair& pair : pairs) {
        for (const Part& part : pair.Parts) {
            if (!part.Living && part.After) Builder::AddComponent(*pair.Object, part.Name, *part.After);
        }
    }
    if (counterparts.empty()) return;
    // Runs after the children were changed, so the search sees the final set of copies. Each one
    // found goes through its own matching and checking.
    for (Origin* const other : copy.GetAllInChildren<Origin>(true)) {
        const auto found = std::find_if(counterparts.begin(), counterparts.end(),
                                        [&](const auto& pair) { return pair.first == other->Source; });
        if (found != counterparts.end()) Reshape(other->Object(), found->second);
    }
}

}  // namespace engine
