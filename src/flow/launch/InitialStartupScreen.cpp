#include "engine/scene/Template.h"
#include "framework/services/ServiceModule.h"
#include "state/flow/InitialStartupDialog.h"

namespace game {

/** Puts the start-up dialog on the screen. Whoever has loaded the saved game takes it away. */
class InitialStartupScreenStartInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** The dialog, and what it shows. */
    Ref<Template> screenViewContainer, content;

    void Init() override {
        LogLifeCycle(*this, "Init");
        const Ref<InitialStartupDialog> dialog = Instantiate<InitialStartupDialog>(screenViewContainer, &Object());
        Instantiate(content, &dialog->Object());
        Locator::Register<InitialStartupDialog>(dialog.Get());
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<InitialStartupDialog>();
    }
};
BOOST_DESCRIBE_STRUCT(InitialStartupScreenStartInitializer, (Component), (screenViewContainer, content))
REGISTER_COMPONENT(InitialStartupScreenStartInitializer)

/** Says in the log that the dialog is gone. */
class InitialStartupScreenEndInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override { LogLifeCycle(*this, "Init"); }
    void Shutdown() override { LogLifeCycle(*this, "Shutdown"); }
};
REGISTER_COMPONENT(InitialStartupScreenEndInitializer)

}  // namespace game
