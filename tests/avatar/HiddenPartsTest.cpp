/*
 * Checks that LeaveOutHidden drops the triangles of a layer that stays covered at all times, and
 * leaves them alone as soon as the cover could fail. A small skeleton has slots that differ in
 * drawing order, bone, animation and first attachment. For each case the same square is put into
 * one of these slots together with the skin, and the triangles left in both layers are counted.
 */
#include "avatar/look/HiddenParts.h"

#include <gtest/gtest.h>

#include "../skeleton/Load.h"

using namespace game;

namespace {

/** Two triangles from -half to half, with all of the picture on them. */
std::string Square(float half) {
    // With half = 10 the corners are (-10, -10), (-10, 10), (10, 10) and (10, -10), in the same
    // order as the texture coordinates, whose second number is 1 at the bottom and 0 at the top.
    const std::string a = std::to_string(half), b = std::to_string(-half);
    return R"({"type": "mesh", "path": "a", "uvs": [0, 1, 0, 0, 1, 0, 1, 1], "triangles": [0, 1, 2, 0, 2, 3],
               "vertices": [)" +
           b + ',' + b + ',' + b + ',' + a + ',' + a + ',' + a + ',' + a + ',' + b + "]}";
}

}  // namespace

TEST(HiddenPartsTest, AreThoseThatNobodyEverSees) {
    const auto data = skeleton::Load(
        R"({"bones": [{"name": "body"}, {"name": "arm", "parent": "body"}],
            "slots": [{"name": "lining", "bone": "body", "attachment": "k"}, {"name": "skin", "bone": "body"},
                      {"name": "shirt", "bone": "body", "attachment": "k"},
                      {"name": "sleeve", "bone": "arm", "attachment": "k"},
                      {"name": "scarf", "bone": "body", "attachment": "k"},
                      {"name": "veil", "bone": "body", "attachment": "k"},
                      {"name": "spare", "bone": "body", "attachment": "other"}],
            "skins": [{"name": "default", "attachments": {"skin": {"k": )" +
        Square(10) + R"(}, "shirt": {"k": )" + Square(32) + R"(}}}],
            "animations": {"undress": {"slots": {"scarf": {"attachment": [{"time": 1, "name": null}]},
                                                 "veil": {"rgba": [{"color": "ffffffff"}, {"time": 1, "color": "ffffff00"}]}}}}})");
    // Slot and shape are chosen apart, so the shirt's square can be tried in any slot.
    const auto layer = [&](const char* slot, const char* shape, const Picture& picture) {
        const auto& original = *data->DefaultSkin->Find(data->FindSlot(shape), "k");
        const auto shown = skeleton::WithPicture(original, skeleton::WholeTexture({}, 64, 64), 1);
        return Layer{data->FindSlot(slot), "k",
                     CutOut::Of(*data, *shown, {64, 64}, std::make_shared<const InkMap>(picture))};
    };
    const Picture cloth(64, 64, {200, 0, 0});
    Picture torn(64, 64, {200, 0, 0});
    // The shirt is 64 units wide and its picture 64 pixels, so this hole lies about 2 units from
    // the middle, well within the skin's square from -10 to 10.
    torn.At(34, 30) = {0, 0, 0, 0};
    // The lining is drawn before the skin, the sleeve hangs on another bone, the scarf is taken
    // off and the veil fades out during "undress", and the spare slot starts with another
    // attachment than "k".
    const struct {
        const char* Slot;
        const Picture& Cloth;
        bool HidesSkin;
    } cases[] = {{"shirt", cloth, true},  {"shirt", torn, false}, {"lining", cloth, false}, {"sleeve", cloth, false},
                 {"scarf", cloth, false}, {"veil", cloth, false}, {"spare", cloth, false}};
    for (const auto& [slot, picture, hidesSkin] : cases) {
        SCOPED_TRACE(slot);
        Layer layers[] = {layer(slot, "shirt", picture), layer("skin", "skin", cloth)};
        LeaveOutHidden(data, layers);
        const auto trianglesOf = [](const Layer& layer) {
            return std::get<skeleton::MeshAttachment>(layer.Content.Shape->Content).Shape->Triangles.size() / 3;
        };
        // The cover has to stay whole in each case; the skin loses both triangles or none.
        EXPECT_EQ(trianglesOf(layers[0]), 2u);
        EXPECT_EQ(trianglesOf(layers[1]), hidesSkin ? 0u : 2u);
    }
}
