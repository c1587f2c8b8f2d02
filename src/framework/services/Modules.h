#pragma once

#include "engine/core/Loop.h"
#include "framework/Debug.h"
#include "framework/services/Locator.h"

namespace game {

/** What a context starts: a component implements one of the first two and, if it has to clean up, the third. */
class IInitializable {
  public:
    virtual ~IInitializable() = default;
    virtual void Init() = 0;
};
class IInitializableAsync {
  public:
    virtual ~IInitializableAsync() = default;
    virtual Task<> Init(CancellationToken token) = 0;
};
class IShutdowneable {
  public:
    virtual ~IShutdowneable() = default;
    virtual void Shutdown() = 0;
};

}  // namespace game
