#include "state/files/ReplicationFileSystem.h"

#include "engine/core/Loop.h"
#include "framework/Debug.h"
#include "framework/files/FileUtils.h"

namespace game {
namespace {

constexpr auto CHANNEL = "FileSystem";

}  // namespace

// ---- ReplicaFileSystem

std::filesystem::path ReplicaFileSystem::PathOf(const std::string& uri) const {
    return std::filesystem::path(folder_) / FileUtils::FullPath(basePath_, uri).lexically_relative(basePath_);
}

Task<bool> ReplicaFileSystem::Exists(std::string uri, CancellationToken token) {
    if (journal_->Pending(PathOf(uri))) co_return true;
    co_return co_await LocalFileSystem::Exists(uri, token);
}

Task<Bytes> ReplicaFileSystem::Read(std::string uri, CancellationToken token, std::string version) {
    if (const Bytes pending = journal_->Pending(PathOf(uri))) return pending;
    return LocalFileSystem::Read(uri, token, version);
}

Task<> ReplicaFileSystem::WriteTogether(Files files, CancellationToken token) {
    token.ThrowIfCancelled();
    SaveJournal::Files changes;
    for (auto& [uri, bytes] : files) changes.emplace_back(PathOf(uri), std::move(bytes));
    const auto writing = RunOnPool([journal = journal_, changes = std::move(changes)] { journal->Write(changes); });
    co_await writing;
}

Task<> ReplicaFileSystem::Delete(std::string uri, CancellationToken) {
    const auto deleting = RunOnPool([journal = journal_, path = PathOf(uri)] { return journal->Delete(path); });
    const bool wasThere = co_await deleting;
    if (!wasThere) throw FileNotFound("Could not find file. Uri " + uri);
}

// ---- ReplicationFileSystem

Task<bool> ReplicationFileSystem::Exists(std::string uri, CancellationToken token) {
    if (uri.starts_with(DEVICE_HEADER)) co_return co_await primary_->Exists(uri, token);
    const auto onDevice = primary_->Exists(uri, {}), inCloud = target_->Exists(uri, token);
    co_await onDevice.End();
    co_await inCloud.End();
    const bool isOnDevice = !onDevice.Failed() && onDevice.Result();
    // The device's copy serves, whether the cloud can be reached or not.
    if (isOnDevice && inCloud.Failed()) {
        Debug::LogWarning("The cloud cannot be asked for " + uri + ". The device's copy serves", CHANNEL);
        co_return true;
    }
    co_return inCloud.Result() || isOnDevice;
}

Task<Bytes> ReplicationFileSystem::Read(std::string uri, CancellationToken token, std::string version) {
    if (uri.starts_with(DEVICE_HEADER)) co_return co_await primary_->Read(uri, token, version);
    const auto fromDevice = primary_->Read(uri, {}, version), fromCloud = target_->Read(uri, token, version);
    co_await fromDevice.End();
    co_await fromCloud.End();
    Bytes expected;
    try {
        expected = fromDevice.Result();
    } catch (const FileNotFound&) {
        // Only a missing file counts as none. One that cannot be read is an error.
    }
    Bytes target;
    bool isTargetKnown = true;
    try {
        target = fromCloud.Result();
    } catch (const FileNotFound&) {
    } catch (const std::exception& error) {
        Debug::LogException("The cloud's copy cannot be read: " + uri, CHANNEL, error);
        isTargetKnown = false;
    }
    if (!expected && !target && isTargetKnown) fromDevice.Result();
    if (!expected || !target || *expected != *target) {
        throw FileMismatchException(uri, expected, target, isTargetKnown);
    }
    co_return target;
}

Task<> ReplicationFileSystem::WriteTogether(Files files, CancellationToken token) {
    co_await primary_->WriteTogether(files, token);
    std::erase_if(files, [](const auto& file) { return file.first.starts_with(DEVICE_HEADER); });
    co_await target_->WriteTogether(std::move(files), token);
}

Task<> ReplicationFileSystem::Delete(std::string uri, CancellationToken token) {
    const bool isForBoth = !uri.starts_with(DEVICE_HEADER);
    if (co_await primary_->Exists(uri, token)) co_await primary_->Delete(uri, token);
    if (isForBoth) co_await target_->Delete(uri, token);
}

}  // namespace game
