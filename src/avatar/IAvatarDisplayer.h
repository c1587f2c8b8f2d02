#pragma once

#include "avatar/IRuntimeAvatar.h"

namespace game {

/** Makes avatars. Only the IAvatarManager needs this, and whoever makes avatars that it must not know. */
class IAvatarDisplayer {
  public:
    virtual ~IAvatarDisplayer() = default;

    /** Makes an avatar under the spawn object, ready to be seen. None when the record's body cannot be had. */
    virtual Task<std::shared_ptr<IRuntimeAvatar>> DisplayAvatar(Avatar data, CancellationToken token) = 0;
    /** Lies far outside of every picture, and survives scene loads. */
    virtual Ref<SceneObject> GetSpawnObject() const = 0;
};

}  // namespace game
