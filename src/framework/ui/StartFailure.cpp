/*
 * Opens a panel with the reason when the start has failed, whether the failure comes later or was
 * recorded before this object was there, and lets a button relaunch the application.
 */
#include "framework/ui/StartFailure.h"

#include "engine/device/Device.h"
#include "framework/services/Bootstrapper.h"

namespace game {

REGISTER_COMPONENT(StartFailure)

void StartFailure::OnCreate() {
    connections_ += ApplicationBootstrapper::StartFailed().Subscribe([this](const auto& reason) { Show(reason); });
    // The start may have failed before this object was there.
    if (!ApplicationBootstrapper::StartFailure().empty()) Show(ApplicationBootstrapper::StartFailure());
    connections_ += Retry->Clicked.Subscribe([] { ApplicationBootstrapper::RelaunchApplication(); });
}

void StartFailure::Show(const std::string& reason) {
    const std::string language = Device().Language;
    Label::SetLanguage(language);
    const Texts* texts = Languages.Find(language);
    // Cuts off the region: "pt_BR" and "pt-BR" both become "pt". Without a separator the whole
    // code is looked up again, and the first entry serves.
    if (!texts) texts = Languages.Find(language.substr(0, language.find_first_of("_-")));
    if (!texts) texts = &Languages.EntryAt(0).second;
    Title->Text = texts->Title;
    Text->Text = texts->Text;
    RetryText->Text = texts->Button;
    Reason->Text = reason;
    Panel->SetActive(true);
    Retry->Select();
}

}  // namespace game
