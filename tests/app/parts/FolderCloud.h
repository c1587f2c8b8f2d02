#pragma once

#include <filesystem>
#include <random>

#include "engine/core/Files.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {

/** A folder as the player's cloud, so that another run can be the player's other device. */
class FolderCloud : public varnet::BlobStoreApi {
  public:
    explicit FolderCloud(std::filesystem::path folder) : folder_(std::move(folder)) {
        std::filesystem::create_directories(folder_);
    }

    /** Of a hundred requests, so many fail. */
    int Losses = 0;
    std::minstd_rand Dice;

    VarnetTask<std::vector<std::string>> GetPlayerBlobs() override {
        if (IsLost()) return Lost<std::vector<std::string>>();
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(folder_)) names.push_back(file.path().filename());
        return VarnetResult<std::vector<std::string>>(names);
    }
    VarnetTask<varnet::WritePlayerBlobResult> WritePlayerBlob(std::string name, Bytes blob) override {
        if (IsLost()) return Lost<varnet::WritePlayerBlobResult>();
        WriteFile(folder_ / name, *blob, false);
        return VarnetResult<varnet::WritePlayerBlobResult>(varnet::WritePlayerBlobResult());
    }
    VarnetTask<varnet::ReadPlayerBlobResult> ReadPlayerBlob(std::string name) override {
        if (IsLost()) return Lost<varnet::ReadPlayerBlobResult>();
        const auto blob = ReadFile(folder_ / name);
        if (!blob) return VarnetResult<varnet::ReadPlayerBlobResult>(VarnetError{VarnetError::BlobNameNotFound, name});
        return VarnetResult<varnet::ReadPlayerBlobResult>({std::make_shared<std::string>(*blob), {}});
    }
    VarnetTask<varnet::WritePlayerBlobResult> DeletePlayerBlob(std::string name) override {
        if (IsLost()) return Lost<varnet::WritePlayerBlobResult>();
        std::filesystem::remove(folder_ / name);
        return VarnetResult<varnet::WritePlayerBlobResult>(varnet::WritePlayerBlobResult());
    }

  private:
    bool IsLost() { return static_cast<int>(Dice() % 100) < Losses; }
    template <class T>
    static VarnetTask<T> Lost() {
        return VarnetResult<T>(VarnetError{VarnetError::Network, "lost on the way"});
    }

    const std::filesystem::path folder_;
};

}  // namespace game
