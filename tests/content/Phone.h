#pragma once

#include <thread>

#include "content/FileManagerInitializer.h"
#include "content/assets/AssetManagerInitializer.h"
#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"

/** A phone on which the game was started: the part of it that brings the content. */
class Phone {
  public:
    struct Options {
        std::filesystem::path Shipped, Data;
        /** The content network; none when empty. */
        std::string Network;
    };
    explicit Phone(const Options& options) {
        using namespace game;
        SetDirectories({.Streaming = options.Shipped, .Persistent = options.Data});
        Device().Platform = Platform::Android;
        const auto settings = std::make_shared<ApplicationSettings>();
        settings->AreDebugMenusEnabled = false;
        settings->DownloadFromCdn = !options.Network.empty();
        settings->CDNURL = options.Network;
        settings->PlatformTextureFormats.Set(Platform::Android, TextureFormat::RGBA32);
        Locator::Register(settings);
        Add<PlatformServiceInitializer>()->Init();
        Add<FileManagerInitializer>()->Init();
        module_ = Add<AssetManagerInitializer>();
        Wait(module_->Init({}));
        Assets = Locator::Get<IAssetManager>();
    }
    ~Phone() {
        module_->Shutdown();
        game::Locator::Clear();
    }

    template <class T>
    T Wait(game::Task<T> task) {
        WaitUntil([&] { return task.IsDone(); });
        if constexpr (std::is_void_v<T>) {
            task.Result();
        } else {
            return task.Result();
        }
    }
    void WaitUntil(const std::function<bool()>& condition) {
        while (!condition()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine_.RunFrame();
        }
    }
    /** Downloads everything that is missing, as far as it can be had. */
    void DownloadAll() {
        const size_t missing = Missing();
        size_t ended = 0;
        const auto downloaded = Assets->OnAssetDownloaded.Subscribe([&](auto&) { ++ended; });
        const auto failed = Assets->OnAssetDownloadFailed.Subscribe([&](auto&) { ++ended; });
        Assets->StartDownloadOfAssets(Assets->GetAssetsDataInManifest());
        WaitUntil([&] { return ended == missing; });
    }
    size_t Missing() const { return Assets->GetAssetsDataInManifest().size() - Assets->GetExistingAssetsData().size(); }

    std::shared_ptr<game::IAssetManager> Assets;

  private:
    template <class T>
    T* Add() {
        return game::SceneObject::Create("module")->Add<T>();
    }

    game::Engine engine_;
    game::Ref<game::AssetManagerInitializer> module_;
};
