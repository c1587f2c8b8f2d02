#include "avatar/creator/ChangingScreen.h"

#include "engine/core/Loop.h"
#include "engine/motion/TweenPlayer.h"

namespace game {

BOOST_DESCRIBE_STRUCT(ChangingScreen, (Component), (FinishOpening))
REGISTER_COMPONENT(ChangingScreen)

Task<> ChangingScreen::Open(CancellationToken token) {
    if (std::exchange(opening_, true)) co_return;
    Object().Need<Animator>().SetTrigger("Open");
    co_await WaitUntil([this] { return !opening_; }, token);
}

void ChangingScreen::Close() {
    // A movement that is cut off here calls FinishOpening all the same.
    Object().Need<Animator>().SetTrigger("Close");
}

}  // namespace game
