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

TEST(StageStateTest, TheMeterComesBackWithItsNeedleWhereItWas) {
    DramaMeterModel before, afterwards;
    before.Needle = 0.8f;
    before.IsActive = true;
    float shown = 0;
    const Connection showing = afterwards.IsActive.Subscribe([&](bool) { shown = afterwards.Needle; });
    ReadJson(ParseJson(ToJson(before), "stage"), afterwards);
    EXPECT_FLOAT_EQ(shown, 0.8f);
}

}  // namespace game
