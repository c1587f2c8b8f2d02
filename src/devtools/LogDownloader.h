#pragma once

#include "framework/services/Modules.h"

namespace game {

/** Hands the log of this run to the tester who sits in front of it. */
class ILogDownloader {
  public:
    virtual ~ILogDownloader() = default;
    virtual void DownloadLog() = 0;
};

/** On a web page, and if the settings want it, everything that is logged from now on is kept; elsewhere nothing. */
class LogDownloaderInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
};

}  // namespace game
