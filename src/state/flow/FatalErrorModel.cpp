#include "state/flow/FatalErrorModel.h"

#include "framework/services/Locator.h"
#include "state/flow/GameStates.h"

namespace game {

std::string FatalErrorModel::ToText() const {
    std::string text = MessageHeader;
    try {
        if (Exception) std::rethrow_exception(Exception);
    } catch (const std::exception& e) {
        text += (text.empty() ? "" : ". ") + std::string(e.what());
    } catch (...) {
        text += text.empty() ? "Unknown error" : ". Unknown error";
    }
    return text;
}

void FatalError::Show(std::exception_ptr e, const std::string& messageHeader) {
    const auto model = Locator::Get<FatalErrorModel>();
    model->MessageHeader = messageHeader;
    model->Exception = std::move(e);
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToFatalError);
}

/** Says nothing in the log: it is among the first modules, and the model is empty. */
class FatalErrorModelInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override { Locator::Register<FatalErrorModel, FatalErrorModel>(); }
    void Shutdown() override { Locator::Unregister<FatalErrorModel>(); }
};
REGISTER_COMPONENT(FatalErrorModelInitializer)

}  // namespace game
