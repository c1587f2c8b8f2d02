#pragma once

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"
#include "ink/Story.h"

namespace game {

/**
 * What the items of the story's lists stand for in the game. The story itself tells, through a function that takes an
 * item and returns a TRN; each is asked once. What it does not know is logged, and empty.
 */
class InkHelper {
  public:
    /** Begins anew with this story, or none. */
    void Initialize(ink::Story* story, std::string getTRNFunctionName);
    void Shutdown() { Initialize(nullptr, {}); }

    std::string GetTRN(const ink::ListItem& item) { return GetTRN(item.Family, item.Name); }
    std::string GetTRN(const std::string& inkListName, const std::string& inkListValue);
    /** Name of the first item of the list that stands for the TRN. */
    std::string GetListValueFromTRN(const std::string& inkListName, const std::string& trn);

  private:
    ink::Story* story_ = nullptr;
    std::string getTRNFunctionName_;
    OrderedMap<std::string, std::string> inkListToTRN_;
};

}  // namespace game
