#include "content/data/DataManager.h"

namespace game {

void IDataManager::LogNull(const char* what) {
    Debug::LogError("Could not " + std::string(what) + " the content data. The data piece is null.",
                    DebugChannels::RUNTIME_DATA);
}

IDataManager::Collection* DataManager::Find(std::type_index type) {
    const auto found = collections_.find(type);
    return found == collections_.end() ? nullptr : found->second.get();
}

// The old collection is destroyed here, and references that GetByType gave out end with it.
// Records that somebody still shares live on.
void DataManager::Store(std::type_index type, std::unique_ptr<Collection> collection) {
    auto& known = collections_[type];
    if (known) {
        Debug::Log(Format("The content dictionary by TRN of type {0} was replaced with new content", NameOf(type)),
                   DebugChannels::RUNTIME_DATA);
    }
    known = std::move(collection);
}

// The default record comes first, passed through the type's override if it has one, then the first
// record in the file's order. Having neither is an error that the caller turns into the fallback.
std::shared_ptr<void> DataManager::GetFirstOrDefaultData(std::type_index type, const std::string& identifier) {
    const Collection* const collection = Find(type);
    if (!collection) throw MissingCollectionError("There is no data collection for type " + NameOf(type));
    if (const auto defaultTRN = config_.DefaultTRNs.find(type); defaultTRN != config_.DefaultTRNs.end()) {
        const auto found = collection->Find(defaultTRN->second);
        const auto replaced = config_.DefaultBehaviourOverrides.find(type);
        // An override builds on the default record, so there has to be one.
        if (found && replaced != config_.DefaultBehaviourOverrides.end()) {
            return replaced->second(identifier, defaultTRN->second);
        }
        if (found) return found;
    }
    // This is also reached when a default TRN is set but the collection has no record under it.
    Debug::LogError(
        Format("There was no default TRN defined for type {0}. Returning FirstOrDefault instead", NameOf(type)),
        DebugChannels::RUNTIME_DATA);
    if (const auto first = collection->First()) return first;
    throw std::runtime_error("FirstOrDefault data was null for type " + NameOf(type));
}

// For a TRN "x" in an empty collection, the first step throws, the error is logged, and the type's
// fallback makes a record for "x"; without a fallback the answer is null. A type whose file was
// never loaded takes the same way through MissingCollectionError.
std::shared_ptr<void> DataManager::FindMissingDataSubstitute(std::type_index type, const std::string& identifier) {
    // This error is made only to be logged, not thrown.
    const std::runtime_error missing(
        Format("Data for TRN '{0}' was not present in the collection for type {1}", identifier, NameOf(type)));
    Debug::LogException(
        Format("Failed to load data for TRN '{0}'. Returning from default TRN for type {1}.", identifier, NameOf(type)),
        DebugChannels::RUNTIME_DATA, missing);
    try {
        return GetFirstOrDefaultData(type, identifier);
    } catch (const std::exception& error) {
        Debug::LogException(
            Format("Failed to load first or default data for type {0}. Returning fallback", NameOf(type)),
            DebugChannels::RUNTIME_DATA, error);
    }
    const auto fallback = config_.Fallbacks.find(type);
    if (fallback != config_.Fallbacks.end()) return fallback->second(identifier);
    Debug::LogError(Format("There is no fallback data registered for type {0}. Returning null.", NameOf(type)),
                    DebugChannels::RUNTIME_DATA);
    return nullptr;
}

}  // namespace game
