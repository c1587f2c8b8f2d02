#pragma once

#include <boost/core/demangle.hpp>

#include "engine/scene/Template.h"
#include "framework/Game.h"

namespace game {

// clang-format off
/**
 * Shows a list of values, each on a copy of a template with a View on its root:
 *
 *     ViewList<PersonRow> rows_;
 *     rows_.Show(*content, rowTemplate, people,
 *                [](PersonRow& row, const Person& person) { row.Name->Text = person.Name; });
 *
 * The next Show uses the copies that are there again, and adds or destroys what differs in number: what `fill` sets, it
 * has to set for every value. Copies stand behind what else is on the parent, in the values' order.
 */
// clang-format on
template <class View>
class ViewList {
  public:
    /** `source` is a template or its name. `fill` may also take the value's place in the list. */
    template <class Source, class Values, class Fill>
    void Show(SceneObject& parent, const Source& source, const Values& values, Fill fill) {
        std::erase_if(views_, [](const auto& view) { return !view; });
        size_t count = 0;
        for (const auto& value : values) {
            if (count == views_.size()) views_.push_back(&Add(parent, source));
            if constexpr (std::is_invocable_v<Fill&, View&, decltype(value), int>) {
                fill(*views_[count], value, static_cast<int>(count));
            } else {
                fill(*views_[count], value);
            }
            ++count;
        }
        while (views_.size() > count) {
            views_.back()->Object().Destroy();
            views_.pop_back();
        }
    }
    void Clear() {
        for (const auto& view : views_) {
            if (view) view->Object().Destroy();
        }
        views_.clear();
    }

    /** In the values' order. */
    const std::vector<Ref<View>>& All() const { return views_; }

  private:
    template <class Source>
    static View& Add(SceneObject& parent, const Source& source) {
        SceneObject* const copy = Instantiate(source, &parent);
        if (View* const view = copy->Get<View>()) return *view;
        const std::string name = copy->Name;
        copy->Destroy();
        throw std::logic_error("The template of " + name + " has no " + boost::core::demangle(typeid(View).name()));
    }
    std::vector<Ref<View>> views_;
};

}  // namespace game
