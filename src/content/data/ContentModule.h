#pragma once

#include "content/assets/IAssetManager.h"
#include "content/data/DataFilePaths.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** What the data file at this path holds. std::runtime_error that names the path when it cannot be had. */
Task<AnyAsset> LoadDataFile(AssetType type, std::string path, CancellationToken token);
template <class T>
Task<std::shared_ptr<const T>> LoadDataFile(std::string path, CancellationToken token) {
    const AnyAsset data = co_await LoadDataFile(AssetType::Of<T>(), std::move(path), token);
    co_return data.As<T>();
}

/**
 * What the file holds that the catalogue names so:
 *
 *     LoadDataFile<ErrorHandlerConfig, "ErrorHandlerConfigFilePath">(token)
 */
template <class T, FixedText File>
Task<std::shared_ptr<const T>> LoadDataFile(CancellationToken token) {
    // The season's check knows the type by this, even if the function is never called.
    static_cast<void>(&detail::hasType<File, T>);
    return LoadDataFile<T>(DataFilePath<File>(), std::move(token));
}

/**
 * The module of a T that is made of one of the content's data files; the second argument names it in the catalogue of
 * these files. When the file holds a T itself, that is registered, and the file must be there; a service that is made
 * of one does without.
 *
 *     using GameManifestInitializer = ContentModule<GameManifest, "GameManifestFilePath">;
 */
template <class T, FixedText File, class Data = T>
class ContentModule : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        const auto loading = LoadDataFile<Data, File>(token);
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
