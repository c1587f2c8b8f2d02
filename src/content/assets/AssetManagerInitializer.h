#pragma once

#include "content/assets/AssetManager.h"
#include "framework/services/Modules.h"

namespace game {

class AssetManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    /** Names of the picture and the sound that stand in for those that cannot be had. */
    std::string FallbackTexture, FallbackAudioClip;

    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    std::shared_ptr<AssetManager> assetManager_;
};
BOOST_DESCRIBE_STRUCT(AssetManagerInitializer, (Component), (FallbackTexture, FallbackAudioClip))

}  // namespace game
