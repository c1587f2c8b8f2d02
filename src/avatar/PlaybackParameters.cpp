#include "avatar/PlaybackParameters.h"

namespace game {

float PlaybackParameters::GetMinimumDurationForAnim(std::string_view animationName) const {
    std::vector<std::string_view> words;
    while (!animationName.empty()) {
        const size_t end = std::min(animationName.find('-'), animationName.size());
        if (end > 0) words.push_back(animationName.substr(0, end));
        animationName.remove_prefix(std::min(end + 1, animationName.size()));
    }
    if (words.size() < 3) return 0;
    const float* const duration = MinDurationParameters.Find(std::string(words[1]) + "-" + std::string(words[2]));
    return duration ? *duration : 0;
}

}  // namespace game
