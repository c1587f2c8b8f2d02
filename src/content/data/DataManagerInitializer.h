#pragma once

#include "content/data/DataManager.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** Reads the list of all data files. Everything that reads one comes after this. */
class DataFilePathsInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

/** Loads the catalogue of records, all files at the same time. Needs the InteractiveFictionConfig. */
class DataManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
