#pragma once
#include "framework/services/Modules.h"

namespace game {

/** Names for what stitches of the story need, and for how long it stays. Files use them. */
struct DependenciesConstants {
    static constexpr auto MUSIC_TYPE = "MUSIC", SFX_TYPE = "SFX", EMOJI_TYPE = "EMOJI", TUTORIAL_TYPE = "TUTORIAL",
                          TUTORIAL_LOCALIZED_TYPE = "TUTORIAL_LOCALIZED", TEXTURE_TYPE = "TEXTURE", ITEM_TYPE = "ITEM",
                          LOCATION_TYPE = "LOCATION", CHARACTER_TYPE = "CHARACTER", OUTFIT_TYPE = "OUTFIT",
                          OUTFIT_SET_BY_TAG_TYPE = "OUTFIT_SET_BY_TAGS", AVATAR_CREATOR_TYPE = "AVATAR_CREATOR",
                          AVATAR_OBJECT_TYPE = "AVATAR";
    static constexpr auto SCOPE_CONTEXT = "CONTEXT", SCOPE_PERSISTENT = "PERSISTENT",
                          SCOPE_QUEUEABLE_PERSISTENT = "QUEUEABLE_PERSISTENT";
    static constexpr auto HOME_CONTEXT_NAME = "HOME", END_CONTEXT_NAME = "END", INIT_CONTEXT_NAME = "INIT";
};

/**
 * Keeps in memory what the story needs now and next. A context is a stitch, or HOME, END or INIT: becoming current, it
 * brings its content and that of the stitches that can follow, and whatever no context needs any more leaves, unless it
 * is in use or marked as persistent.
 */
class IDependenciesManager {
  public:
    virtual ~IDependenciesManager() = default;

    /** Learns the stitches of the player's season, if it has a story of its own and they are not known yet. */
    virtual Task<> LearnSeason(CancellationToken token = {}) = 0;
    /** Whether there is such a context, as far as seasons are learned. */
    virtual bool Knows(const std::string& contextName) const = 0;
    /** Empty when there is none. */
    virtual std::string CurrentContextName() const = 0;
    /**
     * The context is current when this returns; the task ends when its content is there. With `reloadContext`, a
     * context that is current already is looked through again.
     */
    virtual Task<> ChangeCurrentContextAsync(std::string contextName, bool reloadContext,
                                             CancellationToken token = {}) = 0;
    /** Changes the context without waiting for its content. */
    void ChangeCurrentContext(std::string contextName, bool reloadContext, CancellationToken token = {}) {
        ChangeCurrentContextAsync(std::move(contextName), reloadContext, std::move(token)).Forget();
    }
    /** How much is there of what can be seen in the current context, from 0 to 1. */
    virtual float LoadedPart() const = 0;
    virtual void UnloadPreloadedStitches(bool includeCurrentStitch) = 0;
    /** Unloads what was still in use when its context left, and is free by now. */
    virtual void UnloadLeftovers() = 0;

    /** Keeps the asset, whatever the context, until it is removed. */
    virtual void MarkDependencyAsPersistent(const std::string& trn, const std::string& type) = 0;
    virtual void RemovePersistentAsset(const std::string& trn) = 0;
    virtual void RemoveAllPersistentDependencies() = 0;
    virtual bool IsPersistentDependency(const std::string& trn) const = 0;
    /** Keeps the asset among the last few of its type. False when it is there already, or matters less than these. */
    virtual bool TryToMarkDependencyAsQueueablePersistent(const std::string& trn, const std::string& type) = 0;
    virtual void RemoveAllQueueablePersistentDependencies() = 0;
    virtual bool IsQueueablePersistentDependency(const std::string& trn) const = 0;

    virtual bool DependencyIsLoaded(const std::string& trn, const std::string& type) const = 0;
    virtual bool DependencyIsInUse(const std::string& trn, const std::string& type) const = 0;
    virtual bool DependencyIsPreloading(const std::string& trn) const = 0;

    /** How many steps of the story ahead are loaded, and whether anything is loaded ahead at all. */
    virtual int NumberOfNextContextDeep() const = 0;
    virtual void SetNumberOfNextContentDeep(int numberOfNextContextDeep) = 0;
    virtual bool PreloadIsActive() const = 0;
    virtual void SetPreloadIsActive(bool isActive) = 0;
};

}  // namespace game
