#pragma once

#include "avatar/IRuntimeAvatar.h"

namespace game {

/** Makes avatars. Use the IAvatarManager, unless it must not know of this one. */
class IAvatarDisplayer {
  public:
    virtual ~IAvatarDisplayer() = default;

    /** Under the spawn object, ready to be seen. None when the record's body cannot be had. */
    virtual Task<std::shared_ptr<IRuntimeAvatar>> DisplayAvatar(Avatar data, CancellationToken token) = 0;
    /** Far outside of every picture; survives scene loads. */
    virtual Ref<SceneObject> GetSpawnObject() const = 0;
};

}  // namespace game
