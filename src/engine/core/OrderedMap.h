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
 * removing a key keeps the order of the rest (and costs in proportion to the size). Several threads may read it.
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
    const Value* Find(const Lookup& key) const {
        const size_t index = IndexOf(key);
        return index < entries_.size() ? &entries_[index].second : nullptr;
    }
    Value* Find(const Lookup& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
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
        Unindex(index);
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

    size_t IndexOf(const Lookup& key) const {
        if (index_.empty()) {
            for (size_t i = 0; i < entries_.size(); ++i) {
                if (entries_[i].first == key) return i;
            }
            return entries_.size();
        }
        size_t slot = SlotOf(key);
        for (; index_[slot] != 0; slot = (slot + 1) % index_.size()) {
            if (entries_[index_[slot] - 1].first == key) return index_[slot] - 1;
        }
        return entries_.size();
    }
    void Index(size_t place) {
        if (entries_.size() < indexedFrom && index_.empty()) return;
        if (entries_.size() * 2 > index_.size()) return Reindex();
        size_t slot = SlotOf(entries_[place].first);
        while (index_[slot] != 0) slot = (slot + 1) % index_.size();
        index_[slot] = static_cast<uint32_t>(place + 1);
    }
    void Reindex() {
        index_.assign(std::bit_ceil(entries_.size() * 4), 0);
        for (size_t i = 0; i < entries_.size(); ++i) Index(i);
    }
    /** To be called when the entry at this place was removed and the later ones have moved up. */
    void Unindex(size_t place) {
        if (index_.empty()) return;
        size_t hole = 0;
        for (size_t slot = 0; slot < index_.size(); ++slot) {
            if (index_[slot] == place + 1) hole = slot;
            if (index_[slot] > place + 1) --index_[slot];
        }
        index_[hole] = 0;
        // Keys that had to make way for the removed one may come nearer to their own slots.
        for (size_t slot = (hole + 1) % index_.size(); index_[slot] != 0; slot = (slot + 1) % index_.size()) {
            Index(std::exchange(index_[slot], 0) - 1);
        }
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
