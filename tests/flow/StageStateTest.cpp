/*
 * Checks two pieces of stage state: who holds the room above the people, and the order in which a
 * saved meter is read back. A room is held through the value that TakeRoom returns and given back
 * by resetting it.
 */
#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "state/flow/GameSceneModel.h"
#include "story/models/DramaMeterModel.h"

namespace game {

TEST(StageStateTest, TheRoomAboveThePeopleIsGivenBackByTheLastWhoNeedsIt) {
    GameSceneModel scene;
    const auto news = scene.TakeRoom(RoomAbove::News);
    EXPECT_FALSE(scene.ForceHideRoster);
    auto list = scene.TakeRoom(RoomAbove::Question), meter = scene.TakeRoom(RoomAbove::LoveMeter);
    {
        const auto introduction = scene.TakeRoom(RoomAbove::Question);
        meter = {};
    }
    // The inner Question has ended with its scope, but `list` still holds one.
    EXPECT_EQ(scene.Room.Value(), RoomAbove::Question);
    EXPECT_TRUE(scene.ForceHideRoster);
    list = {};
    EXPECT_EQ(scene.Room.Value(), RoomAbove::News);
    EXPECT_FALSE(scene.ForceHideRoster);

    // The love meter has waited for the answer.
    list = scene.TakeRoom(RoomAbove::Question);
    const Connection waiting = scene.Room.Subscribe([&](RoomAbove) {
        if (!meter) meter = scene.TakeRoom(RoomAbove::LoveMeter);
    });
    // The listener takes the room while the release is being announced, and the flag must reflect
    // that later claim.
    list = {};
    EXPECT_TRUE(scene.ForceHideRoster);
}

TEST(StageStateTest, TheMeterComesBackWithItsNeedleWhereItWas) {
    DramaMeterModel before, afterwards;
    before.Needle = 0.8f;
    before.IsActive = true;
    float shown = 0;
    const Connection showing = afterwards.IsActive.Subscribe([&](bool) { shown = afterwards.Needle; });
    // The listener reads Needle when IsActive changes, so Needle must be restored first.
    ReadJson(ParseJson(ToJson(before), "stage"), afterwards);
    EXPECT_FLOAT_EQ(shown, 0.8f);
}

}  // namespace game
