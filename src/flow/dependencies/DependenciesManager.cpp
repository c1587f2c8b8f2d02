/*
 * Decides which pictures, avatars and sounds are in memory while the player moves between
 * contexts: the stitches of the story and three fixed ones. A change of context loads the new one,
 * lines up those that can follow it and unloads those left behind, except for what the remaining
 * ones share. Loading runs through Load, Preload and Bring. Unloading ends in UnloadDependency,
 * which spares the persistent and queueable lists and puts off what is still in use. LearnSeason
 * has to run before a stitch can be entered, and Start enters the first fixed context.
 */
#include "flow/dependencies/DependenciesManager.h"

#include <algorithm>

#include "content/data/ContentModule.h"
#include "content/data/DataManager.h"
#include "content/records/AudioConfig.h"
#include "content/records/Season.h"
#include "engine/draw/Texture.h"
#include "engine/sound/AudioClip.h"
#include "flow/loading/LoadingScreen.h"
#include "framework/models/Store.h"
#include "stage/places/ILocationControllersManager.h"
#include "stage/places/SoftPicture.h"
#include "state/flow/LoadingModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"

namespace game {
namespace {

using Constants = DependenciesConstants;
constexpr auto CHANNEL = DebugChannels::APP_LIFE_CYCLE;

// Sounds are told apart because they are loaded after the rest of their context and do not count
// in LoadedPart.
bool IsSound(const std::string& type) { return type == Constants::MUSIC_TYPE || type == Constants::SFX_TYPE; }
bool IsAvatar(const std::string& type) { return type == Constants::AVATAR_OBJECT_TYPE; }
bool IsPlace(const std::string& type) { return type == Constants::LOCATION_TYPE; }
/** TRN of the sound that belongs to the place on stage; empty for none. */
std::string PlaceSound() {
    // The service may be missing, so it is looked up with Find and checked; no service and no
    // place both give an empty TRN.
    const auto places = Locator::Find<ILocationControllersManager>();
    const auto place = places ? places->CurrentLocationController() : Ref<ILocationController>();
    return place ? place->Location()->SoundTRN : std::string();
}

/** The TRN under which the asset manager keeps it. */
std::string LoadedAs(const std::string& trn, const std::string& type) { return IsPlace(type) ? SoftTRN(trn) : trn; }

OrderedMap<std::string, int> ListSizes(const DeviceTierService& device) {
    // Types that are not listed here, such as sound effects, have no size of their own; the
    // generic size goes to the queue separately.
    const auto& config = device.PerformanceConfigData();
    const bool isLow = device.DeviceTier() == DeviceTier::LowEnd;
    return {{Constants::LOCATION_TYPE,
             isLow ? config.LowEndPreloadQueueSizeLocations : config.HighEndPreloadQueueSizeLocations},
            {Constants::MUSIC_TYPE, isLow ? config.LowEndPreloadQueueSizeMusic : config.HighEndPreloadQueueSizeMusic},
            {Constants::EMOJI_TYPE, isLow ? config.LowEndPreloadQueueSizeEmoji : config.HighEndPreloadQueueSizeEmoji},
            {Constants::AVATAR_OBJECT_TYPE,
             isLow ? config.LowEndPreloadQueueSizeAvatars : config.HighEndPreloadQueueSizeAvatars}};
}

/** "data/dependencies.json", or for a season with a story of its own "data/dependencies-root-2.json". */
std::string FileOfSeason(const std::string& trn) {
    std::string path = DataFilePath<"InkDependenciesFilePath">();
    const auto* const season = Locator::Get<IDataManager>()->GetByType<Season>().Find(trn);
    // An InkTRN ending in ":root-2" inserts "-root-2" before the last dot of the path. Without a
    // colon, rfind gives npos, which plus one wraps to 0, so the whole TRN is inserted.
    if (season && !(*season)->InkTRN.empty())
        path.insert(path.rfind('.'), "-" + (*season)->InkTRN.substr((*season)->InkTRN.rfind(':') + 1));
    return path;
}

int ForTier(const DeviceTierService& device, int lowEnd, int highEnd) {
    return device.DeviceTier() == DeviceTier::LowEnd ? lowEnd : highEnd;
}

}  // namespace

DependenciesManager::DependenciesManager(const DeviceTierService& device)
    : assets_(Locator::Get<IAssetManager>()),
      avatars_(Locator::Get<IAvatarManager>()),
      queueable_(ForTier(device, device.PerformanceConfigData().LowEndPreloadQueueSizeGeneric,
                         device.PerformanceConfigData().HighEndPreloadQueueSizeGeneric),
                 ListSizes(device), [this](auto& trn, auto& type) { return ImportanceOf(trn, type); }),
      numberOfNextContextDeep_(ForTier(device, device.PerformanceConfigData().LowEndPreloadQueueSizeContent,
                                       device.PerformanceConfigData().HighEndPreloadQueueSizeContent)) {
    // The fixed contexts have no stitch, so Parse gives them no dependencies. What is loaded
    // during them is held in OtherLoaded.
    for (const char* const name :
         {Constants::INIT_CONTEXT_NAME, Constants::HOME_CONTEXT_NAME, Constants::END_CONTEXT_NAME}) {
        contexts_.Set(name, std::make_shared<Context>(Context{.Name = name}));
    }
    // What drops out of one list still passes the checks of UnloadDependency, so it stays if the
    // other list holds it or it is in use.
    const auto unload = [this](const std::string& trn, const std::string& type) { UnloadDependency(trn, type); };
    connections_ += persistent_.OnDependencyRemoved.Subscribe(unload);
    connections_ += queueable_.OnDependencyRemoved.Subscribe(unload);
}

Task<> DependenciesManager::LearnSeason(CancellationToken token) {
    // A season's first step begins in the story of the one before.
    std::vector<std::string> seasons{Model<ProgressModel>().CurrentSeasonTrn};
    // The earlier season goes first, so story_ ends up as the current season's if both files load.
    // For a stitch name that occurs in both stories, the context made first is kept.
    if (const std::string before = Model<GameStateModel>().StorySeasonTRN; !before.empty())
        seasons.insert(seasons.begin(), before);
    for (const std::string& season : seasons) {
        const std::string path = FileOfSeason(season);
        // Seasons without a story of their own share one path, which is then read just once.
        if (stories_.contains(path)) continue;
        const auto loading = LoadDataFile<InkDependencies>(path, token);
        co_await loading.End();
        if (token.IsCancelled()) co_return;
        if (loading.Failed()) continue;
        // Contexts point straight at the stitches inside this story, so stories_ has to keep it
        // for as long as they exist.
        story_ = stories_[path] = loading.Result();
        for (const auto& [name, stitch] : story_->StitchesInfo) {
            if (!contexts_.Contains(name))
                contexts_.Set(name, std::make_shared<Context>(Context{.Name = name, .Stitch = &stitch}));
        }
    }
}

void DependenciesManager::Start() {
    const auto file = [this](const LoadedAssetData& loaded) {
        if (!loaded.AssetData) return;
        const auto& [trn, type] = std::pair(loaded.AssetData->TRN, ParseToDependencyType(loaded.AssetData->Type));
        // An asset loaded under its soft TRN is a place's picture, whatever type its data gives,
        // and must be filed as one so that LoadedAs finds it again when it is unloaded.
        AddToCurrentContext(trn, loaded.TRN == SoftTRN(trn) ? Constants::LOCATION_TYPE : type,
                            Constants::SCOPE_CONTEXT);
    };
    // Must come before the loop: AddToCurrentContext drops everything while there is no current
    // context, and those assets would then not be unloaded with it.
    ChangeCurrentContext(Constants::INIT_CONTEXT_NAME, false);
    for (const auto& [trn, loaded] : assets_->GetLoadedAssetsInMemory()) file(loaded);
    Debug::Log("Set loaded dependencies for the first context.", CHANNEL);

    connections_ += assets_->OnAssetLoaded.Subscribe([file](const LoadedAssetData& loaded, bool wasLazyLoaded) {
        if (wasLazyLoaded) file(loaded);
    });
    const auto fileAvatar = [this](const std::string& trn, bool isLazyLoad) {
        if (!isLazyLoad) return;
        // Filed in the context before it enters the queue, so that ImportanceOf already counts it
        // as part of the current context when the queue asks.
        AddToCurrentContext(trn, Constants::AVATAR_OBJECT_TYPE, Constants::SCOPE_QUEUEABLE_PERSISTENT);
        queueable_.Add(trn, Constants::AVATAR_OBJECT_TYPE);
    };
    connections_ += avatars_->OnAvatarInstantiated.Subscribe(
        [fileAvatar](const Avatar& avatar, bool isLazyLoad) { fileAvatar(avatar.TRN, isLazyLoad); });
    connections_ += avatars_->OnAvatarReactivated.Subscribe(
        [fileAvatar](const auto& avatar, bool isLazyLoad) { fileAvatar(avatar->Data().TRN, isLazyLoad); });
}

void DependenciesManager::Shutdown() {
    // Listening stops first, so that nothing is filed or unloaded through these events any more.
    // The flag then ends the waits in LoadLater and LoadSounds.
    connections_.Clear();
    preloadIsActive_ = false;
    // The map is emptied before cancelling, because a cancelled Preload erases its own entry and
    // would otherwise change the map under this loop.
    for (const auto& [trn, source] : std::exchange(preloads_, {})) source->Cancel();
    loaded_.clear();
}

// ---- Contexts

void DependenciesManager::AddNextContexts(const Context& context, int deep, std::vector<ContextPointer>& next) const {
    // Counts the steps ahead. In a chain A, B, C, D with a depth of 2 from A, B and C are added,
    // and the call for C ends here before reaching D.
    if (deep <= 0) return;
    std::vector<std::string> names;
    if (context.Stitch) {
        names = context.Stitch->NextStitches;
    } else if (context.Name == Constants::HOME_CONTEXT_NAME) {
        // The way from the menu leads back to where the player was.
        const std::string stitch = Model<GameStateModel>().CurrentStitch;
        if (!stitch.empty() && !Model<ProgressModel>().IsComingSoonContentReached) names = {stitch};
        // From the menu only the player's own stitch is prepared: its call gets a depth of 0, so
        // its followers wait until it is entered.
        deep = 1;
    }
    for (const auto& name : names) {
        const ContextPointer* const found = contexts_.Find(name);
        if (!found) {
            Debug::LogWarning(
                "Failed to load next context '" + name + "', skipping! This may result in extra asset loading!",
                CHANNEL);
        } else if (std::count(next.begin(), next.end(), *found) == 0) {
            // Added before going deeper, so that stitches leading back to each other do not go
            // round in circles.
            next.push_back(*found);
            AddNextContexts(**found, deep - 1, next);
        }
    }
}

bool DependenciesManager::IsLoaded(const ContextPointer& context) const {
    return std::count(loaded_.begin(), loaded_.end(), context) > 0;
}

// Entering the current context again does nothing unless reloadContext is set. An unknown or empty
// name is logged and leaves the current context as it is.
Task<> DependenciesManager::ChangeCurrentContextAsync(std::string contextName, bool reloadContext, CancellationToken) {
    if (contextName.empty()) {
        Debug::LogError("The context name provided is null or empty.", CHANNEL);
        co_return;
    }
    if (contextName == CurrentContextName()) {
        if (reloadContext) co_await RefreshCurrentContext();
        co_return;
    }
    const ContextPointer* const found = contexts_.Find(contextName);
    if (!found) {
        Debug::LogError("Could not get the context dependencies for the context name provided: " + contextName + ".",
                        CHANNEL);
        co_return;
    }
    current_ = *found;
    Debug::Log("New context dependencies defined: " + contextName, CHANNEL);

    std::vector<ContextPointer> next;
    AddNextContexts(*current_, numberOfNextContextDeep_, next);
    // The new and the following contexts are parsed before anything is unloaded. That puts them in
    // loaded_ with their dependencies known, so the loop below can tell what they share with those
    // that leave.
    const Task<> loading = Load(current_);
    for (const auto& context : next) {
        if (!IsLoaded(context)) LoadLater(context, loading).Forget();
    }

    std::vector<ContextPointer> leaving;
    std::unordered_set<std::string> kept;
    for (const auto& context : loaded_) {
        if (context != current_ && std::count(next.begin(), next.end(), context) == 0) {
            leaving.push_back(context);
            continue;
        }
        // If a leaving context holds P and Q and a remaining one holds Q, then Q is kept and only
        // P is unloaded. Assets filed while a context was current count as well.
        for (const auto& [trn, dependency] : context->Dependencies) kept.insert(trn);
        for (const auto& [trn, dependency] : context->OtherLoaded) kept.insert(trn);
    }
    // Sprites and materials that nobody needs would make their pictures look needed.
    assets_->UnloadUnusedAssets();
    for (const auto& context : leaving) Unload(context, kept);
    // Only the current context is waited for. The next ones are loaded afterwards.
    co_await loading;
    Debug::Log("Finish preloading of the current context", CHANNEL);
}

void DependenciesManager::Parse(const ContextPointer& context) {
    context->Dependencies = context->Stitch ? ParseDependencies(context->Stitch->Dependencies, DependencyUse::Memory)
                                            : ContextDependencies();
    Debug::Log(Format("[{0}] Dependencies to Preload: {1}", context->Name, context->Dependencies.Count()), CHANNEL);
    if (!IsLoaded(context)) loaded_.push_back(context);
}

Task<> DependenciesManager::Load(ContextPointer context) {
    Parse(context);
    std::vector<Task<>> preloads;
    // Runs over a copy, so the loop stays valid if the same context is parsed again meanwhile.
    // Preload takes its arguments by value for a similar reason: it outlives this copy.
    for (const auto& [trn, dependency] : ContextDependencies(context->Dependencies)) {
        if (!IsSound(dependency.Type)) preloads.push_back(Preload(trn, dependency));
    }
    // Covers pictures and avatars only. The sounds start after it and are not part of the returned
    // task, so a slow sound does not hold up a change of context.
    const Task<> loading = AwaitAll(std::move(preloads));
    LoadSounds(context, loading).Forget();
    return loading;
}

Task<> DependenciesManager::LoadSounds(ContextPointer context, Task<> before) {
    // End also returns when a picture has failed, so the sounds come regardless. By then the
    // context may have been left, hence the check below.
    co_await before.End();
    if (!preloadIsActive_ || !IsLoaded(context)) co_return;
    for (const auto& [trn, dependency] : ContextDependencies(context->Dependencies)) {
        if (IsSound(dependency.Type)) Preload(trn, dependency).Forget();
    }
}

float DependenciesManager::LoadedPart() const {
    if (!current_) return 1;
    int loaded = 0, all = 0;
    for (const auto& [trn, dependency] : current_->Dependencies) {
        if (IsSound(dependency.Type)) continue;
        loaded += DependencyIsLoaded(trn, dependency.Type);
        ++all;
    }
    // With 3 of 4 pictures in memory and two sounds still missing, this gives 0.75. A context with
    // nothing to count is complete, so a progress display does not wait for it.
    return all ? static_cast<float>(loaded) / all : 1;
}

Task<> DependenciesManager::LoadLater(ContextPointer context, Task<> before) {
    // Parsed at once, so that what it shares with contexts that leave is kept.
    Parse(context);
    co_await before.End();
    // Holds back the contexts ahead while the loading screen covers the game, so they do not
    // compete with the current one. The check for preloadIsActive_ lets the wait end at Shutdown.
    co_await WaitUntil(
        [this] { return !preloadIsActive_ || !LoadingScreen::IsOpen() || Model<LoadingModel>().IsClosing; });
    if (preloadIsActive_ && IsLoaded(context)) co_await Load(context);
}

void DependenciesManager::Unload(const ContextPointer& context, const std::unordered_set<std::string>& kept) {
    std::erase(loaded_, context);
    // Emptied before the loop, because UnloadDependency may file an asset in use back into the
    // current context, which can be this very one. That new entry has to survive.
    const ContextDependencies others = std::exchange(context->OtherLoaded, {});
    for (const auto& dependencies : {context->Dependencies, others}) {
        for (const auto& [trn, dependency] : dependencies) {
            if (!kept.contains(trn)) UnloadDependency(trn, dependency.Type);
        }
    }
    Debug::Log("[" + context->Name + "] Unloaded dependencies.", CHANNEL);
}

Task<> DependenciesManager::RefreshCurrentContext() {
    Debug::Log("Refreshing current context dependencies: " + CurrentContextName(), CHANNEL);
    std::vector<Task<>> loads;
    // Works on a copy, as Load may add to loaded_. Each context is read anew, and what it listed
    // before but no longer lists is unloaded.
    for (const auto& context : std::vector(loaded_)) {
        const ContextDependencies before = context->Dependencies;
        loads.push_back(Load(context));
        for (const auto& [trn, dependency] : before) {
            if (!context->Dependencies.Contains(trn)) UnloadDependency(trn, dependency.Type);
        }
    }
    assets_->UnloadUnusedAssets();
    co_await AwaitAll(std::move(loads));
    Debug::Log("Finish refreshing contexts dependencies", CHANNEL);
}

void DependenciesManager::UnloadPreloadedStitches(bool includeCurrentStitch) {
    std::unordered_set<std::string> kept;
    if (current_ && !includeCurrentStitch) {
        for (const auto& [trn, dependency] : current_->Dependencies) kept.insert(trn);
        for (const auto& [trn, dependency] : current_->OtherLoaded) kept.insert(trn);
    }
    // Unload erases from loaded_, so the loop needs its own copy. With includeCurrentStitch
    // nothing is kept for sharing, yet assets in use still stay, filed under the current context.
    const std::vector<ContextPointer> contexts = loaded_;
    for (auto context = contexts.rbegin(); context != contexts.rend(); ++context) {
        if (includeCurrentStitch || *context != current_) Unload(*context, kept);
    }
}

void DependenciesManager::UnloadLeftovers() {
    assets_->UnloadUnusedAssets();
    // Taken out first, since UnloadDependency puts back what is still in use; it then waits for
    // the next call.
    for (const auto& [trn, type] : std::exchange(leftovers_, {})) {
        const bool isWanted = std::any_of(loaded_.begin(), loaded_.end(), [&, &trn = trn](const auto& context) {
            return context->Dependencies.Contains(trn);
        });
        if (isWanted) continue;
        // Removed so that it no longer counts as part of the context. If it is still in use,
        // UnloadDependency files it again.
        if (current_) current_->OtherLoaded.Remove(trn);
        UnloadDependency(trn, type);
    }
}

// ---- Single dependencies

bool DependenciesManager::DependencyIsLoaded(const std::string& trn, const std::string& type) const {
    if (!IsAvatar(type)) return assets_->AssetIsLoadedInMemory(LoadedAs(trn, type));
    const auto avatar = avatars_->GetAvatar(trn);
    // A deactivated avatar counts as not loaded, so that Preload brings it back.
    return avatar && !avatar->IsDeactivated();
}

bool DependenciesManager::DependencyIsInUse(const std::string& trn, const std::string& type) const {
    if (IsAvatar(type)) {
        const auto avatar = avatars_->GetAvatar(trn);
        return avatar && avatar->AvatarSceneObject() && avatar->AvatarSceneObject()->IsActive() &&
               !avatar->IsDeactivated();
    }
    if (IsSound(type)) {
        // Only the current music and the sound of the place on stage count as heard. Both name a
        // record, so its clip has to be compared with the TRN.
        const std::string heard =
            type == Constants::MUSIC_TYPE ? Model<GameStateModel>().CurrentMusicTRN : PlaceSound();
        if (heard.empty()) return false;
        const auto config = Locator::Get<IDataManager>()->GetByTRN<AudioConfig>(heard);
        return config && config->ClipTRN == trn;
    }
    // The asset manager holds one reference, this function another: any more belong to who shows the picture.
    const LoadedAssetData* const loaded = assets_->GetLoadedAssetsInMemory().Find(LoadedAs(trn, type));
    const Ref<Texture> picture = loaded ? loaded->Asset.As<Texture>() : Ref<Texture>();
    // With exactly two references nobody shows the picture; a third means that somebody does.
    return picture && picture->RefCount() > 2;
}

Task<> DependenciesManager::Preload(std::string trn, ContextDependency dependency) {
    const std::string type = dependency.Type;
    if (!preloadIsActive_) co_return;
    // The lists are updated before the check for being loaded, so an asset already in memory gets
    // its protection too. If the queue refuses it, it is not loaded at all.
    if (dependency.Scope == Constants::SCOPE_PERSISTENT) {
        persistent_.Add(trn, type);
    } else if (dependency.Scope == Constants::SCOPE_QUEUEABLE_PERSISTENT && !queueable_.Add(trn, type)) {
        co_return;
    }
    if (DependencyIsLoaded(trn, type)) co_return;
    const auto source = std::make_shared<CancellationSource>();
    preloads_[trn] = source;
    const Task<> bringing = Bring(trn, type, source->Token());
    // End waits without passing on a failure, so the entry is removed in that case too; Result
    // reports it afterwards.
    co_await bringing.End();
    // A later preload may have replaced this one in the list.
    const auto current = preloads_.find(trn);
    if (current != preloads_.end() && current->second == source) preloads_.erase(current);
    // A failure does not matter when the asset is no longer wanted.
    if (!source->IsCancelled()) bringing.Result();
}

Task<> DependenciesManager::Bring(std::string trn, std::string type, CancellationToken token) {
    if (IsSound(type)) {
        co_await assets_->PreloadAsset<AudioClip>(trn, token);
    } else if (IsPlace(type)) {
        co_await SoftPicture(trn, token, false);
    } else if (!IsAvatar(type)) {
        co_await assets_->PreloadAsset<Texture>(trn, token);
    } else {
        const auto place = co_await avatarPlaces_.Enter(token);
        // Checked again, because another preload may have brought the same avatar while this one
        // waited for its place.
        if (!DependencyIsLoaded(trn, type)) co_await avatars_->PreloadAvatar(trn, token, false, false);
    }
}

void DependenciesManager::UnloadDependency(const std::string& trn, const std::string& type) {
    if (type.empty() || persistent_.Contains(trn) || queueable_.Contains(trn)) return;
    if (DependencyIsInUse(trn, type)) {
        leftovers_.Set(trn, type);
        return AddToCurrentContext(trn, type, Constants::SCOPE_CONTEXT);
    }
    // An asset still on its way is not loaded yet, so its preload has to be cancelled before the
    // check below returns.
    if (const auto preload = preloads_.find(trn); preload != preloads_.end()) preload->second->Cancel();
    if (!DependencyIsLoaded(trn, type)) return;
    IsAvatar(type) ? avatars_->DeactivateAvatar(trn) : assets_->UnloadAsset(LoadedAs(trn, type));
}

void DependenciesManager::AddToCurrentContext(const std::string& trn, const std::string& type,
                                              const std::string& scope) {
    // The first entry wins: filing a TRN again changes neither its type nor its scope.
    if (current_ && !type.empty() && !current_->OtherLoaded.Contains(trn))
        current_->OtherLoaded.Set(trn, {type, scope});
}

int DependenciesManager::ImportanceOf(const std::string& trn, const std::string& type) const {
    // Being in use is asked first, so an asset that is both in use and in the context gets the
    // importance for use.
    if (DependencyIsInUse(trn, type)) return QueueablePersistentDependencies::IMPORTANCE_FOR_BEING_USED;
    const bool isInContext = current_ && (current_->Dependencies.Contains(trn) || current_->OtherLoaded.Contains(trn));
    return isInContext ? QueueablePersistentDependencies::IMPORTANCE_FOR_BEING_PART_OF_CURRENT_CONTEXT : 0;
}

// ---- Modules

class DependenciesManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    // Stays null if Init was cancelled while the stories loaded; Shutdown then has nothing to
    // unregister.
    std::shared_ptr<DependenciesManager> manager_;
};
REGISTER_COMPONENT(DependenciesManagerInitializer)

Task<> DependenciesManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto manager = std::make_shared<DependenciesManager>(*Locator::Get<DeviceTierService>());
    co_await manager->LearnSeason(token);
    if (token.IsCancelled()) co_return;
    manager_ = manager;

    const auto data = Locator::Get<IDataManager>();
    for (const auto& [trn, skeleton] : data->GetByType<SpineAsset>()) {
        for (const auto& texture : skeleton->TextureTRNs) {
            manager_->MarkDependencyAsPersistent(texture, Constants::TEXTURE_TYPE);
        }
    }
    const auto tap = data->GetByTRN<AudioConfig>(Locator::Get<AudioTRNConfig>()->GenericButtonTapSfxTRN);
    if (tap) manager_->MarkDependencyAsPersistent(tap->ClipTRN, Constants::SFX_TYPE);

    // Runs before the registration below, so whoever gets the manager from the Locator finds the
    // first context already entered.
    manager_->Start();
    // The asset itself: a copy of a long story is large.
    Locator::Register(manager_->Story() ? std::const_pointer_cast<InkDependencies>(manager_->Story())
                                        : std::make_shared<InkDependencies>());
    Locator::Register<IDependenciesManager>(manager_);
}

void DependenciesManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    if (!manager_) return;
    std::exchange(manager_, nullptr)->Shutdown();
    Locator::Unregister<InkDependencies>();
    Locator::Unregister<IDependenciesManager>();
}

}  // namespace game
