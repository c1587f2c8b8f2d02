#pragma once

#include "engine/core/Event.h"
#include "engine/core/Loop.h"
#include "framework/Game.h"

namespace game {

/** Asks the content network every few seconds whether it is there. */
class ConnectionService : public std::enable_shared_from_this<ConnectionService> {
  public:
    /** Without an address nobody is asked, and the game counts as connected. */
    ConnectionService(double checkInterval, std::string urlToCheck);

    /** Raised for changes only. Before the first answer, listeners take the game for connected. */
    Event<bool> OnConnectionStatusChanged;

    void StartConnectionCheck();
    /** As of the last answer. */
    bool IsConnected() const { return isConnected_; }
    void Shutdown() { checking_.Cancel(); }

  private:
    Task<> Check(CancellationToken token);

    const double checkInterval_;
    const std::string urlToCheck_;
    bool isConnected_ = false, announced_ = true;
    CancellationSource checking_;
};

}  // namespace game
