#pragma once

#include "framework/files/Protocol.h"

namespace game {

/** Files that end with the process. Each is known by its whole URI, header included. */
class MemoryFileSystem : public IFileSystem {
  public:
    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;
    Task<> Write(std::string uri, Bytes bytes, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;

  protected:
    OrderedMap<std::string, Bytes> files_;
};

}  // namespace game
