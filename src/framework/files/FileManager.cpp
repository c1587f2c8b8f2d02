#include "framework/files/FileManager.h"

#include <algorithm>

#include "framework/files/FileUtils.h"
#include "framework/files/LocalFileSystem.h"
#include "framework/files/TextSerializers.h"

namespace game {

REGISTER_COMPONENT(LocalFileManagerInitializer)

namespace {

bool IsHeader(std::string_view text) {
    const auto isWord = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    const std::string_view word = text.substr(0, text.find("://"));
    return !word.empty() && word.size() + 3 == text.size() && std::all_of(word.begin(), word.end(), isWord);
}

}  // namespace

void IFileManager::RegisterProtocol(std::string protocolHeader, std::shared_ptr<ISerializer> serializer,
                                    std::shared_ptr<IFileSystem> fileSystem) {
    if (!serializer) throw std::runtime_error("Cannot register protocol with a null ISerializer");
    if (!fileSystem) throw std::runtime_error("Cannot register protocol with a null IFileSystem");
    RegisterProtocol(std::move(protocolHeader),
                     std::make_shared<Protocol>(std::move(serializer), std::move(fileSystem)));
}

void FileManager::RegisterProtocol(std::string protocolHeader, std::shared_ptr<IProtocol> protocol) {
    if (!IsHeader(protocolHeader)) {
        throw std::runtime_error("Invalid protocol '" + protocolHeader + "'. Only word characters allowed.");
    }
    if (protocols_.Contains(protocolHeader)) {
        throw std::runtime_error("Cannot register protocol " + protocolHeader + ", it is already registered");
    }
    protocols_.Set(protocolHeader, std::move(protocol));
}

bool FileManager::UnregisterProtocol(const std::string& protocolHeader) { return protocols_.Remove(protocolHeader); }

IProtocol& FileManager::ProtocolFor(const std::string& uri) const {
    const size_t path = uri.size() - FileUtils::PathFromUri(uri).size();
    if (const auto* const protocol = protocols_.Find(std::string_view(uri).substr(0, path))) return **protocol;
    Debug::LogWarning("There is not protocol registered for the uri : " + uri + ". Returning default protocol",
                      DebugChannels::FILES);
    return *defaultProtocol_;
}

Task<bool> FileManager::Exists(std::string uri, CancellationToken token) { return ProtocolFor(uri).Exists(uri, token); }
Task<> FileManager::Delete(std::string uri, CancellationToken token) { return ProtocolFor(uri).Delete(uri, token); }
Task<File<std::any>> FileManager::ReadAny(DataType type, std::string uri, CancellationToken token,
                                          std::string version) {
    return ProtocolFor(uri).ReadAny(type, uri, token, version);
}
Task<Bytes> FileManager::WriteAny(DataView value, std::string uri, CancellationToken token) {
    return ProtocolFor(uri).WriteAny(value, uri, token);
}

void LocalFileManagerInitializer::Init() {
    const auto serializer = std::make_shared<JsonSerializer>();
    const auto fileSystem = std::make_shared<LocalFileSystem>(GetDirectories().Persistent / "Files");
    const auto fileManager = std::make_shared<FileManager>(serializer, fileSystem);
    fileManager->RegisterProtocol("localJson://", serializer, fileSystem);
    Locator::Register<IFileManager>(fileManager);
}

}  // namespace game
