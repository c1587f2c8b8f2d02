#pragma once

#include "content/ApplicationSettings.h"

namespace game {

/** What a file of the content is read as. With the place in front, this is its protocol: "localJson://". */
enum class ContentKind { Json, String, TextAsset, Ink, Sprite, Texture, UncompressedTexture, Music, SFX };
BOOST_DESCRIBE_ENUM(ContentKind, Json, String, TextAsset, Ink, Sprite, Texture, UncompressedTexture, Music, SFX)

/** Answers whatever depends on the platform that the game runs on. */
class IPlatformService {
  public:
    virtual ~IPlatformService() = default;
    /** Where content is kept on this platform, and the content's folder in there. */
    virtual std::string GetStorageLocalPath() const = 0;
    virtual std::string GetContentDirectoryPath() const = 0;
    std::string GetContentFullPath() const { return GetStorageLocalPath() + "/" + GetContentDirectoryPath(); }

    /** The protocol for content that the game ships with, or for content that it has written or downloaded. */
    virtual std::string GetProtocol(ContentKind kind, bool useStreamingAssets) const = 0;
    virtual std::string GetSavesProtocol() const = 0;
    /** For JSON from the content network. */
    virtual std::string GetJsonHttpProtocol() const = 0;
    virtual std::string GetCdnUrl() const = 0;

    /** How many loads, and how many downloads, may go on at the same time. */
    virtual int GetMaxAmountOfParallelTasks() const = 0;
    virtual bool IsOnMobilePlatform() const = 0;
    virtual TextureFormat GetPlatformTextureFormat() const = 0;
};

/** Leads a development build to another content network. Changes take effect at the next start. */
class DebugCdnSettings {
  public:
    bool UseDebugCdn = false;
    int GameId = 337;

    std::string CDNURL() const;
    /** Load reads the settings from the preferences, Save writes them there. */
    void Load();
    void Save() const;
};

class PlatformService : public IPlatformService {
  public:
    PlatformService(std::shared_ptr<ApplicationSettings> settings, std::shared_ptr<DebugCdnSettings> debugCdnSettings)
        : settings_(std::move(settings)), debugCdnSettings_(std::move(debugCdnSettings)) {}

    std::string GetStorageLocalPath() const override;
    std::string GetContentDirectoryPath() const override { return "cdn/content"; }
    std::string GetProtocol(ContentKind kind, bool useStreamingAssets) const override;
    std::string GetSavesProtocol() const override;
    std::string GetJsonHttpProtocol() const override;
    std::string GetCdnUrl() const override;
    int GetMaxAmountOfParallelTasks() const override;
    bool IsOnMobilePlatform() const override;
    TextureFormat GetPlatformTextureFormat() const override;

  private:
    const std::shared_ptr<ApplicationSettings> settings_;
    const std::shared_ptr<DebugCdnSettings> debugCdnSettings_;
};

class PlatformServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
};

}  // namespace game
