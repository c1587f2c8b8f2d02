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

    /** This one is older than recommended. */
    const bool IsUpdateAvailable;
    /** It may not run any more. */
    const bool IsUpdateRequired;

    std::string GetUpdateUrl() const;
    /** Sends the player to the place where the new one is, and quits. */
    void UpdateGame() const;

  private:
    const std::shared_ptr<const VersionFileContent> versionFile_;
};

}  // namespace game
