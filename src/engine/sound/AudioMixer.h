#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Assets.h"

namespace engine {

/**
 * Sources that are turned up and down together. assets/mixer.json lists the groups by id, each with its own volume and
 * the mixer's parameter that it follows, both in decibels:
 *
 *     { "Music": { "Parameter": "MusicVolume" }, "Interface": { "Volume": -3, "Parameter": "SoundsVolume" } }
 */
class AudioGroup : public Asset {
  public:
    static std::unique_ptr<AudioGroup> Load(const std::string& id);

    float Volume = 0;
    std::string Parameter;

    /** What its sources' volumes are multiplied by. */
    float Gain() const;
};

/** The parameters that settings turn. In decibels: 0 changes nothing, -80 and less is silence. */
class AudioMixer {
  public:
    static void Set(std::string_view parameter, float decibels);
    /** 0 as long as nobody has set it. */
    static float Get(std::string_view parameter);
};

}  // namespace engine
