/*
 * Asks Android players to rate the game and remembers in the database that they agreed.
 * TriggerPopUp opens a first dialog, whose rate button leads to the store page and whose other
 * button leads to a second dialog offering a mail to support. The flag is written only after the
 * store address was opened, so a player who declined is asked again at the next trigger. The
 * component at the end puts the service into the locator with the two texts set on it.
 */
#include "content/data/FeatureToggles.h"
#include "engine/device/Device.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ModalService.h"
#include "platform/ICSPlatform.h"
#include "state/database/IDbService.h"
#include "state/files/ISavePoints.h"

namespace game {
namespace {

constexpr auto CHANNEL = "RateThisApp", RATED_KEY = "app-rated";

class RateThisAppService : public IRateThisAppService, public std::enable_shared_from_this<RateThisAppService> {
  public:
    RateThisAppService(std::string packageName, std::string contactSupportMail)
        : packageName_(std::move(packageName)), contactSupportMail_(std::move(contactSupportMail)) {}

    void TriggerPopUp() override {
        Debug::Log("Trigger Rate this app popup", CHANNEL);
        const bool isAutomatic =
            Locator::Get<IFeatureTogglesService>()->IsFeatureEnabled(ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT);
        if (Device().Platform != Platform::Android || isAutomatic) return;
        const auto database = Locator::Get<IDbService>();
        // Exists comes first because Load logs a warning for an absent key, which is the normal
        // case until the player has rated.
        if (database->Exists(RATED_KEY) && database->Load<bool>(RATED_KEY)) {
            return Debug::Log("The app is already rated", CHANNEL);
        }
        // Both callbacks hold the service, so it outlives the open dialog even if Shutdown has
        // unregistered it meanwhile.
        Locator::Get<IModalService>()->ShowDecision(
            "RateAppPopupTitle", "RateAppPopupBody", "RateUsButton", "CloseButton",
            [self = shared_from_this()] { self->Rate(); }, [self = shared_from_this()] { self->OfferSupport(); });
    }

  private:
    void Rate() {
        Debug::Log("The user select to rate the app", CHANNEL);
        if (!OpenAddress("market://details?id=" + packageName_)) return;
        // The database keeps texts, and "true" is what Load<bool> above reads back. It is kept at
        // save points, so one is requested right away, without waiting for it.
        Locator::Get<IDbService>()->Save(RATED_KEY, "true");
        Locator::Get<ISavePoints>()->Save().Forget();
    }
    void OfferSupport() {
        // The callback carries its own copy of the address, so this dialog does not need to hold
        // the service.
        Locator::Get<IModalService>()->ShowDecision(
            "ContactSupportPopupTitle", "ContactSupportPopupBody", "Yes", "No",
            [address = "mailto:" + contactSupportMail_] {
                Debug::Log("User select to Contact support: " + address, CHANNEL);
                OpenAddress(address);
            },
            [] { Debug::Log("The Rate This App popup was closed by the user", CHANNEL); });
    }

    const std::string packageName_, contactSupportMail_;
};

}  // namespace

class RateThisAppServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** `packageName` is the game's name in the store. */
    std::string packageName, contactSupportMail;

    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register<IRateThisAppService>(std::make_shared<RateThisAppService>(packageName, contactSupportMail));
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<IRateThisAppService>();
    }
};
BOOST_DESCRIBE_STRUCT(RateThisAppServiceInitializer, (Component), (packageName, contactSupportMail))
REGISTER_COMPONENT(RateThisAppServiceInitializer)

}  // namespace game
