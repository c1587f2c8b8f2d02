#pragma once

#include <concepts>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace engine {

template <class T>
class Ref;

/**
 * What can be destroyed while others still refer to it: scene objects, components, textures, materials, sounds.
 * Main thread only.
 */
class Mortal {
  public:
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;
    virtual ~Mortal() { Die(); }

    bool IsAlive() const { return life_->Alive; }
    /** How many Refs point here. What nobody refers to can be released. */
    int RefCount() const { return life_->Refs - 1; }

  protected:
    Mortal() = default;
    /** From now on every Ref reads as none, though running tasks may keep the memory a while longer. */
    void Die() { life_->Alive = false; }

  private:
    template <class T>
    friend class Ref;
    struct Life {
        bool Alive = true;
        int Refs = 1;  // one is the target's own
        void Release() {
            if (--Refs == 0) delete this;
        }
    };
    struct Holder {
        Life* const Value = new Life;
        ~Holder() { Value->Release(); }
        Life* operator->() const { return Value; }
    };
    Holder life_;
};

/** Names the type: "There is no Label (any more) where one is needed". */
class DestroyedError : public std::logic_error {
  public:
    explicit DestroyedError(const char* function);
};

/**
 * A reference that reads as none once its target was destroyed. It keeps nothing alive. T may be an interface: then the
 * reference remembers which object stands behind it.
 */
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(U* target) : target_(target), life_(LifeOf(target)) { Retain(); }
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other)
        : target_(other.Get()), life_(target_ ? other.life_ : nullptr) {
        Retain();
    }
    Ref(const Ref& other) : target_(other.target_), life_(other.life_) { Retain(); }
    Ref(Ref&& other) noexcept
        : target_(std::exchange(other.target_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(target_, other.target_);
        std::swap(life_, other.life_);
        return *this;
    }
    ~Ref() {
        if (life_) life_->Release();
    }

    T* Get() const { return life_ && life_->Alive ? target_ : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    /** Throw DestroyedError when there is no target. */
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw DestroyedError(__PRETTY_FUNCTION__);
    }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

  private:
    template <class U>
    friend class Ref;
    template <class U>
    static Mortal::Life* LifeOf(U* target) {
        if (!target) return nullptr;
        if constexpr (std::derived_from<std::remove_const_t<U>, Mortal>) {
            return static_cast<const Mortal*>(target)->life_.Value;
        } else {
            return dynamic_cast<const Mortal&>(*target).life_.Value;
        }
    }
    void Retain() {
        if (life_) ++life_->Refs;
    }

    T* target_ = nullptr;
    Mortal::Life* life_ = nullptr;
};

template <class T>
Ref(T*) -> Ref<T>;

}  // namespace engine
