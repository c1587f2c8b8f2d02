#pragma once

#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <memory>
#include <new>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Memory for many small things that are made one by one and dropped all at once.

namespace ink {

// Things side by side that somebody else keeps.
template <class T>
class Row {
  public:
    Row() = default;
    Row(const T* begin, const T* end) : begin_(begin), end_(end) {}
    Row(const std::vector<T>& items) : Row(items.data(), items.data() + items.size()) {}

    const T* begin() const { return begin_; }
    const T* end() const { return end_; }
    size_t size() const { return static_cast<size_t>(end_ - begin_); }
    bool empty() const { return begin_ == end_; }
    const T& operator[](size_t index) const { return begin_[index]; }
    const T& back() const { return end_[-1]; }

  private:
    const T* begin_ = nullptr;
    const T* end_ = nullptr;
};

// What lies in it is never destroyed, so it can own nothing.
class Arena {
  public:
    template <class T>
    T* Allocate(size_t count) {
        static_assert(std::is_trivially_copyable_v<T> && std::is_trivially_destructible_v<T>);
        constexpr size_t STEP = 8;  // so that everything lies where it may
        static_assert(alignof(T) <= STEP);
        const size_t size = (count * sizeof(T) + STEP - 1) / STEP * STEP;
        if (size > left_) AddBlock(size);
        left_ -= size;
        return reinterpret_cast<T*>(std::exchange(next_, next_ + size));
    }
    template <class T>
    const T* Keep(const T& item) {
        return new (Allocate<T>(1)) T(item);
    }
    template <class T>
    Row<T> Keep(Row<T> items) {
        T* const kept = Allocate<T>(items.size());
        return {kept, std::uninitialized_copy(items.begin(), items.end(), kept)};
    }
    template <class T>
    Row<T> Keep(std::initializer_list<T> items) {
        return Keep(Row<T>(items.begin(), items.end()));
    }
    std::string_view Keep(std::string_view text) {
        const Row<char> kept = Keep(Row<char>(text.data(), text.data() + text.size()));
        return {kept.begin(), kept.size()};
    }

  private:
    void AddBlock(size_t least) {
        constexpr size_t LARGEST = 1 << 20;
        left_ = std::max(nextSize_, least);
        nextSize_ = std::min(nextSize_ * 2, LARGEST);
        next_ = blocks_.emplace_back(new std::byte[left_]).get();
    }

    std::vector<std::unique_ptr<std::byte[]>> blocks_;
    std::byte* next_ = nullptr;
    size_t left_ = 0;
    size_t nextSize_ = 4096;
};

// A row whose length is not known yet.
template <class T>
class NewRow {
  public:
    explicit NewRow(Arena& arena) : arena_(arena) {}
    NewRow(const NewRow&) = delete;
    NewRow& operator=(const NewRow&) = delete;

    void Add(const T& item) {
        if (count_ == room_) Grow();
        new (items_ + count_++) T(item);
    }
    void RemoveLast() { --count_; }
    T& Last() { return items_[count_ - 1]; }
    bool IsEmpty() const { return count_ == 0; }
    size_t Count() const { return count_; }
    Row<T> Finish() const {
        const Row<T> items(items_, items_ + count_);
        return room_ > FEW ? items : arena_.Keep(items);
    }

  private:
    static constexpr size_t FEW = 4;  // as long as most, which need no second place in the arena

    void Grow() {
        room_ *= 2;
        T* const larger = arena_.Allocate<T>(room_);
        std::uninitialized_copy(items_, items_ + count_, larger);
        items_ = larger;
    }

    Arena& arena_;
    alignas(T) std::byte few_[FEW * sizeof(T)];
    T* items_ = reinterpret_cast<T*>(few_);
    size_t count_ = 0, room_ = FEW;
};

}  // namespace ink
