#pragma once

#include "framework/files/Protocol.h"

namespace game {

struct TextureImportSettings {
    /** Textures stay compressed on the GPU. */
    bool CompressTexture = false;
    bool UseMipMaps = false;
    /** Keeps all pixels, even if no screen can show them. */
    bool IsForPainting = false;
};

/** Ref<Texture>, named after its file. What cannot be decoded is a PictureError. Writes PNG. */
class TextureSerializer : public ISerializer {
  public:
    explicit TextureSerializer(TextureImportSettings importSettings) : importSettings_(importSettings) {}
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;

  private:
    const TextureImportSettings importSettings_;
};

/** Ref<Sprite>: the whole picture, held in its middle. Writes all of the sprite's texture. */
class SpriteSerializer : public ISerializer {
  public:
    explicit SpriteSerializer(TextureImportSettings importSettings) : importSettings_(importSettings) {}
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;

  private:
    const TextureImportSettings importSettings_;
};

/** Ref<AudioClip>, only for reading. What is no sound is an AudioError. */
class AudioClipSerializer : public ISerializer {
  public:
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;
};

}  // namespace game
