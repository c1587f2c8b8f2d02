/*
 * Computes how loud a group of sources is, from its own volume in mixer.json and a parameter kept
 * in memory for all groups. The file is read when a group is loaded. The parameter is looked up at
 * every Gain call, so a new setting works without reloading.
 */
#include "engine/sound/AudioMixer.h"

#include <cmath>

#include "engine/core/Files.h"
#include "engine/core/Json.h"

namespace engine {
namespace {

constexpr float SILENCE = -80;

OrderedMap<std::string, float> parameters;

struct GroupRecord {
    float Volume = 0;
    std::string Parameter;
};
BOOST_DESCRIBE_STRUCT(GroupRecord, (), (Volume, Parameter))

}  // namespace

std::unique_ptr<AudioGroup> AudioGroup::Load(const std::string& id) {
    const auto path = GetDirectories().Assets / "mixer.json";
    const auto text = ReadFile(path);
    if (!text) return nullptr;
    const auto groups = FromJsonText<OrderedMap<std::string, GroupRecord>>(*text, path.string());
    const GroupRecord* const record = groups.Find(id);
    if (!record) return nullptr;
    auto group = std::make_unique<AudioGroup>();
    group->Volume = record->Volume;
    group->Parameter = record->Parameter;
    return group;
}

float AudioGroup::Gain() const {
    const float decibels = Volume + AudioMixer::Get(Parameter);
    // -3 and -17 add up to -20 decibels, a factor of 0.1. At -80 the formula would still give
    // 0.0001, so silence is set to 0 outright.
    return decibels <= SILENCE ? 0 : std::pow(10.0f, decibels / 20);
}

void AudioMixer::Set(std::string_view parameter, float decibels) { parameters.Set(parameter, decibels); }

float AudioMixer::Get(std::string_view parameter) {
    const float* const decibels = parameters.Find(parameter);
    return decibels ? *decibels : 0;
}

}  // namespace engine
