/*
 * Checks a skeleton in use: wearing and changing skins, bones and constraints that depend on the
 * skin, the place of a bone for things that follow it, and a pair of bones reaching for a target.
 * The last two tests go below that, to the functions that turn a bone's pose into a world
 * transform and back. The skin tests change a skin while it is worn. Such a change shows once the
 * slots or the active bones are set up again, followed by an Update.
 */
#include "skeleton/Skeleton.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Load.h"
#include "skeleton/AnimationState.h"

namespace skeleton {
namespace {

using testing::FloatNear;

// One limit on the length of the difference covers both coordinates. A NaN fails too, as no
// comparison with it holds.
MATCHER_P(IsNear, Point, "") { return Length(arg - Point) < 1e-4f; }

/** A body with a hair bone that only the "hair" skin brings along, held in place by a constraint of the same skin. */
std::shared_ptr<const SkeletonData> LoadBody() {
    // The hip stands at (10, 0) and is mirrored by its negative scaleY. The default skin is empty,
    // so a shirt or a hair bone can come just from the skins "red" and "hair".
    return Load(R"({
        "skeleton": { "spine": "4.1" },
        "bones": [ { "name": "root" }, { "name": "hip", "parent": "root", "x": 10, "rotation": 90, "scaleY": -2 },
                   { "name": "hair", "parent": "root", "skin": true } ],
        "slots": [ { "name": "shirt", "bone": "hip", "attachment": "shirt" }, { "name": "hair", "bone": "hair" } ],
        "transform": [ { "name": "hold", "bones": [ "hair" ], "target": "hip", "skin": true } ],
        "skins": [ { "name": "default", "attachments": {} },
                   { "name": "red", "attachments": { "shirt": { "shirt": { "path": "a", "width": 2, "height": 2 } } } },
                   { "name": "hair", "bones": [ "hair" ], "transform": [ "hold" ], "attachments": {} } ],
        "events": { "step": {} },
        "animations": { "walk": { "bones": { "root": { "translate": [ { "x": 5 } ] } }, "events": [ { "name": "step" } ] } }
    })");
}

TEST(Skeleton, IsDressedAndPaintedWhileItMoves) {
    const auto data = LoadBody();
    const int shirt = data->FindSlot("shirt"), hip = data->FindBone("hip");
    Skeleton skeleton(data);
    AnimationState state(data);
    // The skeleton and the test share this skin, so the changes made to it below need no second
    // Wear.
    const auto main = std::make_shared<Skin>("main");
    skeleton.Wear(main);
    state.Play(0, *data->FindAnimation("walk"), true);
    // The step event lies at time 0, so the first Apply reports it without any Advance.
    EXPECT_EQ(state.Apply(skeleton).size(), 1u);
    // Set after Apply, to see whether the later refreshes leave it alone: "walk" moves the root,
    // not the hip.
    skeleton.Local().Bones[hip].ScaleX = 3;

    // The order matters: the slots first look up their attachments in the skin again, then the
    // animation goes on top, and Update computes the world transforms from the result. No time
    // passes in between, so the event must not come again.
    const auto refresh = [&] {
        skeleton.SetupSlots();
        EXPECT_TRUE(state.Apply(skeleton).empty()) << "no event twice";
        skeleton.Update();
    };
    main->Merge(*data->FindSkin("red"));
    EXPECT_EQ(skeleton.SlotAt(shirt).Attachment, nullptr) << "a changed skin shows at the next refresh";
    refresh();
    const auto original = skeleton.SlotAt(shirt).Attachment;
    ASSERT_NE(original, nullptr);
    EXPECT_FLOAT_EQ(Length(skeleton.World(hip).XAxis), 3)
        << "no animation moves this bone, so the caller's value stays";

    const auto texture = std::make_shared<int>();
    // The new picture sets the size: 8 pixels at 0.5 make a width of 4. WithPicture returns
    // another attachment, so the one in the skin "red" keeps its own picture.
    main->Set(shirt, "shirt", WithPicture(*original, WholeTexture(texture, 8, 4), 0.5f));
    refresh();
    const auto& painted = *skeleton.SlotAt(shirt).Attachment;
    EXPECT_EQ(painted.Material(), texture);
    EXPECT_EQ(std::get<RegionAttachment>(painted.Content).Width, 4);
    EXPECT_EQ(data->FindSkin("red")->Find(shirt, "shirt"), original) << "shared data stays as it is";

    // The slot still asks for "shirt" by name, but neither this skin nor the default one has it
    // now.
    main->Remove(shirt, "shirt");
    refresh();
    EXPECT_EQ(skeleton.SlotAt(shirt).Attachment, nullptr);
}

TEST(Skeleton, TakesBonesAndConstraintsOfItsSkin) {
    const auto data = LoadBody();
    const int hair = data->FindBone("hair");
    Skeleton skeleton(data);
    const auto main = std::make_shared<Skin>("main");
    skeleton.Wear(main);
    EXPECT_FALSE(skeleton.IsActive(hair));

    main->Merge(*data->FindSkin("hair"));
    // Which bones and constraints are active does not follow the skin by itself; without this call
    // the merged bone would stay inactive.
    skeleton.UpdateActive();
    skeleton.Update();
    EXPECT_TRUE(skeleton.IsActive(hair));
    // The constraint carries the hair from the root to the hip.
    EXPECT_THAT(skeleton.World(hair).Origin, IsNear(Point{10, 0}));

    // The skin's list of bones stays, so the hair remains active, but nothing holds it. It must be
    // back at the root, not where the last Update left it.
    main->Constraints.clear();
    skeleton.UpdateActive();
    skeleton.Update();
    EXPECT_THAT(skeleton.World(hair).Origin, IsNear(Point{0, 0}));
}

TEST(Skeleton, TellsFollowersWhereABoneIs) {
    const auto data = LoadBody();
    Skeleton skeleton(data);
    skeleton.Position = {1, 2};
    skeleton.Scale = {2, 1};
    skeleton.Update();
    const BonePlace place = PlaceOf(skeleton.World(data->FindBone("hip")));
    // The skeleton's own place and scale count: 10 * 2 + 1 = 21. The hip's y axis has length 2
    // and, turned by 90, lies along x, where the scale doubles it to 4; the minus tells that the
    // bone is mirrored.
    EXPECT_THAT(place.Position, IsNear(Point{21, 2}));
    EXPECT_THAT(place.Rotation, FloatNear(90, 1e-3f));
    EXPECT_THAT(place.Scale, IsNear(Point{1, -4}));
}

TEST(Skeleton, ReachesItsTargetWhateverTheParent) {
    for (const char* parent :
         {R"("rotation":70)", R"("rotation":-30,"scaleX":3,"scaleY":0.5)", R"("scaleX":-1,"shearX":20)",
          R"("rotation":20,"scaleY":-2,"transform":"onlyTranslation")"}) {
        for (const char* lower : {R"("scaleX":1)", R"("scaleX":-0.8,"shearX":15,"y":3)"}) {
            for (const char* bend : {"true", "false"}) {
                // Sixteen skeletons in all. The parents are turned, stretched unevenly, mirrored
                // or sheared, because lengths and angles measured in the world do not hold in the
                // axes of such a parent.
                const auto data =
                    Load(std::string(R"({"bones":[{"name":"root","rotation":10},{"name":"goal","parent":"root"},)") +
                         R"({"name":"hip","parent":"root",)" + parent + R"(},)" +
                         R"({"name":"upper","parent":"hip","length":10,"rotation":33},)" +
                         R"({"name":"lower","parent":"upper","x":10,"length":9,)" + lower + R"(},)" +
                         R"({"name":"end","parent":"lower","x":9}],)" +
                         R"("ik":[{"name":"reach","bones":["upper","lower"],"target":"goal","bendPositive":)" + bend +
                         "}]}");
                // World transforms are read below before the first Update, so the constructor must
                // have computed them.
                Skeleton skeleton(data);
                // A place that the pair can reach, in its parent's axes.
                const Point goal = skeleton.World(data->FindBone("hip")) * Point{6, -8};
                // The goal hangs on the root, which sits at the origin turned by 10 degrees;
                // turning the world place back by 10 gives its local place.
                skeleton.Local().Bones[data->FindBone("goal")].X = Turn(goal, -10).X;
                skeleton.Local().Bones[data->FindBone("goal")].Y = Turn(goal, -10).Y;
                skeleton.Update();
                // The end bone sits at the tip of the lower one, 9 along its x axis. Both ways to
                // bend must bring it to the goal.
                EXPECT_THAT(skeleton.World(data->FindBone("end")).Origin, IsNear(goal)) << parent << lower << bend;
            }
        }
    }
}

TEST(BoneTransform, AppliedPoseLeadsToTheSamePlace) {
    const BonePose pose{3, 4, 50, 2, -0.5f, 10, 20};
    // The second parent is mirrored and the first is not: their axes have the cross products -2.5
    // and 2.5.
    const Transform parents[] = {{{1, 2}, {-1, 0.5f}, {7, 8}}, {{1, 2}, {1, -0.5f}, {7, 8}}};
    for (const Transform& parent : parents) {
        for (const Inherit inherit : {Inherit::Normal, Inherit::OnlyTranslation, Inherit::NoRotationOrReflection,
                                      Inherit::NoScale, Inherit::NoScaleOrReflection}) {
            const Transform world = WorldTransform(pose, inherit, parent);
            // The transforms are compared and not the poses, since different mixes of rotation,
            // shear and negative scale can give the same transform.
            const Transform again = WorldTransform(PoseFor(world, inherit, parent, {}), inherit, parent);
            EXPECT_THAT(again.XAxis, IsNear(world.XAxis)) << static_cast<int>(inherit);
            EXPECT_THAT(again.YAxis, IsNear(world.YAxis)) << static_cast<int>(inherit);
            EXPECT_THAT(again.Origin, IsNear(world.Origin)) << static_cast<int>(inherit);
        }
    }
}

TEST(BoneTransform, StaysFinite) {
    const BonePose huge{1e9f, 1e9f, 30, 1e9f, 1e9f, 0, 0};
    Transform world;
    // Each round is a child of the one before. Ten factors of 1e9 would make 1e90, while a float
    // ends near 3.4e38.
    for (int i = 0; i < 10; ++i) world = WorldTransform(huge, Inherit::Normal, world);
    EXPECT_TRUE(std::isfinite(Length(world.XAxis) + Length(world.Origin)));
    // A parent shrunk to nothing: dividing by the length of its axes would give NaN.
    const Transform flat{{0, 0}, {0, 0}, {1, 1}};
    for (const Inherit inherit : {Inherit::NoRotationOrReflection, Inherit::NoScale}) {
        EXPECT_TRUE(std::isfinite(Length(WorldTransform({}, inherit, flat).XAxis)));
    }
}

}  // namespace
}  // namespace skeleton
