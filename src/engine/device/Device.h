#pragma once

#include <boost/describe.hpp>
#include <string>

namespace engine {

/** What the game runs on. Data files use these names. */
enum class Platform { Android, IPhonePlayer, WebGLPlayer, LinuxPlayer, WindowsPlayer, OSXPlayer };
BOOST_DESCRIBE_ENUM(Platform, Android, IPhonePlayer, WebGLPlayer, LinuxPlayer, WindowsPlayer, OSXPlayer)

/** What there is to know of the machine. */
struct DeviceFacts {
    engine::Platform Platform = Platform::LinuxPlayer;
    /** As its owner calls it, and as its maker does. */
    std::string Name, Model;
    /** What no other system is called, to compare only: not to be kept or sent. Empty where there is no such name. */
    std::string System;
    std::string OperatingSystem;
    /** The system's language, as in "en_US". */
    std::string Language;
    /** The address of the web page that the game runs on; empty elsewhere. */
    std::string PageAddress;
    int MemoryInMegabytes = 0;
    int Processors = 1;
};

/**
 * Read from the system at the first call. Whoever starts the game may change it, so that a desktop run plays by the
 * rules of a phone.
 */
DeviceFacts& Device();

/** Made at random at the first call and kept in the preferences: the same at every start. */
std::string DeviceId();
/**
 * Gives this device an id of its own when the game's folder was copied here from another one, as phones do for their
 * owners' next phone. To be called at the start.
 */
void KnowDevice();

/** What this process occupies at the moment. */
int UsedMemoryInMegabytes();

/** One short default vibration, where there is something to vibrate. */
void Vibrate();

/**
 * Hands an address to the system's browser, mail program or store. Only http, https, mailto and store schemes; anything
 * else is refused with an error in the log. Answers whether something was started.
 */
bool OpenAddress(const std::string& address);

}  // namespace engine
