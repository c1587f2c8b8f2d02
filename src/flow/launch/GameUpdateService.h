#pragma once
#include "content/data/SemanticVersion.h"
#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** "root.json" of the content network. In the locator where content is downloaded. */
struct VersionFileContent {
    std::string MinimumOrlundVersion, RecommendedOrlundVersion, AssetsManifestVersion, UpdateAndroidUrl, UpdateIosUrl;
};
BOOST_DESCRIBE_STRUCT(VersionFileContent, (),
                      (MinimumOrlundVersion, RecommendedOrlundVersion, AssetsManifestVersion, UpdateAndroidUrl,
                       UpdateIosUrl))

/** Whether there is a newer game than this one. In the locator where content is downloaded. */
class GameUpdateService {
  public:
    explicit GameUpdateService(std::shared_ptr<const VersionFileContent> versionFile);

    /** Whether this game is older than recommended. */
    const bool IsUpdateAvailable;
    /** Whether this game is too old to run. */
    const bool IsUpdateRequired;

    std::string GetUpdateUrl() const;
    /** Sends the player to where the newer game can be had, and quits. */
    void UpdateGame() const;

  private:
    const std::shared_ptr<const VersionFileContent> versionFile_;
};

}  // namespace game
