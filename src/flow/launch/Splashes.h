#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/** On the root of a splash's template: something that is shown once, before anything else of the game. */
class Splash : public Component {
  public:
    virtual bool IsActive() const { return true; }
    virtual Task<> PlayOnce(CancellationToken token) = 0;
};

/** A logo that comes out of the dark and goes back there. */
class GenericSplash : public Splash {
  public:
    Ref<Image> logo;
    float durationSeconds = 2.5f;
    Task<> PlayOnce(CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(GenericSplash, (Splash), (logo, durationSeconds))

class StaticSplash : public Splash {
  public:
    float durationSeconds = 2.5f;
    Task<> PlayOnce(CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(StaticSplash, (Splash), (durationSeconds))

/** The platform's logo: it stays for a second, however busy the game is, then it fades. */
class VarnetSplash : public Splash {
  public:
    Ref<Image> image;
    Task<> PlayOnce(CancellationToken token) override;
};
BOOST_DESCRIBE_STRUCT(VarnetSplash, (Splash), (image))

}  // namespace game
