#pragma once

#include "framework/files/FileManager.h"

namespace game {

/**
 * Makes the game's file manager. A header is a place and the kind of value:
 *
 *     local, android, web    Json String TextAsset Sprite Texture UncompressedTexture Music SFX
 *     https                  Json Bytes
 *     local                  Bytes
 *     memory                 Json
 *
 * "local" is the disk, "android" the installed package, "web" the page's server, "https" the content network. Stories
 * and saves register their protocols themselves. What has no known header is JSON in memory.
 */
class FileManagerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
};

}  // namespace game
