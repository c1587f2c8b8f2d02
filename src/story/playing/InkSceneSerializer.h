#pragma once

#include "framework/files/Protocol.h"

namespace game {

/** One ink file as a story that can be played, a std::shared_ptr<RuntimeScene>. Throws what the compiler refuses. */
class InkSceneSerializer : public ISerializer {
  public:
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;
};

}  // namespace game
