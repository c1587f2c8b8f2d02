/*
 * Judges once, in the constructor, whether the device is weak or strong, and picks the performance
 * numbers of its platform. Later calls only read the two results.
 */
#include "content/data/DeviceTier.h"

#include <algorithm>

#include "engine/core/Format.h"
#include "engine/device/Device.h"

namespace game {

DeviceTierService::DeviceTierService(const DeviceTierConfiguration& configuration)
    : performanceConfigData_(configuration.DefaultConfigData) {
    const DeviceFacts& device = Device();
    const auto& platforms = configuration.PlatformConfigData;
    const auto own = std::find_if(platforms.begin(), platforms.end(),
                                  [&](const auto& data) { return data.PlatformID == EnumName(device.Platform); });
    // The platform's entry replaces the default one as a whole, including the memory threshold, so
    // this has to come before the test below.
    if (own != platforms.end()) performanceConfigData_ = *own;

    const auto& weak = configuration.LowEndDevicesList;
    // One reason is enough. With a threshold of 2048, a device with exactly 2048 megabytes is
    // weak, and one with 2049 is strong unless its model is listed or it runs as LinuxPlayer.
    const bool isWeak = std::find(weak.begin(), weak.end(), device.Model) != weak.end() ||
                        device.MemoryInMegabytes <= performanceConfigData_.LowEndMemoryThreshold ||
                        device.Platform == Platform::LinuxPlayer;
    deviceTier_ = isWeak ? game::DeviceTier::LowEnd : game::DeviceTier::HighEnd;
    Debug::Log(Format("Device Tier: {0}. Model: {1}", EnumName(deviceTier_), device.Model), "Device");
}

}  // namespace game
