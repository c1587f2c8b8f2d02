#include "framework/files/MediaSerializers.h"

#include "engine/core/Loop.h"
#include "engine/draw/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "framework/files/FileUtils.h"

namespace game {
namespace {

Task<Ref<Texture>> ReadTexture(Bytes bytes, std::string uri, TextureImportSettings importSettings) {
    const std::string name = FileUtils::PathFileNameUri(uri, false);
    Ref<Texture> texture =
        co_await Texture::Decode(*bytes, name,
                                 {.Mipmaps = importSettings.UseMipMaps,
                                  .Compressed = importSettings.CompressTexture,
                                  .Use = importSettings.IsForPainting ? TextureUse::Whole : TextureUse::OnScreen});
    co_return texture;
}

Task<Bytes> WritePng(Ref<const Texture> texture) {
    auto picture = std::make_shared<const Picture>(co_await texture->ReadLater());
    co_return co_await RunOnPool([picture]() -> Bytes { return std::make_shared<std::string>(picture->ToPng()); });
}

}  // namespace

Task<Bytes> TextureSerializer::Serialize(DataView value, CancellationToken) {
    co_return co_await WritePng(value.As<Ref<Texture>>());
}
Task<std::any> TextureSerializer::Deserialize(DataType, Bytes bytes, std::string uri, CancellationToken) {
    const Ref<Texture> texture = co_await ReadTexture(bytes, uri, importSettings_);
    co_return std::any(texture);
}

Task<Bytes> SpriteSerializer::Serialize(DataView value, CancellationToken) {
    co_return co_await WritePng(value.As<Ref<Sprite>>()->Texture);
}
Task<std::any> SpriteSerializer::Deserialize(DataType, Bytes bytes, std::string uri, CancellationToken) {
    const Ref<Texture> texture = co_await ReadTexture(bytes, uri, importSettings_);
    co_return std::any(Assets::Add(std::make_unique<Sprite>(texture)));
}

Task<Bytes> AudioClipSerializer::Serialize(DataView, CancellationToken) {
    throw std::logic_error("Sounds cannot be written");
}
Task<std::any> AudioClipSerializer::Deserialize(DataType, Bytes bytes, std::string uri, CancellationToken) {
    const Ref<AudioClip> clip = co_await AudioClip::Read(bytes, FileUtils::PathFileNameUri(uri, false));
    co_return std::any(clip);
}

}  // namespace game
