#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/**
 * A map that keeps the order in which keys were added, in memory and in files. Replacing a value keeps its place,
 * removing a key keeps the order of the rest (and costs in proportion to the size).
 */
template <class Key, class Value>
class OrderedMap {
  public:
    using Entry = std::pair<Key, Value>;
    /** What look-ups take: a text may be any string view. */
    using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const auto& [key, value] : entries) Set(key, value);
    }

    bool IsEmpty() const { return entries_.empty(); }
    size_t Count() const { return entries_.size(); }
    bool Contains(const Lookup& key) const { return Find(key) != nullptr; }
    /** Null when the key is absent. The pointer lives until a key is added or removed. */
    const Value* Find(const Lookup& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    Value* Find(const Lookup& key) {
        const size_t index = IndexOf(key);
        return index < entries_.size() ? &entries_[index].second : nullptr;
    }
    const Value& At(const Lookup& key) const {
        if (const Value* value = Find(key)) return *value;
        throw std::out_of_range("The map does not hold this key");
    }
    /** Adds a default value when the key is absent. */
    Value& operator[](const Lookup& key) {
        if (Value* value = Find(key)) return *value;
        entries_.emplace_back(Key(key), Value());
        Index(entries_.size() - 1);
        return entries_.back().second;
    }
    void Set(const Lookup& key, Value value) { (*this)[key] = std::move(value); }
    bool Remove(const Lookup& key) {
        const size_t index = IndexOf(key);
        if (index >= entries_.size()) return false;
        entries_.erase(entries_.begin() + index);
        index_.clear();
        return true;
    }
    void Clear() {
        entries_.clear();
        index_.clear();
    }

    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    /** By place in the order. */
    const Entry& EntryAt(size_t place) const { return entries_.at(place); }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries_ == b.entries_; }

  private:
    // Small maps are faster without an index.
    static constexpr size_t indexedFrom = 12;

    size_t IndexOf(const Lookup& key) {
        if (entries_.size() < indexedFrom) {
            for (size_t i = 0; i < entries_.size(); ++i) {
                if (entries_[i].first == key) return i;
            }
            return entries_.size();
        }
        if (index_.empty()) Reindex();
        size_t slot = SlotOf(key);
        for (; index_[slot] != 0; slot = (slot + 1) % index_.size()) {
            if (entries_[index_[slot] - 1].first == key) return index_[slot] - 1;
        }
        return entries_.size();
    }
    void Index(size_t place) {
        if (index_.empty()) return;
        if (entries_.size() * 2 > index_.size()) return Reindex();
        size_t slot = SlotOf(entries_[place].first);
        while (index_[slot] != 0) slot = (slot + 1) % index_.size();
        index_[slot] = static_cast<uint32_t>(place + 1);
    }
    void Reindex() {
        index_.assign(std::bit_ceil(entries_.size() * 4), 0);
        for (size_t i = 0; i < entries_.size(); ++i) Index(i);
    }
    /** Where the search for a key begins. */
    size_t SlotOf(const Lookup& key) const {
        return (std::hash<Lookup>()(key) * 0x9E3779B97F4A7C15 >> 32) % index_.size();
    }

    std::vector<Entry> entries_;
    /** A hash table, at most half full: the place of an entry and 1, or 0. */
    std::vector<uint32_t> index_;
};

}  // namespace engine
