#pragma once
#include "avatar/IAvatarManager.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DeviceTier.h"
#include "engine/core/Loop.h"
#include "flow/dependencies/InkDependencies.h"
#include "flow/dependencies/PersistentDependencies.h"
#include "state/flow/IDependenciesManager.h"

namespace game {

class DependenciesManager : public IDependenciesManager, public std::enable_shared_from_this<DependenciesManager> {
  public:
    /** How far ahead content is loaded, and how much of it stays, follows the device. */
    explicit DependenciesManager(const DeviceTierService& device);
    /** Begins to follow what is loaded. What is in memory already will leave with the first context. */
    void Start();
    void Shutdown();

    Task<> LearnSeason(CancellationToken token) override;
    bool Knows(const std::string& contextName) const override { return contexts_.Contains(contextName); }
    /**
     * The story of the season that was learned last. Null without its file: then everything is loaded when it is
     * needed.
     */
    const std::shared_ptr<const InkDependencies>& Story() const { return story_; }
    std::string CurrentContextName() const override { return current_ ? current_->Name : std::string(); }
    Task<> ChangeCurrentContextAsync(std::string contextName, bool reloadContext, CancellationToken token) override;
    float LoadedPart() const override;
    void UnloadPreloadedStitches(bool includeCurrentStitch) override;
    void UnloadLeftovers() override;

    void MarkDependencyAsPersistent(const std::string& trn, const std::string& type) override {
        persistent_.Add(trn, type);
    }
    void RemovePersistentAsset(const std::string& trn) override { persistent_.Remove(trn); }
    void RemoveAllPersistentDependencies() override { persistent_.RemoveAll(); }
    bool IsPersistentDependency(const std::string& trn) const override { return persistent_.Contains(trn); }
    bool TryToMarkDependencyAsQueueablePersistent(const std::string& trn, const std::string& type) override {
        return queueable_.Add(trn, type);
    }
    void RemoveAllQueueablePersistentDependencies() override { queueable_.RemoveAll(); }
    bool IsQueueablePersistentDependency(const std::string& trn) const override { return queueable_.Contains(trn); }

    bool DependencyIsLoaded(const std::string& trn, const std::string& type) const override;
    bool DependencyIsInUse(const std::string& trn, const std::string& type) const override;
    bool DependencyIsPreloading(const std::string& trn) const override { return preloads_.contains(trn); }

    int NumberOfNextContextDeep() const override { return numberOfNextContextDeep_; }
    void SetNumberOfNextContentDeep(int numberOfNextContextDeep) override {
        numberOfNextContextDeep_ = numberOfNextContextDeep;
    }
    bool PreloadIsActive() const override { return preloadIsActive_; }
    void SetPreloadIsActive(bool isActive) override { preloadIsActive_ = isActive; }

  private:
    struct Context {
        std::string Name;
        const StitchInfo* Stitch = nullptr;
        /** What the context's stitch needs, as it was parsed last. */
        ContextDependencies Dependencies;
        /** What was loaded while this was the current context, and leaves with it. */
        ContextDependencies OtherLoaded;
    };
    using ContextPointer = std::shared_ptr<Context>;

    void AddNextContexts(const Context& context, int deep, std::vector<ContextPointer>& next) const;
    bool IsLoaded(const ContextPointer& context) const;
    void Parse(const ContextPointer& context);
    /** Parses what the context needs, and begins to load it. */
    Task<> Load(ContextPointer context);
    /**
     * Loads the context when the other task has ended and the player sees the game: until then the other has priority.
     */
    Task<> LoadLater(ContextPointer context, Task<> before);
    /** What is seen has priority, and nobody waits for what is heard. */
    Task<> LoadSounds(ContextPointer context, Task<> before);
    void Unload(const ContextPointer& context, const std::unordered_set<std::string>& kept);
    Task<> RefreshCurrentContext();

    Task<> Preload(std::string trn, ContextDependency dependency);
    Task<> Bring(std::string trn, std::string type, CancellationToken token);
    void UnloadDependency(const std::string& trn, const std::string& type);
    void AddToCurrentContext(const std::string& trn, const std::string& type, const std::string& scope);
    int ImportanceOf(const std::string& trn, const std::string& type) const;

    std::shared_ptr<const InkDependencies> story_;
    /** All stories that were learned, by file: contexts point into them. */
    std::map<std::string, std::shared_ptr<const InkDependencies>> stories_;
    const std::shared_ptr<IAssetManager> assets_;
    const std::shared_ptr<IAvatarManager> avatars_;
    OrderedMap<std::string, ContextPointer> contexts_;
    /** In the order in which they were loaded. */
    std::vector<ContextPointer> loaded_;
    ContextPointer current_;
    /** Types, by TRN, of what was loaded before the current context and belongs to it by now. */
    OrderedMap<std::string, std::string> leftovers_;
    PersistentDependencies persistent_;
    QueueablePersistentDependencies queueable_;
    /** Preloads under way, by TRN. */
    std::unordered_map<std::string, std::shared_ptr<CancellationSource>> preloads_;
    /** Many avatars at the same time leave nothing of the processor to what is needed sooner. */
    Semaphore avatarPlaces_{2};
    int numberOfNextContextDeep_;
    bool preloadIsActive_ = true;
    Connections connections_;
};

}  // namespace game
