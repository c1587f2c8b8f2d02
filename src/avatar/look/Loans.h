#pragma once

#include <map>
#include <memory>
#include <set>

#include "content/assets/IAssetManager.h"
#include "engine/draw/Texture.h"
#include "framework/services/Locator.h"

namespace game {

/**
 * Pictures that are needed for a moment only. What was not in memory before leaves it again when the last one who
 * borrowed it has given it back.
 */
class Loans {
  public:
    using Textures = std::map<std::string, Ref<Texture>>;

    /** The pictures by TRN; none for what cannot be had. They stay in memory as long as this object. */
    Task<Textures> Borrow(std::set<std::string> trns);
    /** Whether somebody has borrowed the picture, or waits for it: whoever makes room leaves it alone. */
    static bool IsOut(const std::string& trn);

  private:
    struct Loan;
    std::vector<std::shared_ptr<Loan>> loans_;
};

}  // namespace game
