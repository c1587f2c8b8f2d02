/*
 * Feeds skeleton texts to the reader and checks its two answers to bad content. Damage to the
 * structure throws a FileError that names the place. A reference to something that does not exist,
 * such as a picture or an animated bone, is left out and noted in Remarks, and the rest still
 * loads.
 */
#include "skeleton/ReadSkeleton.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Load.h"
#include "json/FileError.h"

namespace skeleton {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Puts the attachment under the name "k" in slot "s" of the first skin, which is why messages
// about it name the place skins[0].attachments.s.k. The skeleton has a single bone, so 0 is the
// one valid bone index.
std::string WithAttachment(const std::string& attachment) {
    return R"({"bones":[{"name":"root"}],"slots":[{"name":"s","bone":"root"}],)"
           R"("skins":[{"name":"default","attachments":{"s":{"k":)" +
           attachment + "}}}]}";
}
std::string WithAnimation(const std::string& animation) {
    return R"({"skeleton":{"spine":"4.1"},"bones":[{"name":"root"}],"animations":{"walk":)" + animation + "}}";
}

TEST(ReadSkeleton, RefusesDamagedFilesNamingThePlace) {
    // Meshes with more numbers than their uvs are read as weighted: a count of bones, then bone,
    // x, y and weight for each. In 1,0,0,0,1,2,0 the first vertex takes five numbers, and the
    // second promises two bones but ends after one number. The translate curve has four numbers,
    // enough for x but not for y as well.
    const std::string cases[][2] = {
        {"\x05\x02", "binary form"},
        {"", "binary form"},
        {"{\"bones\":\n[}", "line 2, column 2: expected a value"},
        {"{\"bones\":[{\"name\":\"r\",\"x\":1e999}]}", "bones[0].x: the number is too large"},
        {"{\"a\":" + std::string(1000, '['), "nested too deeply"},
        {"{}", "top level: 'bones' is missing"},
        {R"({"bones":[{"name":"r"},{"name":"a","parent":"b"},{"name":"b","parent":"r"}]})",
         "bones[1].parent: there is no bone 'b'"},
        {R"({"bones":[{"name":"r"},{"name":"a"}]})", "bones[1]: only the first bone"},
        {R"({"bones":[{"name":"r","x":"1"}]})", "bones[0].x: expected a number"},
        {R"({"bones":[{"name":"r"}],"slots":[{"name":"s","bone":"r","color":"red"}]})", "slots[0].color: a colour"},
        {R"({"bones":[{"name":"r"}],"ik":[{"name":"i","target":"r","bones":["r","r"]}]})", "ik[0].bones: expected one"},
        {WithAttachment(R"({"type":"mesh","uvs":[0,0,1,1],"vertices":[1,0,0,0,1,2,0]})"), "ends inside vertex 1"},
        {WithAttachment(R"({"type":"mesh","uvs":[0,0],"vertices":[1,7,0,0,1]})"), "a bone that does not exist"},
        {WithAttachment(R"({"type":"mesh","uvs":[0,0],"vertices":[0,0],"triangles":[0,0,1]})"),
         "skins[0].attachments.s.k.triangles[2]: there is no such vertex"},
        {WithAttachment(R"({"type":"linkedmesh","parent":"k"})"), "in a ring"},
        {WithAttachment(R"({"type":"boundingbox","vertexCount":-1})"), "negative"},
        {WithAttachment(R"({"sequence":{"count":1000000000}})"), "1 to 1000 pictures"},
        {WithAnimation(R"({"bones":{"root":{"translate":[{"curve":[0,0,1,1]},{"time":1}]}}})"),
         "animations.walk.bones.root.translate[0].curve: the curve is too short"},
        {WithAnimation(R"({"bones":{"root":{"rotate":[{"time":1},{}]}}})"), "not sorted"},
    };
    for (const auto& [text, message] : cases) {
        try {
            Load(text);
            // Reached when nothing was thrown. An exception of another type is not caught here and
            // fails the test as well.
            ADD_FAILURE() << "accepted: " << text;
        } catch (const jsontext::FileError& error) {
            // Two checks, because the place in the file may stand between the file's name and the
            // reason.
            EXPECT_THAT(error.what(), HasSubstr("test.json: "));
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
    }
}

TEST(ReadSkeleton, LeavesOutWhatIsMissingAndSaysSoOnce) {
    const auto data = Load(R"({
        "bones": [ { "name": "root" } ],
        "slots": [ { "name": "s", "bone": "root", "attachment": "gone" } ],
        "skins": [ { "name": "default", "attachments": { "s": { "unpainted": {}, "a": {} } } } ],
        "animations": { "walk": { "bones": { "tail": { "rotate": [ { "time": 4 } ] } }, "slots": { "s": { "smell": [] } } },
                        "run": { "bones": { "tail": { "rotate": [ { "time": 2 } ] } },
                                 "drawOrder": [ { "offsets": [ { "slot": "s", "offset": 1 } ] } ],
                                 "events": [ { "time": 3, "name": "bang" } ] } }
    })");
    // The list must match in number and order. Both animations move the missing bone "tail", yet
    // it is remarked on once.
    EXPECT_THAT(data->Remarks,
                ElementsAre(HasSubstr("'unpainted'"), HasSubstr("attachment 'gone'"), HasSubstr("bone 'tail'"),
                            HasSubstr("'smell'"), HasSubstr("draw order"), HasSubstr("event 'bang'")));
    // The event at 3 is left out as unknown, but still counts: the last key of the bone is at 2.
    EXPECT_EQ(data->FindAnimation("run")->Duration, 3);
    EXPECT_EQ(data->FindAnimation("walk")->Duration, 4) << "left out, but the animation keeps its length";
    // An attachment without a picture stays in the skin, so code that draws must expect a null
    // material.
    EXPECT_EQ(data->DefaultSkin->Find(0, "unpainted")->Material(), nullptr);
    EXPECT_NE(data->DefaultSkin->Find(0, "a")->Material(), nullptr);
}

}  // namespace
}  // namespace skeleton
