#pragma once

#include "framework/services/ServiceModule.h"
#include "story/blobs/IBlobService.h"

namespace game {

class BlobService : public IBlobService, public std::enable_shared_from_this<BlobService> {
  public:
    bool Exists(const std::string& id) const override { return blobs_.Contains(id); }
    std::string CreateBlob() override;
    bool DeleteBlob(const std::string& id) override { return blobs_.Remove(id); }
    void AddOrUpdateBlob(const std::string& id, json::object object) override { blobs_.Set(id, std::move(object)); }
    Task<> LoadBlobFile(std::string id, std::string trn, CancellationToken cancellationToken) override;
    const json::object* GetBlob(const std::string& id) const override;
    void SetValueOfBlob(const std::string& id, const std::string& path, json::value value) override;
    std::optional<std::string> GetBlobKey(const std::string& id, const std::string& path, int index) const override;
    int GetBlobKeysCount(const std::string& id, const std::string& path) const override;
    const OrderedMap<std::string, json::value>& GetAllBlobs() const override { return blobs_; }
    void SetAllBlobs(OrderedMap<std::string, json::value> blobs) override { blobs_ = std::move(blobs); }

  protected:
    const json::value* Select(const std::string& id, const std::string& path) const override;

  private:
    OrderedMap<std::string, json::value> blobs_;
};

using BlobServiceInitializer = ServiceModule<IBlobService, BlobService>;

}  // namespace game
