#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/Debug.h"

namespace game {

/** assets/settings/ZephrinSettings.json. */
struct Settings {
    /** The template of the project context, and the tag under which it is registered. */
    std::string ProjectContextAssetName = "ProjectContext";
    /** Only these scenes start the framework. */
    std::vector<std::string> scenes;
    LogSettings logSettings;
};
BOOST_DESCRIBE_STRUCT(Settings, (), (ProjectContextAssetName, scenes, logSettings))

/** The content that a store delivers apart from the program. On a desktop it is always there. */
class AssetPacks {
  public:
    virtual ~AssetPacks() = default;
    virtual int Count() const { return 0; }
    virtual bool AreDownloaded() const { return true; }
    /** Ends when the download did, well or not. */
    virtual Task<> Download() { co_return; }
};

class ApplicationBootstrapper {
  public:
    /**
     * Called once the first scene is about to be created. Its work goes on by itself: it makes the project context,
     * which lives for the whole process, and initializes it. A failure reaches the engine's log.
     */
    static void StartApplication();
    /** Tells the reason, as the log has it. */
    static Event<const std::string&>& StartFailed();
    /** Why the last start failed; empty when it goes well. */
    static const std::string& StartFailure();
    /** Ends the project context, loads the first scene again and starts anew. */
    static void RelaunchApplication();

    /** Empty until the project context is being made. */
    static const std::string& ProjectContextName();
    static void SetAssetPacks(std::shared_ptr<AssetPacks> packs);

  private:
    static Task<> Start();
    static Task<> DownloadAssetPacks();
    static Task<> SetupProjectContext(Settings settings);
};

}  // namespace game
