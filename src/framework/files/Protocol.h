#pragma once

#include "engine/core/Files.h"
#include "engine/core/Task.h"
#include "framework/files/File.h"

namespace game {

/** There is no such file. */
class FileNotFound : public FileError {
  public:
    using FileError::FileError;
};

/** Moves the bytes of files that are named by URI. What is missing throws FileNotFound, except from Exists. */
class IFileSystem : public std::enable_shared_from_this<IFileSystem> {
  public:
    virtual ~IFileSystem() = default;
    virtual Task<bool> Exists(std::string uri, CancellationToken token) = 0;
    /** The version matters only where several are kept; empty is none. */
    virtual Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) = 0;
    /** Replaces the file as a whole. */
    virtual Task<> Write(std::string uri, Bytes bytes, CancellationToken token) = 0;
    virtual Task<> Delete(std::string uri, CancellationToken token) = 0;
    /** Gives a file another name, also one that cannot be read. FileError where files cannot get another name. */
    virtual Task<> Rename(std::string uri, std::string newUri, CancellationToken token);

    using Files = std::vector<std::pair<std::string, Bytes>>;
    /** Writes one file after the other, unless the file system can do better. Each stands with its URI. */
    virtual Task<> WriteTogether(Files files, CancellationToken token);
};

/** Turns values into bytes and back. */
class ISerializer : public std::enable_shared_from_this<ISerializer> {
  public:
    virtual ~ISerializer() = default;
    virtual Task<Bytes> Serialize(DataView value, CancellationToken token) = 0;
    /** A value of the asked type. The URI gives it a name. */
    virtual Task<std::any> Deserialize(DataType type, Bytes bytes, std::string uri, CancellationToken token) = 0;
};

/**
 * Reads and writes values by URI: a header, "localJson://" for example, and a path.
 *
 *     const auto file = co_await files->Read<OrderedMap<std::string, Season>>("localJson:///data/seasons.json", token);
 *     co_await files->Write("localJson:///saves/a.save", model);
 *
 * Any described record can be read and written as JSON. Where the file may say "nothing" (it is empty, or null), ask
 * for a std::shared_ptr or std::optional; for any other type that is an error. Pictures are Ref<Texture> or
 * Ref<Sprite>, sounds Ref<AudioClip>, texts std::string, and everything is Bytes.
 */
class IProtocol : public std::enable_shared_from_this<IProtocol> {
  public:
    virtual ~IProtocol() = default;
    virtual Task<bool> Exists(std::string uri, CancellationToken token = {}) = 0;
    template <class T>
    Task<File<T>> Read(std::string uri, CancellationToken token = {}, std::string version = {});
    /** Two writes to one URI that overlap may end in either order, but never mix. */
    template <class T>
    Task<File<T>> Write(std::string uri, T value, CancellationToken token = {});
    /** What does not exist is an error. */
    virtual Task<> Delete(std::string uri, CancellationToken token = {}) = 0;

    /** Read and Write for types that only the caller knows. */
    virtual Task<File<std::any>> ReadAny(DataType type, std::string uri, CancellationToken token,
                                         std::string version) = 0;
    virtual Task<Bytes> WriteAny(DataView value, std::string uri, CancellationToken token) = 0;
};

/** A serializer on a file system. */
class Protocol : public IProtocol {
  public:
    Protocol(std::shared_ptr<ISerializer> serializer, std::shared_ptr<IFileSystem> fileSystem)
        : serializer_(std::move(serializer)), fileSystem_(std::move(fileSystem)) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;
    Task<File<std::any>> ReadAny(DataType type, std::string uri, CancellationToken token, std::string version) override;
    Task<Bytes> WriteAny(DataView value, std::string uri, CancellationToken token) override;

  private:
    const std::shared_ptr<ISerializer> serializer_;
    const std::shared_ptr<IFileSystem> fileSystem_;
};

// ---------------------------------------------------------------------------------------------------------------------

template <class T>
Task<File<T>> IProtocol::Read(std::string uri, CancellationToken token, std::string version) {
    File<std::any> file = co_await ReadAny(DataType::Of<T>(), uri, token, version);
    T* const data = std::any_cast<T>(&file.Data);
    if (!data) throw std::invalid_argument("The file holds another type of value: " + uri);
    co_return File<T>(std::move(uri), std::move(*data), std::move(file.Bytes));
}

template <class T>
Task<File<T>> IProtocol::Write(std::string uri, T value, CancellationToken token) {
    Bytes bytes = co_await WriteAny(DataView(value), uri, token);
    co_return File<T>(std::move(uri), std::move(value), std::move(bytes));
}

}  // namespace game
