#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/** Whether aids for developers are to be seen. */
struct DebugModel : BaseModel<DebugModel> {
    static constexpr int MODEL_VERSION = 1;

    SubscribableValue<bool> ShowDebug{true};

    /** On in development builds. */
    void Reset();
    /** Where there are no debug menus, ShowDebug is off, whatever the file says. */
    void Loaded();
};
BOOST_DESCRIBE_STRUCT(DebugModel, (BaseModel<DebugModel>), (ShowDebug))

}  // namespace game
