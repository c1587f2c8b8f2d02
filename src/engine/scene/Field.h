#pragma once

#include "engine/scene/Component.h"

namespace engine {

/**
 * A component's field that tells its component when it gets another value:
 *
 *     class Label : public Component {
 *       public:
 *         Field<std::string> Text{this};
 *         void OnFieldChange() override;
 *     };
 *     label->Text = "Hello";
 */
template <class T>
class Field {
  public:
    explicit Field(Component* owner, T value = {}) : value_(std::move(value)), owner_(owner) {}
    Field(const Field&) = delete;

    Field& operator=(T value) {
        if (value_ == value) return *this;
        value_ = std::move(value);
        owner_->OnFieldChange();
        return *this;
    }
    Field& operator=(const Field& other) { return *this = other.value_; }
    const T& Get() const { return value_; }
    operator const T&() const { return value_; }
    const T& operator*() const { return value_; }
    const T* operator->() const { return &value_; }
    friend bool operator==(const Field& a, const T& b) { return a.value_ == b; }

    /** Without telling: for the component itself. */
    void SetQuietly(T value) { value_ = std::move(value); }

  private:
    T value_;
    Component* owner_;
};

template <class T>
struct JsonForm<Field<T>> {
    static void Read(const json::value& from, Field<T>& into) {
        T value = into.Get();
        ReadJson(from, value);
        into = std::move(value);
    }
};

}  // namespace engine
