#pragma once

#include <string>

#include "engine/core/Event.h"
#include "framework/Game.h"

namespace game::varnet {

class Display {
  public:
    virtual ~Display() = default;
    Event<Display&> OnChanged;
    virtual bool IsActive() const { return false; }
    virtual bool IsPrimary() const { return true; }
    virtual std::string Name() const { return "noop display"; }
};

/** Screens of the platform that the game could be shown on. Without it, there is one that shows nothing. */
class DisplayApi {
  public:
    virtual ~DisplayApi() = default;
    Event<Display&> OnDisplayAdded, OnDisplayRemoved;
    virtual std::shared_ptr<Display> PrimaryDisplay() { return std::make_shared<Display>(); }
};

}  // namespace game::varnet
