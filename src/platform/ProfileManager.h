/*
 * Declares the service for the profile button, which holds back changes while the loading screen
 * is open. It has to be owned by a shared_ptr, because Refresh registers it for ticks with
 * shared_from_this.
 */
#pragma once

#include "framework/services/TickManager.h"
#include "platform/ConnectionService.h"
#include "platform/IProfileManager.h"

namespace game {

class VarnetProfileManager : public IProfileManager,
                             public ITickable,
                             public std::enable_shared_from_this<VarnetProfileManager> {
  public:
    VarnetProfileManager(std::shared_ptr<ITickManager> tickManager,
                         std::shared_ptr<ConnectionService> connectionService);
    ~VarnetProfileManager();

    std::string GetCurrentProfileDisplayName() const override;
    std::string GetCurrentProfileVarnetID() const override;
    void ShowProfileButton() override;
    void HideProfileButton() override;
    bool IsProfileButtonVisible() const override { return isWanted_ == true; }
    void Tick(float deltaTime) override;

  private:
    void Refresh();

    const std::shared_ptr<ITickManager> tickManager_;
    const std::shared_ptr<ConnectionService> connectionService_;
    /** Whether the button is wanted, and is shown; none at first. What is shown follows when "Loading" is gone. */
    std::optional<bool> isWanted_, isShown_;
    // Time left until Tick looks at the loading screen again; meaningful only while registered.
    float waitTimeSeconds_ = 0;
    // Keeps Refresh from registering twice, and tells the destructor whether to unregister.
    bool isTickRegistered_ = false;
    Connections listening_;
};

}  // namespace game
