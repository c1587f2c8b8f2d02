#include "content/FileManagerInitializer.h"

#include "content/PlatformService.h"
#include "engine/core/Format.h"
#include "framework/files/HttpsFileSystem.h"
#include "framework/files/MediaSerializers.h"
#include "framework/files/PackageFileSystems.h"
#include "framework/files/TextSerializers.h"
#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(FileManagerInitializer)

void FileManagerInitializer::Init() {
    LogLifeCycle(*this, "Init");
    const auto platformService = Locator::Get<IPlatformService>();
    const TextureFormat format = platformService->GetPlatformTextureFormat();
    Debug::Log(Format("Initializing platform {0} with texture compression format: {1}.", EnumName(Device().Platform),
                      EnumName(format)),
               "FileSystem");

    const std::string webRequestProtocol =
        platformService->GetStorageLocalPath().find("://") == std::string::npos ? "file://" : "";
    const auto local = std::make_shared<LocalFileSystem>();
    const auto https = std::make_shared<HttpsFileSystem>(platformService->GetCdnUrl(), 60, 4);
    const auto memory = std::make_shared<MemoryFileSystem>();
    const std::pair<std::string, std::shared_ptr<IFileSystem>> places[] = {
        {"local", local},
        {"android", std::make_shared<AndroidFileSystem>(webRequestProtocol)},
        {"web", std::make_shared<WebGLFileSystem>(webRequestProtocol)},
    };

    const TextureImportSettings compressed{.CompressTexture = format == TextureFormat::ETC2_RGBA8};
    const auto json = std::make_shared<JsonSerializer>();
    const auto text = std::make_shared<StringSerializer>();
    const auto bytes = std::make_shared<PassthroughSerializer>();
    const auto sounds = std::make_shared<AudioClipSerializer>();
    const std::pair<ContentKind, std::shared_ptr<ISerializer>> kinds[] = {
        {ContentKind::Json, json},
        {ContentKind::String, text},
        {ContentKind::TextAsset, text},
        {ContentKind::Sprite, std::make_shared<SpriteSerializer>(compressed)},
        {ContentKind::Texture, std::make_shared<TextureSerializer>(compressed)},
        {ContentKind::UncompressedTexture,
         std::make_shared<TextureSerializer>(TextureImportSettings{.IsForPainting = true})},
        {ContentKind::Music, sounds},
        {ContentKind::SFX, sounds},
    };

    const auto fileManager = std::make_shared<FileManager>(json, memory);
    for (const auto& [place, fileSystem] : places) {
        for (const auto& [kind, serializer] : kinds) {
            fileManager->RegisterProtocol(place + EnumName(kind) + "://", serializer, fileSystem);
        }
    }
    fileManager->RegisterProtocol("httpsJson://", json, https);
    fileManager->RegisterProtocol("httpsBytes://", bytes, https);
    fileManager->RegisterProtocol("localBytes://", bytes, local);
    fileManager->RegisterProtocol("memoryJson://", json, memory);
    Locator::Register<IFileManager>(fileManager);
}

void FileManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<IFileManager>();
}

}  // namespace game
