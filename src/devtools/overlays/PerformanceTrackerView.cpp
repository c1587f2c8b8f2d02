#include "devtools/overlays/PerformanceTrackerView.h"

#include "engine/core/Format.h"
#include "framework/ui/ScreenIds.h"
#include "telemetry/PerformanceTrackerService.h"

namespace game {

REGISTER_COMPONENT(PerformanceTrackerView)

std::string PerformanceTrackerView::Name() const { return ScreenId::PERFORMANCE_TRACKER; }

void PerformanceTrackerView::OnCreate() {
    listening_ =
        Locator::Get<PerformanceTrackerService>()->OnUpdated.Subscribe([this](int fps, int usedMemory, int freeMemory) {
            Show(*fpsText, Format("{0} fps", fps), fps <= fpsWarningLimit);
            Show(*usedMemoryText, Format("Used: {0} MB", usedMemory), usedMemory >= usedMemoryWarningLimitMb);
            freeMemoryText->Text = Format("Free: {0} MB", freeMemory);
        });
}

void PerformanceTrackerView::Show(Label& label, const std::string& text, bool isWarning) const {
    label.Text = text;
    label.Color = isWarning ? warningColor : normalColor;
    label.Size = isWarning ? warningFontSize : normalFontSize;
}

}  // namespace game
