#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Cancellation.h"
#include "engine/core/Json.h"
#include "engine/core/Ref.h"

namespace engine {

class SceneObject;
struct ComponentType;

/**
 * Behaviour of a scene object. Derive from this, override the hooks you need, list the fields that a template may set,
 * and register the class in its .cpp:
 *
 *     class Spinner : public Component {
 *       public:
 *         float Speed = 90;
 *         void OnUpdate() override;
 *     };
 *     BOOST_DESCRIBE_STRUCT(Spinner, (Component), (Speed))
 *
 *     REGISTER_COMPONENT(Spinner)
 *
 * Hooks that a class does not override cost nothing. A hook that throws is logged, and the frame goes on.
 */
class Component : public Mortal, public std::enable_shared_from_this<Component> {
  public:
    ~Component() override;

    /** Once, at the first activation, inside the call that created or activated the object: children before parents. */
    virtual void OnCreate() {}
    /** Each time that object and component are both switched on; at first after all OnCreate of the same creation. */
    virtual void OnEnable() {}
    /** Once, before the first OnUpdate, with everything created in place. */
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    /** Every Time::FixedDelta of game time: none, one or several in a frame. */
    virtual void OnFixedUpdate() {}
    /** When everything has moved, before layout and drawing. */
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    /** At the end of the frame in which destruction was asked for; references still read. Not without OnCreate. */
    virtual void OnDestroy() {}

    /** One of its Fields got another value; also while a template is read, before everything is in place. */
    virtual void OnFieldChange() {}
    /** Its object, or one above, came under another parent: at first before OnCreate, and parents before children. */
    virtual void OnParentChange() {}
    /** Its object was moved, turned or scaled. */
    virtual void OnPlaceChange() {}
    /** A child of its object came, went, changed places or was switched on or off. */
    virtual void OnChildrenChange() {}

    /** The whole application goes to the background or comes back. */
    virtual void OnPause(bool) {}
    virtual void OnQuit() {}

    /** Where it sits. After destruction this is an empty object on which nothing has an effect. */
    SceneObject& Object() const { return *object_; }
    const ComponentType& Type() const { return *type_; }

    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    /** Enabled, and its object is active in the scene. */
    bool IsRunning() const { return running_; }

    /** At the end of this frame, without its object. */
    void Destroy();
    /** Cancelled when this is destroyed: for waits that make no sense without it. */
    CancellationToken Lifetime();

  private:
    friend class World;
    friend class SceneObject;
    std::shared_ptr<SceneObject> object_;
    const ComponentType* type_ = nullptr;
    std::unique_ptr<CancellationSource> lifetime_;
    bool enabled_ = true;
    bool created_ = false;
    bool running_ = false;
    bool started_ = false;
    bool listed_ = false;
    bool doomed_ = false;
};
BOOST_DESCRIBE_STRUCT(Component, (), ())

/** A reference that templates have to set: an object without it is not made, and the error says what is missing. */
template <class T>
class Required : public Ref<T> {
  public:
    using Ref<T>::Ref;
    Required() = default;
    Required(const Ref<T>& other) : Ref<T>(other) {}
};

/** What the engine knows of a class of components. */
struct ComponentType {
    enum Hook { Update, FixedUpdate, LateUpdate, HookCount };

    std::string_view Name;
    /** Lower ones are created and updated first, over the whole scene. */
    int Order = 0;
    bool Has[HookCount] = {};
    std::shared_ptr<Component> (*Make)() = nullptr;
    /** JsonError when there is no such field or the value does not fit. */
    void (*ReadField)(Component&, std::string_view name, const json::value& value) = nullptr;
    /** The names of its references that are none, or only of the required ones. */
    std::vector<std::string_view> (*Missing)(const Component&, bool requiredOnly) = nullptr;
    /** Calls a described member function without parameters; false when there is none of that name. */
    bool (*Call)(Component&, std::string_view name) = nullptr;

    static const ComponentType* Find(std::string_view name);
    template <class T>
    static ComponentType& Of();
    static void Register(ComponentType& type, std::string_view name, int order);
};

/** In the class's .cpp, inside its namespace. A second argument is its execution order. */
#define REGISTER_COMPONENT(Class, ...)                                                                                 \
    static const bool Class##IsRegistered =                                                                            \
        (::engine::ComponentType::Register(::engine::ComponentType::Of<Class>(), #Class, 0 __VA_OPT__(+) __VA_ARGS__), \
         true);

// ---------------------------------------------------------------------------------------------------------------------

namespace detail {

template <class T>
void ReadComponentField(Component& component, std::string_view name, const json::value& value) {
    if constexpr (Described<T>) {
        if (const auto* const field = FindMember(readersOf<T>, name)) {
            return ReadMember(*field, value, &static_cast<T&>(component));
        }
    }
    throw JsonError("there is no field \"" + std::string(name) + "\"");
}

template <class T>
constexpr bool isReference = false;
template <class T>
constexpr bool isReference<Ref<T>> = true;
template <class T>
constexpr bool isRequired = false;
template <class T>
constexpr bool isRequired<Required<T>> = true;

template <class T>
std::vector<std::string_view> MissingReferences(const Component& component, bool requiredOnly) {
    std::vector<std::string_view> missing;
    if constexpr (Described<T>) {
        boost::mp11::mp_for_each<MembersOf<T>>([&](auto member) {
            const auto& value = static_cast<const T&>(component).*member.pointer;
            using Value = std::remove_cvref_t<decltype(value)>;
            if constexpr (isReference<Value> || isRequired<Value>) {
                if (!value && (isRequired<Value> || !requiredOnly)) missing.push_back(member.name);
            }
        });
    }
    return missing;
}

template <class T>
bool CallComponent(Component& component, std::string_view name) {
    using namespace boost::describe;
    bool found = false;
    if constexpr (Described<T>) {
        boost::mp11::mp_for_each<describe_members<T, mod_public | mod_function | mod_inherited>>([&](auto member) {
            if constexpr (std::is_invocable_v<decltype(member.pointer), T&>) {
                if (found || name != member.name) return;
                found = true;
                (static_cast<T&>(component).*member.pointer)();
            }
        });
    }
    return found;
}

}  // namespace detail

template <class T>
ComponentType& ComponentType::Of() {
    using Base = void (Component::*)();
    static ComponentType type{
        .Name = {},
        .Order = 0,
        .Has = {!std::is_same_v<decltype(&T::OnUpdate), Base>, !std::is_same_v<decltype(&T::OnFixedUpdate), Base>,
                !std::is_same_v<decltype(&T::OnLateUpdate), Base>},
        .Make = []() -> std::shared_ptr<Component> { return std::make_shared<T>(); },
        .ReadField = &detail::ReadComponentField<T>,
        .Missing = &detail::MissingReferences<T>,
        .Call = &detail::CallComponent<T>,
    };
    return type;
}

}  // namespace engine
