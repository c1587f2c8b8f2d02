#pragma once

#include <boost/core/demangle.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/** Keeps services by the type, and if given the tag, under which they were registered. */
class IServiceLocator {
  public:
    struct Key {
        std::optional<std::string> Tag;
        std::type_index Type;
        auto operator<=>(const Key&) const = default;
        /** As messages name it. */
        std::string TypeName() const { return boost::core::demangle(Type.name()); }
    };

    virtual ~IServiceLocator() = default;
    virtual void Register(const Key& key, std::shared_ptr<void> service) = 0;
    virtual void Unregister(const Key& key) = 0;
    virtual std::shared_ptr<void> Get(const Key& key) const = 0;
    virtual std::vector<std::shared_ptr<void>> GetAll(std::type_index type) const = 0;
    virtual void Clear() = 0;
};

class BasicLocator : public IServiceLocator {
  public:
    void Register(const Key& key, std::shared_ptr<void> service) override;
    void Unregister(const Key& key) override;
    std::shared_ptr<void> Get(const Key& key) const override;
    std::vector<std::shared_ptr<void>> GetAll(std::type_index type) const override;
    void Clear() override;

  private:
    std::map<std::type_index, std::shared_ptr<void>> services_;
    /** In the order of registration. */
    std::vector<std::pair<Key, std::shared_ptr<void>>> taggedServices_;
};

/**
 * The registry through which everything finds its services. A service is found only under exactly the type, as a rule
 * an interface, and the tag that it was registered with. What is missing or doubled throws std::runtime_error.
 */
class Locator {
  public:
    template <class T>
    static void Register(std::shared_ptr<T> service) {
        Backend().Register({{}, typeid(T)}, std::move(service));
    }
    template <class T>
    static void Register(std::shared_ptr<T> service, std::string tag) {
        Backend().Register({std::move(tag), typeid(T)}, std::move(service));
    }
    /** For components, which register themselves. */
    template <class T, class Self>
    requires std::derived_from<Self, Component>
    static void Register(Self* component) { Register<T>(Share<T>(component)); }
    template <class T, class Self>
    requires std::derived_from<Self, Component>
    static void Register(Self* component, std::string tag) { Register<T>(Share<T>(component), std::move(tag)); }
    template <class T, class S>
    requires(!std::derived_from<S, Component>) static void Register() { Register<T>(std::make_shared<S>()); }
    template <class T, class S>
    requires(!std::derived_from<S, Component>) static void Register(std::string tag) {
        Register<T>(std::make_shared<S>(), std::move(tag));
    }

    template <class T>
    static void Unregister() {
        Backend().Unregister({{}, typeid(T)});
    }
    template <class T>
    static void Unregister(std::string tag) {
        Backend().Unregister({std::move(tag), typeid(T)});
    }

    /** Whoever keeps the result can go on using it after it was unregistered. */
    template <class T>
    static std::shared_ptr<T> Get() {
        return std::static_pointer_cast<T>(GetService(typeid(T)));
    }
    template <class T>
    static std::shared_ptr<T> Get(std::string tag) {
        return std::static_pointer_cast<T>(Backend().Get({std::move(tag), typeid(T)}));
    }
    /** None when it is not there, yet or any more. */
    template <class T>
    static std::shared_ptr<T> Find() {
        return std::static_pointer_cast<T>(FindService(typeid(T)));
    }
    /** The one without a tag first, then the others in the order of their registration. */
    template <class T>
    static std::vector<std::shared_ptr<T>> GetAll() {
        std::vector<std::shared_ptr<T>> all;
        for (auto& service : Backend().GetAll(typeid(T)))
            all.push_back(std::static_pointer_cast<T>(std::move(service)));
        return all;
    }
    static void Clear() { Backend().Clear(); }

    /** Replaces the registry; no service moves over from the one before. */
    static void SetLocatorService(std::shared_ptr<IServiceLocator> serviceLocator);

  private:
    static IServiceLocator& Backend();
    static std::shared_ptr<void> GetService(std::type_index type);
    static std::shared_ptr<void> FindService(std::type_index type);
    template <class T, class Self>
    static std::shared_ptr<T> Share(Self* component) {
        return component ? std::shared_ptr<T>(component->shared_from_this(), component) : nullptr;
    }
};

}  // namespace game
