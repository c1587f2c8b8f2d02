#pragma once

#include <set>

#include "framework/services/ServiceModule.h"

namespace game {

struct ProjectConstants {
    static constexpr auto FEATURE_TOGGLE_AUTO_TAP = "Auto Tap", FEATURE_TOGGLE_AUTO_SELECT = "Auto Select",
                          FEATURE_TOGGLE_AUTO_SKIP_AC = "Auto Skip AC",
                          FEATURE_TOGGLE_FORCE_DIALOGUE_SKIP = "Force Skip Dialogues",
                          FEATURE_TOGGLE_DIALOGUE_ANIMATIONS = "Dialogue Animations",
                          FEATURE_TOGGLE_DIALOGUE_TAP_DELAY = "Dialogue Tap Delay";
};

/** What a platform begins with. */
struct FeatureToggles {
    OrderedMap<std::string, bool> Defaults;
};
BOOST_DESCRIBE_STRUCT(FeatureToggles, (), (Defaults))

/** Switches by name. Only those that the platform's defaults name exist. */
class IFeatureTogglesService {
  public:
    virtual ~IFeatureTogglesService() = default;
    Event<const std::string&, bool> OnFeatureToggleValueChanged;
    virtual const OrderedMap<std::string, bool>& Features() const = 0;
    /** Kept for the next start. An unknown name is logged and ignored. */
    virtual void SetFeature(const std::string& name, bool enabled) = 0;
    /** Until the game ends: the next start knows nothing of it. */
    virtual void SetFeatureForNow(const std::string& name, bool enabled) = 0;
    /** Switches that let the game play by itself count as off while the development screen is open. */
    virtual bool IsFeatureEnabled(const std::string& name) const = 0;
};

class FeatureTogglesService : public IFeatureTogglesService {
  public:
    /** `isPaused` answers whether the development screen is open; `areKept`, whether values from earlier runs count. */
    FeatureTogglesService(const FeatureToggles& toggles, std::function<bool()> isPaused, bool areKept = true);

    const OrderedMap<std::string, bool>& Features() const override { return features_; }
    void SetFeature(const std::string& name, bool enabled) override;
    void SetFeatureForNow(const std::string& name, bool enabled) override;
    bool IsFeatureEnabled(const std::string& name) const override;

  private:
    OrderedMap<std::string, bool> features_;
    const std::function<bool()> isPaused_;
    /** Names that somebody asked for and nobody knows. */
    mutable std::set<std::string> reported_;
};

class FeatureTogglesServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
