/*
 * Keeps services in two stores and serves the static Locator from whichever registry is set.
 * Untagged services lie in a map, one for each type; tagged ones lie in a vector, so that GetAll
 * can give them back in the order they came. Doubles and misses end in Fail, which names the type
 * and, if given, the tag.
 */
#include "framework/services/Locator.h"

#include <algorithm>

#include "engine/core/Format.h"

namespace game {
namespace {

[[noreturn]] void Fail(const char* untagged, const char* tagged, const IServiceLocator::Key& key) {
    throw std::runtime_error(key.Tag ? Format(tagged, key.TypeName(), *key.Tag) : Format(untagged, key.TypeName()));
}
[[noreturn]] void FailMissing(const IServiceLocator::Key& key) {
    Fail("There is no service of type {0} registered", "There is no service of type {0} with tag {1} registered", key);
}

// Made at first use, so it is ready even for a call during static initialization. The reference
// lets SetLocatorService replace the pointer itself.
auto& TheBackend() {
    static std::shared_ptr<IServiceLocator> backend = std::make_shared<BasicLocator>();
    return backend;
}

// Compares tag and type together. The result refers to the key and must not outlive it.
auto With(const IServiceLocator::Key& key) {
    return [&key](const auto& entry) { return entry.first == key; };
}

}  // namespace

void BasicLocator::Register(const Key& key, std::shared_ptr<void> service) {
    if (!service) throw std::runtime_error("Trying to register a null service");
    // The same tag may serve several types, as only the pair has to be unique.
    const bool isNew = key.Tag ? std::none_of(taggedServices_.begin(), taggedServices_.end(), With(key))
                               : !services_.contains(key.Type);
    if (!isNew) {
        Fail("A service of type {0} is already registered", "A service of type {0} with tag {1} is already registered",
             key);
    }
    if (key.Tag) {
        taggedServices_.emplace_back(key, std::move(service));
    } else {
        services_.emplace(key.Type, std::move(service));
    }
}

void BasicLocator::Unregister(const Key& key) {
    const size_t removed = key.Tag ? std::erase_if(taggedServices_, With(key)) : services_.erase(key.Type);
    if (removed == 0) FailMissing(key);
}

std::shared_ptr<void> BasicLocator::Get(const Key& key) const {
    // A tagged request never falls back to the untagged service, nor the other way round.
    if (key.Tag) {
        const auto found = std::find_if(taggedServices_.begin(), taggedServices_.end(), With(key));
        if (found != taggedServices_.end()) return found->second;
    } else if (const auto found = services_.find(key.Type); found != services_.end()) {
        return found->second;
    }
    FailMissing(key);
}

std::vector<std::shared_ptr<void>> BasicLocator::GetAll(std::type_index type) const {
    std::vector<std::shared_ptr<void>> all;
    if (const auto found = services_.find(type); found != services_.end()) all.push_back(found->second);
    for (const auto& [key, service] : taggedServices_) {
        if (key.Type == type) all.push_back(service);
    }
    return all;
}

void BasicLocator::Clear() {
    services_.clear();
    taggedServices_.clear();
}

IServiceLocator& Locator::Backend() {
    if (!TheBackend()) throw std::runtime_error("There is no service locator");
    return *TheBackend();
}

std::shared_ptr<void> Locator::GetService(std::type_index type) { return Backend().Get({{}, type}); }

// Goes by GetAll, so a miss gives null where Get would throw. With BasicLocator, a type that has
// only tagged services yields the earliest of them.
std::shared_ptr<void> Locator::FindService(std::type_index type) {
    const auto all = Backend().GetAll(type);
    return all.empty() ? nullptr : all.front();
}

void Locator::SetLocatorService(std::shared_ptr<IServiceLocator> serviceLocator) {
    TheBackend() = std::move(serviceLocator);
}

}  // namespace game
