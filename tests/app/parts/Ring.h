#pragma once

#include <deque>
#include <map>
#include <set>

#include "Find.h"
#include "engine/core/Screen.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Pointer.h"

namespace game {

/**
 * Goes with arrow keys alone to every control that they lead to from where the player stands, and finds what a finger
 * can press and they never come to, or cannot come back to. What closes a screen counts as reached: B does that.
 */
class Ring {
  public:
    /** Strikes the key, and lets the screen come to rest. */
    using Strike = std::function<void(Key)>;

    explicit Ring(Strike strike) : strike_(std::move(strike)) {}

    std::set<std::string> FindOutOfReach() {
        Look();
        // The first key may only show where one is.
        if (!Selectable::Current()) strike_(Key::Down), Look();
        const std::string start = Here();
        constexpr int most = 4000;
        for (int i = 0; i < most; ++i) {
            const auto way = FindWay([](const Place& place) { return !place.Untried.empty(); });
            if (!way) break;
            if (Follow(*way)) Go(places_[Here()].Untried.back());
        }
        std::set<std::string> missed;
        for (const auto& name : pressable_) {
            if (!places_.contains(name)) missed.insert(name);
        }
        if (const auto back = FindWay([&](const Place& place) { return &place == &places_[start]; })) {
            Follow(*back);
        } else if (IsStuck() && Pressable().contains(start)) {
            missed.insert(start);
        }
        return missed;
    }

  private:
    using Way = std::vector<Key>;

    struct Place {
        std::vector<Key> Untried;
        /** Where the keys led when they were struck last. */
        std::map<Key, std::string> Ways;
    };

    /** Things of a list can have the same name, and a page that opens again is made anew. */
    static std::string NameOf(const SceneObject& object) {
        const SceneObject* const parent = object.Parent();
        if (!parent) return object.Path();
        int alike = 0;
        for (const auto& child : parent->Children()) {
            if (child.get() == &object) break;
            alike += child->Name == object.Name;
        }
        return NameOf(*parent) + "/" + object.Name + (alike ? "#" + std::to_string(alike + 1) : "");
    }
    static std::string Here() {
        const Selectable* const current = Selectable::Current();
        return current ? NameOf(current->Object()) : "nothing";
    }
    bool IsStuck() {
        return std::ranges::all_of(places_[Here()].Ways, [](const auto& way) { return way.second == Here(); });
    }
    void Go(Key key) {
        Place& from = places_[Here()];
        strike_(key);
        std::erase(from.Untried, key);
        from.Ways[key] = Here();
        Look();
    }
    static std::set<std::string> Pressable() {
        std::set<std::string> names;
        for (Canvas* const canvas : Canvas::All()) {
            for (const Selectable* const control : canvas->Object().GetAllInChildren<Selectable>()) {
                const auto* const button = dynamic_cast<const Button*>(control);
                if (!control->IsUsable() || (button && button->IsWayBack)) continue;
                const Vec2 middle = Element::On(control->Object())->Bounds().Center() * canvas->PixelScale();
                if (!Rect{{0, 0}, Screen::Size()}.Contains(middle)) continue;
                if (FindWhatIsPressed(middle) == &control->Object()) names.insert(NameOf(control->Object()));
            }
        }
        return names;
    }
    /** Notes what can be pressed, and where the player stands. */
    void Look() {
        pressable_.merge(Pressable());
        if (!Selectable::Current() || places_.contains(Here())) return;
        const bool isTyping = dynamic_cast<InputField*>(Selectable::Current());
        places_[Here()].Untried =
            isTyping ? std::vector{Key::Return} : std::vector{Key::Left, Key::Up, Key::Right, Key::Down};
    }
    /** The shortest one that is known. */
    std::optional<Way> FindWay(const std::function<bool(const Place&)>& isGoal) {
        std::deque<std::pair<std::string, Way>> next{{Here(), {}}};
        std::set<std::string> seen{Here()};
        for (; !next.empty(); next.pop_front()) {
            const auto [name, way] = next.front();
            const Place& place = places_[name];
            if (isGoal(place)) return way;
            for (const auto& [key, to] : place.Ways) {
                if (!seen.insert(to).second) continue;
                next.emplace_back(to, way);
                next.back().second.push_back(key);
            }
        }
        return std::nullopt;
    }
    /** Answers whether it led where it did before: groups are entered where they were left. */
    bool Follow(const Way& way) {
        for (const Key key : way) {
            const std::string expected = places_[Here()].Ways[key];
            Go(key);
            if (Here() != expected) return false;
        }
        return true;
    }

    const Strike strike_;
    std::map<std::string, Place> places_;
    std::set<std::string> pressable_;
};

}  // namespace game
