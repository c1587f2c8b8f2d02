#pragma once

#include "content/assets/IAssetManager.h"
#include "content/data/DataFilePaths.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** What the data file at this path holds. std::runtime_error that names the path when it cannot be had. */
template <class T>
Task<std::shared_ptr<const T>> LoadDataFile(std::string path, CancellationToken token) {
    const auto assets = Locator::Get<IAssetManager>();
    const auto data = co_await assets->GetAsset<T>(assets->GetAssetDataTRNByPath(path), token);
    if (!data && !token.IsCancelled()) throw std::runtime_error("The content lacks its data file \"" + path + "\"");
    co_return data;
}

/**
 * The module of a T that is made of one of the content's data files, of which the catalogue knows the path. When the
 * file holds a T itself, that is registered, and the file must be there; a service that is made of one does without.
 *
 *     using GameManifestInitializer = ContentModule<GameManifest, &DataFilePaths::GameManifestFilePath>;
 */
template <class T, auto Path, class Data = T>
class ContentModule : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        const auto loading = LoadDataFile<Data>((*Locator::Get<DataFilePaths>()).*Path, token);
        co_await loading.End();
        if (token.IsCancelled()) co_return;
        const bool isMissing = !std::is_same_v<T, Data> && loading.Failed();
        Locator::Register<T>(std::make_shared<T>(isMissing ? Data() : *loading.Result()));
        isRegistered_ = true;
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        if (std::exchange(isRegistered_, false)) Locator::Unregister<T>();
    }

  private:
    bool isRegistered_ = false;
};

}  // namespace game
