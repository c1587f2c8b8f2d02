#include <cstdlib>

#include "engine/core/Files.h"
#include "platform/sdk/VarnetGamesSdk.h"

using namespace game;

namespace {

/** With CLOUD=FOLDER, that folder is the player's cloud, and so another run can be the player's other device. */
class FolderCloud : public varnet::BlobStoreApi {
  public:
    explicit FolderCloud(std::filesystem::path folder) : folder_(std::move(folder)) {
        std::filesystem::create_directories(folder_);
    }
    VarnetTask<std::vector<std::string>> GetPlayerBlobs() override {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(folder_)) names.push_back(file.path().filename());
        return VarnetResult<std::vector<std::string>>(names);
    }
    VarnetTask<varnet::WritePlayerBlobResult> WritePlayerBlob(std::string name, Bytes blob) override {
        WriteFile(folder_ / name, *blob, false);
        return VarnetResult<varnet::WritePlayerBlobResult>(varnet::WritePlayerBlobResult());
    }
    VarnetTask<varnet::ReadPlayerBlobResult> ReadPlayerBlob(std::string name) override {
        const auto blob = ReadFile(folder_ / name);
        if (!blob) return VarnetResult<varnet::ReadPlayerBlobResult>(VarnetError{VarnetError::BlobNameNotFound, name});
        return VarnetResult<varnet::ReadPlayerBlobResult>({std::make_shared<std::string>(*blob), {}});
    }

  private:
    const std::filesystem::path folder_;
};

const bool isUsed = [] {
    const char* const folder = std::getenv("CLOUD");
    if (folder) VarnetGamesSdk::Instance().BlobStoreApi = std::make_shared<FolderCloud>(folder);
    return folder != nullptr;
}();

}  // namespace
