#pragma once

#include "engine/core/Event.h"
#include "engine/core/Json.h"
#include "framework/services/Locator.h"

namespace game {

namespace detail {
template <class T>
bool SameValue(const T& a, const T& b) {
    if constexpr (std::is_floating_point_v<T>) {
        return a == b || (a != a && b != b);
    } else if constexpr (std::equality_comparable<T>) {
        return a == b;
    } else {
        return false;
    }
}
}  // namespace detail

/**
 * A value that tells its subscribers, in their order, when it gets another one. A subscriber may subscribe, unsubscribe
 * and assign: a nested assignment is complete before the outer one goes on, and the others still get the outer value.
 * What a subscriber throws reaches the assigning code; the value stays. Records compare by identity: hold them by
 * std::shared_ptr.
 */
template <class T>
class SubscribableValue {
  public:
    SubscribableValue() = default;
    explicit SubscribableValue(T initialValue) : value_(std::move(initialValue)) {}
    /** Subscribers are not copied: a copy begins without, and a value keeps its own when another is assigned to it. */
    SubscribableValue(const SubscribableValue&) = default;
    SubscribableValue& operator=(const SubscribableValue& other) { return *this = other.value_; }

    const T& Value() const { return value_; }
    void SetValue(T newValue) {
        if (!detail::SameValue(value_, newValue)) ForceValueChange(std::move(newValue));
    }
    /** Tells them even when the value is the same. */
    void ForceValueChange(T newValue) {
        value_ = newValue;
        onValueChanged_.Notify(newValue);
    }
    operator const T&() const { return value_; }
    SubscribableValue& operator=(T newValue) {
        SetValue(std::move(newValue));
        return *this;
    }

    [[nodiscard]] Connection Subscribe(std::function<void(const T&)> subscriber) {
        return onValueChanged_.Subscribe(std::move(subscriber));
    }
    /** Calls this subscriber, and no other, with the value as it is. */
    [[nodiscard]] Connection SubscribeAndInvoke(std::function<void(const T&)> subscriber) {
        Connection connection = Subscribe(subscriber);
        subscriber(T(value_));
        return connection;
    }

  private:
    T value_{};
    Event<const T&> onValueChanged_;
};

/** What happened to a collection; with CollectionChanged comes a default element. */
enum class CollectionEvent { CollectionChanged = 0, ElementAdded = 1, ElementRemoved = 2, ElementChanged = 3 };

/**
 * A list that tells its subscribers of every change, after it was made, even when nothing is different. A bad index
 * throws std::out_of_range, changes nothing and tells nobody.
 */
template <class T>
class SubscribableList {
  public:
    using Subscriber = std::function<void(CollectionEvent, const T&)>;
    [[nodiscard]] Connection Subscribe(Subscriber subscriber) {
        return onListChanged_.Subscribe(std::move(subscriber));
    }

    int Count() const { return static_cast<int>(innerList_.size()); }
    const T& operator[](int index) const { return innerList_.at(index); }
    auto begin() const { return innerList_.begin(); }
    auto end() const { return innerList_.end(); }
    const std::vector<T>& ToList() const { return innerList_; }
    /** -1 when absent. */
    int IndexOf(const T& item) const {
        const auto found = std::find(begin(), end(), item);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void Insert(int index, T item) {
        Check(index, Count() + 1);
        innerList_.insert(innerList_.begin() + index, item);
        onListChanged_.Notify(CollectionEvent::ElementAdded, item);
    }
    void Set(int index, T value) {
        innerList_.at(index) = value;
        onListChanged_.Notify(CollectionEvent::ElementChanged, value);
    }
    bool Remove(const T& item) {
        const int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        Check(index, Count());
        const T removed = innerList_[index];
        innerList_.erase(innerList_.begin() + index);
        onListChanged_.Notify(CollectionEvent::ElementRemoved, removed);
    }
    void AddRange(const std::vector<T>& elements) { InsertRange(Count(), elements); }
    void InsertRange(int index, const std::vector<T>& elements) {
        Check(index, Count() + 1);
        const std::vector<T> added = elements;
        innerList_.insert(innerList_.begin() + index, added.begin(), added.end());
        Changed();
    }
    void RemoveRange(int index, int count) {
        Check(index, Count() + 1);
        Check(count, Count() - index + 1);
        innerList_.erase(innerList_.begin() + index, innerList_.begin() + index + count);
        Changed();
    }
    void Clear() { Overwrite({}); }
    /** Subscribers never see the list empty in between. */
    void Overwrite(std::vector<T> elements) {
        innerList_ = std::move(elements);
        Changed();
    }
    void Reverse() {
        std::reverse(innerList_.begin(), innerList_.end());
        Changed();
    }
    template <class Less = std::less<T>>
    void Sort(Less less = {}) {
        std::sort(innerList_.begin(), innerList_.end(), less);
        Changed();
    }

  private:
    static void Check(int index, int end) {
        if (index < 0 || index >= end) throw std::out_of_range("The list has no place " + std::to_string(index));
    }
    void Changed() { onListChanged_.Notify(CollectionEvent::CollectionChanged, T()); }

    std::vector<T> innerList_;
    Event<CollectionEvent, const T&> onListChanged_;
};

/** A dictionary that keeps the order of its keys, and tells its subscribers of every change as the list does. */
template <class TKey, class TValue>
class SubscribableDictionary {
  public:
    using Inner = OrderedMap<TKey, TValue>;
    using Lookup = typename Inner::Lookup;
    using Subscriber = std::function<void(CollectionEvent, const TKey&, const TValue&)>;
    [[nodiscard]] Connection Subscribe(Subscriber subscriber) {
        return onDictionaryChanged_.Subscribe(std::move(subscriber));
    }

    int Count() const { return static_cast<int>(inner_.Count()); }
    /** Throws std::out_of_range when the key is missing. */
    const TValue& operator[](const Lookup& key) const { return inner_.At(key); }
    /** Null when the key is missing. */
    const TValue* Find(const Lookup& key) const { return inner_.Find(key); }
    bool ContainsKey(const Lookup& key) const { return inner_.Contains(key); }
    auto begin() const { return inner_.begin(); }
    auto end() const { return inner_.end(); }
    const Inner& ToDictionary() const { return inner_; }

    void Add(const TKey& key, TValue value) {
        if (!TryAdd(key, std::move(value))) throw std::invalid_argument("The dictionary already holds this key");
    }
    bool TryAdd(const TKey& key, TValue value) {
        if (inner_.Contains(key)) return false;
        inner_.Set(key, value);
        onDictionaryChanged_.Notify(CollectionEvent::ElementAdded, key, value);
        return true;
    }
    /** Adds or replaces, and reports CollectionChanged with the pair. */
    void Set(const TKey& key, TValue value) {
        inner_.Set(key, value);
        onDictionaryChanged_.Notify(CollectionEvent::CollectionChanged, key, value);
    }
    bool Remove(const TKey& key) {
        const TValue* const found = inner_.Find(key);
        if (!found) return false;
        const TKey removedKey = key;
        const TValue removed = *found;
        inner_.Remove(key);
        onDictionaryChanged_.Notify(CollectionEvent::ElementRemoved, removedKey, removed);
        return true;
    }
    void Clear() { Overwrite({}); }
    void Overwrite(Inner elements) {
        inner_ = std::move(elements);
        onDictionaryChanged_.Notify(CollectionEvent::CollectionChanged, TKey(), TValue());
    }

  private:
    Inner inner_;
    Event<CollectionEvent, const TKey&, const TValue&> onDictionaryChanged_;
};

/**
 * For members that files hold as {"Value": ...}. A plain SubscribableValue is written as the bare value, and read into
 * the observable that is there, so that subscribers stay and hear of a difference.
 */
template <class T>
class BoxedSubscribableValue : public SubscribableValue<T> {
  public:
    using SubscribableValue<T>::SubscribableValue;
    using SubscribableValue<T>::operator=;
};

}  // namespace game

namespace engine {

template <class T>
struct JsonForm<game::SubscribableValue<T>> {
    static void Read(const json::value& from, game::SubscribableValue<T>& into) {
        // 1 and 1.0 are different kinds of numbers here. What is no number at all is written as null.
        if (std::is_floating_point_v<T> && from.is_null()) return;
        if (std::is_floating_point_v<T> && !from.is_double()) detail::FailJson("a number with a fraction", from);
        if (std::is_integral_v<T> && from.is_double()) detail::FailJson("a number without a fraction", from);
        constexpr bool canBeNull =
            std::is_same_v<T, std::string> || std::is_same_v<T, json::value> || detail::isOptional<T>;
        if (!canBeNull && from.is_null()) detail::FailJson("a value", from);
        into.SetValue(FromJson<T>(from));
    }
    static void Write(JsonWriter& writer, const game::SubscribableValue<T>& value) { WriteJson(writer, value.Value()); }
};

template <class T>
struct JsonForm<game::BoxedSubscribableValue<T>> {
    static void Read(const json::value& from, game::BoxedSubscribableValue<T>& into) {
        if (!from.is_object()) detail::FailJson("an object with a Value", from);
        if (const auto* value = from.get_object().if_contains("Value")) into.SetValue(FromJson<T>(*value));
    }
    static void Write(JsonWriter& writer, const game::BoxedSubscribableValue<T>& value) {
        writer.BeginObject();
        writer.Key("Value");
        WriteJson(writer, value.Value());
        writer.EndObject();
    }
};

}  // namespace engine
