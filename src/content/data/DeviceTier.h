#pragma once

#include "framework/services/Modules.h"

namespace game {

enum class DeviceTier { LowEnd = 0, HighEnd = 1 };
BOOST_DESCRIBE_ENUM(DeviceTier, LowEnd, HighEnd)

/** How much of the story a platform keeps in memory, on weak and on strong devices. */
struct PlatformPerformanceConfigData {
    std::string PlatformID = "Not Set";
    /** Megabytes; a device with no more than this is a weak one. */
    int LowEndMemoryThreshold = 2048;
    int LowEndPreloadQueueSizeGeneric = 3, LowEndPreloadQueueSizeContent = 1, LowEndPreloadQueueSizeLocations = 3,
        LowEndPreloadQueueSizeMusic = 3, LowEndPreloadQueueSizeEmoji = 4, LowEndPreloadQueueSizeAvatars = 4;
    int HighEndPreloadQueueSizeGeneric = 5, HighEndPreloadQueueSizeContent = 2, HighEndPreloadQueueSizeLocations = 10,
        HighEndPreloadQueueSizeMusic = 5, HighEndPreloadQueueSizeEmoji = 5, HighEndPreloadQueueSizeAvatars = 10;
};
BOOST_DESCRIBE_STRUCT(PlatformPerformanceConfigData, (),
                      (PlatformID, LowEndMemoryThreshold, LowEndPreloadQueueSizeGeneric, LowEndPreloadQueueSizeContent,
                       LowEndPreloadQueueSizeLocations, LowEndPreloadQueueSizeMusic, LowEndPreloadQueueSizeEmoji,
                       LowEndPreloadQueueSizeAvatars, HighEndPreloadQueueSizeGeneric, HighEndPreloadQueueSizeContent,
                       HighEndPreloadQueueSizeLocations, HighEndPreloadQueueSizeMusic, HighEndPreloadQueueSizeEmoji,
                       HighEndPreloadQueueSizeAvatars))

struct DeviceTierConfiguration {
    PlatformPerformanceConfigData DefaultConfigData;
    std::vector<PlatformPerformanceConfigData> PlatformConfigData;
    /** Device models that count as weak, whatever their memory. */
    std::vector<std::string> LowEndDevicesList;
};
BOOST_DESCRIBE_STRUCT(DeviceTierConfiguration, (), (DefaultConfigData, PlatformConfigData, LowEndDevicesList))

/** Decided once, from the device's model, its memory and its platform: the lowest judgement counts. */
class DeviceTierService {
  public:
    explicit DeviceTierService(const DeviceTierConfiguration& configuration);

    game::DeviceTier DeviceTier() const { return deviceTier_; }
    const PlatformPerformanceConfigData& PerformanceConfigData() const { return performanceConfigData_; }

  private:
    PlatformPerformanceConfigData performanceConfigData_;
    game::DeviceTier deviceTier_;
};

}  // namespace game
