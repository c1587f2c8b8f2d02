#pragma once

#include "platform/sdk/VarnetResult.h"

namespace game::varnet {

struct ModerateTextResponse {
    bool IsTextSafe = false;
    std::string Language, MaskedText;
};
struct ModerateTextCategories {
    static constexpr auto ChatMessage = "chat_message", PlayerHandle = "player_handle";
};
struct ModerateTextRatings {
    static constexpr auto Everyone = "everyone", Teen = "teen", Mature = "mature";
};

/** Whether others may read what a player writes. Without the platform nobody can tell, and there is no answer. */
class SafetyApi {
  public:
    virtual ~SafetyApi() = default;
    virtual Task<std::optional<VarnetResult<ModerateTextResponse>>> ModerateText(std::string /* text */,
                                                                                 std::string /* category */,
                                                                                 std::string /* rating */) {
        return std::optional<VarnetResult<ModerateTextResponse>>();
    }
};

}  // namespace game::varnet
