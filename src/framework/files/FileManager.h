#pragma once

#include "framework/files/Protocol.h"
#include "framework/services/Modules.h"

namespace game {

/**
 * The one place through which the game reads and writes. The URI's header chooses the protocol; without a registered
 * one, the default protocol serves, after a warning.
 */
class IFileManager : public IProtocol {
  public:
    /** A header is letters, digits and "_", then "://". A wrong one, or one that is taken, throws std::runtime_error.
     */
    virtual void RegisterProtocol(std::string protocolHeader, std::shared_ptr<IProtocol> protocol) = 0;
    void RegisterProtocol(std::string protocolHeader, std::shared_ptr<ISerializer> serializer,
                          std::shared_ptr<IFileSystem> fileSystem);
    /** Answers whether there was such a protocol. What it has begun still ends well. */
    virtual bool UnregisterProtocol(const std::string& protocolHeader) = 0;
};

class FileManager : public IFileManager {
  public:
    FileManager(std::shared_ptr<ISerializer> defaultSerializer, std::shared_ptr<IFileSystem> defaultFileSystem)
        : defaultProtocol_(std::make_shared<Protocol>(std::move(defaultSerializer), std::move(defaultFileSystem))) {}

    using IFileManager::RegisterProtocol;
    void RegisterProtocol(std::string protocolHeader, std::shared_ptr<IProtocol> protocol) override;
    bool UnregisterProtocol(const std::string& protocolHeader) override;

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;
    Task<File<std::any>> ReadAny(DataType type, std::string uri, CancellationToken token, std::string version) override;
    Task<Bytes> WriteAny(DataView value, std::string uri, CancellationToken token) override;

  private:
    IProtocol& ProtocolFor(const std::string& uri) const;

    const std::shared_ptr<IProtocol> defaultProtocol_;
    OrderedMap<std::string, std::shared_ptr<IProtocol>> protocols_;
};

/**
 * For programs without a file manager of their own: JSON in the folder "Files" of the persistent directory, with and
 * without the header "localJson://".
 */
class LocalFileManagerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override { Locator::Unregister<IFileManager>(); }
};

}  // namespace game
