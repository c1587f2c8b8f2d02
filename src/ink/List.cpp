#include "ink/List.h"

#include <algorithm>
#include <iterator>
#include <numeric>

#include "ink/Error.h"

namespace ink {

ListFamilies::ListFamilies(std::vector<std::string> families, std::vector<ListItem> items) {
    for (std::string& name : families) {
        familiesByName_.emplace(name, static_cast<uint32_t>(families_.size()));
        families_.push_back({std::move(name), {}});
    }
    std::vector<uint32_t> order(items.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) {
        if (items[a].Number != items[b].Number) return items[a].Number < items[b].Number;
        return items[a].Family < items[b].Family;
    });
    std::vector<uint32_t> placeOf(items.size());
    for (uint32_t place = 0; place < order.size(); ++place) placeOf[order[place]] = place;

    familyOfItem_.resize(items.size());
    for (uint32_t i = 0; i < items.size(); ++i) {
        const uint32_t family = familiesByName_.at(items[i].Family);
        families_[family].Items.push_back(placeOf[i]);
        familyOfItem_[placeOf[i]] = family;
        itemsByName_.emplace(items[i].FullName(), placeOf[i]);
        itemsByNumber_.emplace(std::pair(family, items[i].Number), placeOf[i]);
    }
    for (const uint32_t item : order) items_.push_back(std::move(items[item]));
}

std::optional<uint32_t> ListFamilies::FindFamily(std::string_view name) const {
    const auto family = familiesByName_.find(std::string(name));
    return family == familiesByName_.end() ? std::nullopt : std::optional(family->second);
}

std::optional<uint32_t> ListFamilies::FindItem(uint32_t family, std::string_view name) const {
    const auto item = itemsByName_.find(families_[family].Name + "." + std::string(name));
    return item == itemsByName_.end() ? std::nullopt : std::optional(item->second);
}

std::optional<uint32_t> ListFamilies::FindNumber(uint32_t family, int number) const {
    const auto item = itemsByNumber_.find({family, number});
    return item == itemsByNumber_.end() ? std::nullopt : std::optional(item->second);
}

std::vector<ListItem> List::Items() const {
    std::vector<ListItem> items;
    for (uint32_t item : items_) items.push_back(families_->Item(item));
    return items;
}

std::string List::ToText() const {
    std::string text;
    for (uint32_t item : items_) {
        if (!text.empty()) text += ", ";
        text += families_->Item(item).Name;
    }
    return text;
}

void List::Add(std::string_view name) {
    for (uint32_t family : KnownFamilies()) {
        if (const auto item = families_->FindItem(family, name)) return AddItem(*item);
    }
    throw Error("The list has no item \"" + std::string(name) + "\"");
}

void List::AddItem(uint32_t item) {
    const auto place = std::lower_bound(items_.begin(), items_.end(), item);
    if (place == items_.end() || *place != item) items_.insert(place, item);
}

bool List::Contains(const List& other) const {
    return !other.IsEmpty() && std::includes(items_.begin(), items_.end(), other.items_.begin(), other.items_.end());
}

bool List::operator==(const List& other) const { return items_ == other.items_; }

List List::WithItems(std::vector<uint32_t> items) const {
    List result;
    result.families_ = families_;
    if (items.empty()) result.known_ = KnownFamilies();
    result.items_ = std::move(items);
    return result;
}

List operator+(const List& a, const List& b) {
    if (!a.families_) return b;
    std::vector<uint32_t> items;
    std::set_union(a.items_.begin(), a.items_.end(), b.items_.begin(), b.items_.end(), std::back_inserter(items));
    List result = a.WithItems(std::move(items));
    if (result.IsEmpty()) result.Remember(b.families_, b.known_);
    return result;
}

List operator-(const List& a, const List& b) {
    std::vector<uint32_t> items;
    std::set_difference(a.items_.begin(), a.items_.end(), b.items_.begin(), b.items_.end(), std::back_inserter(items));
    return a.WithItems(std::move(items));
}

List operator&(const List& a, const List& b) {
    std::vector<uint32_t> items;
    std::set_intersection(a.items_.begin(), a.items_.end(), b.items_.begin(), b.items_.end(),
                          std::back_inserter(items));
    return a.WithItems(std::move(items));
}

List List::Moved(int steps) const {
    List result = WithItems({});
    for (uint32_t item : items_) {
        const int64_t number = int64_t{families_->Item(item).Number} + steps;
        if (number != static_cast<int>(number)) continue;
        const auto moved = families_->FindNumber(families_->FamilyOf(item), static_cast<int>(number));
        if (moved) result.AddItem(*moved);
    }
    return result;
}

List List::Smallest() const { return IsEmpty() ? *this : Only(0); }
List List::Largest() const { return IsEmpty() ? *this : Only(Count() - 1); }
List List::Only(size_t position) const { return WithItems({items_[position]}); }

List List::Range(int from, int to) const {
    std::vector<uint32_t> items;
    std::copy_if(items_.begin(), items_.end(), std::back_inserter(items), [&](uint32_t item) {
        const int number = families_->Item(item).Number;
        return number >= from && number <= to;
    });
    return WithItems(std::move(items));
}

List List::All() const {
    std::vector<uint32_t> items;
    for (uint32_t family : KnownFamilies()) {
        const auto& more = families_->At(family).Items;
        items.insert(items.end(), more.begin(), more.end());
    }
    std::sort(items.begin(), items.end());
    return WithItems(std::move(items));
}

std::vector<uint32_t> List::KnownFamilies() const {
    if (IsEmpty()) return known_;
    std::vector<uint32_t> families;
    for (uint32_t item : items_) families.push_back(families_->FamilyOf(item));
    std::sort(families.begin(), families.end());
    families.erase(std::unique(families.begin(), families.end()), families.end());
    return families;
}

void List::Remember(const Families& families, const std::vector<uint32_t>& known) {
    if (!families_) families_ = families;
    std::vector<uint32_t> all;
    std::set_union(known_.begin(), known_.end(), known.begin(), known.end(), std::back_inserter(all));
    known_ = std::move(all);
}

}  // namespace ink
