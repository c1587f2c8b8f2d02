#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "story/models/DramaMeterModel.h"

namespace game {

TEST(StageStateTest, AMeterThatWasGoingIsGoneAfterAKill) {
    DramaMeterModel onItsWayOut, afterwards;
    onItsWayOut.IsOnScreen = true;
    ReadJson(ParseJson(ToJson(onItsWayOut), "stage"), afterwards);
    // Older saves kept IsOnScreen.
    ReadJson(ParseJson(R"({"IsActive": false, "IsOnScreen": true})", "stage"), afterwards);
    EXPECT_FALSE(afterwards.IsOnScreen);
}

}  // namespace game
