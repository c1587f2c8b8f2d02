#pragma once
#include "engine/core/Color.h"
#include "framework/services/Modules.h"

namespace game {

class IFadeBackgroundService {
  public:
    virtual ~IFadeBackgroundService() = default;
    /**
     * Puts the colour behind the place that is shown and moves the place's opacity from `startValue` to `endValue`, in
     * so many seconds. Where no place is shown, only the colour changes.
     */
    virtual Task<> FadeBackgroundToColor(float startValue, float endValue, float time, Color cameraColor,
                                         CancellationToken token) = 0;
};

}  // namespace game
