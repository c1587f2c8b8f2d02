#pragma once

#include "devtools/overlays/DebugVisualHider.h"
#include "engine/ui/Label.h"
#include "framework/ui/ScreenManager.h"

namespace game {

/** Frame rate and memory in a corner of the screen, red where they are bad. */
class PerformanceTrackerView : public DebugVisualHider, public IScreen, public IView {
  public:
    Ref<Label> fpsText, usedMemoryText, freeMemoryText;
    Color normalColor{1, 1, 1, 1}, warningColor{1, 0, 0, 1};
    float normalFontSize = 28, warningFontSize = 36;
    int fpsWarningLimit = 20, usedMemoryWarningLimitMb = 1500;

    std::string Name() const override;
    Task<> Show(CancellationToken) override { return {}; }
    Task<> Close(CancellationToken) override { return {}; }

    void OnCreate() override;

  private:
    void Show(Label& label, const std::string& text, bool isWarning) const;
    Connection listening_;
};
BOOST_DESCRIBE_STRUCT(PerformanceTrackerView, (DebugVisualHider),
                      (fpsText, usedMemoryText, freeMemoryText, normalColor, warningColor, normalFontSize,
                       warningFontSize, fpsWarningLimit, usedMemoryWarningLimitMb))

}  // namespace game
