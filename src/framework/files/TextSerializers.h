#pragma once

#include "framework/files/Protocol.h"

namespace game {

/**
 * Any value that has a form in JSON. The caller alone decides which types are made: nothing in a file can. A long
 * document is read on another thread.
 */
class JsonSerializer : public ISerializer {
  public:
    explicit JsonSerializer(JsonStyle style = JsonStyle::Indented) : style_(style) {}
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;

  private:
    const JsonStyle style_;
};

/** JSON for programs alone: in one line, without a space. */
class BinarySerializer : public JsonSerializer {
  public:
    BinarySerializer() : JsonSerializer(JsonStyle::Compact) {}
};

/** A std::string in UTF-8. */
class StringSerializer : public ISerializer {
  public:
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;
};

/** Bytes as they are: the same object, both ways. */
class PassthroughSerializer : public ISerializer {
  public:
    Task<Bytes> Serialize(DataView value, CancellationToken token) override;
    Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) override;
};

}  // namespace game
