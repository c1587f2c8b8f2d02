/*
 * Turns the skins of a skeleton file into attachments sorted by skin, slot and key. Reading goes
 * in two passes: the first builds each attachment and puts linked meshes aside unfinished, the
 * second completes those from their sources, which may belong to a skin that comes later. Bones,
 * slots and constraints are looked up by name or number in the data read before, so these must be
 * there first. Lengths are brought to skeleton units on the way, and the finished skins reach the
 * shared data only at the end.
 */
#include "skeleton/ReadSkins.h"

#include <algorithm>

namespace skeleton {

namespace {

constexpr std::size_t MOST_ATTACHMENTS_OF_SLOT = 4'096;
// The message in ReadFrames spells this number out, so the two change together.
constexpr int MOST_FRAMES = 1'000;
constexpr std::size_t MOST_CLIPPING_CORNERS = 250;

// Good for one Read: attachment ids count up from 0 and the collected skins and links are never
// cleared.
class SkinsReader {
  public:
    explicit SkinsReader(FileReading& reading) : reading_(reading), data_(reading.Data) {}

    void Read(const JsonValue& skins) {
        // Older files key the skins by their names.
        if (skins.IsObject()) {
            for (const auto& [name, attachments] : skins.Members()) ReadSkin(name, attachments);
        } else {
            for (const auto& [_, json] : skins.Elements()) {
                ReadSkin(json["name"].Text(), json["attachments"]);
                // ReadSkin has just appended this skin, so back() is the one that the JSON
                // describes.
                ReadSkinOnly(json, *skins_.back());
            }
        }
        for (std::size_t i = 0; i < links_.size(); ++i) Resolve(i);

        // SkinNames is filled during reading but Skins only here, so FindSkin works from this line
        // on and not before. Until then the code goes through skins_, whose positions are the
        // same.
        data_.Skins.assign(skins_.begin(), skins_.end());
        data_.DefaultSkin = data_.FindSkin("default");
        if (!data_.DefaultSkin) data_.DefaultSkin = std::make_shared<Skin>("default");
    }

  private:
    /** A mesh that takes its shape from another one, which may stand later in the file. */
    struct Link {
        JsonValue Json;
        int Slot;
        std::string Picture;
        std::shared_ptr<Attachment> Mesh;
        enum { Open, Followed, Done } State = Open;
    };

    void ReadSkin(std::string_view name, const JsonValue& attachments) {
        // The index is taken before the skin is appended. When a name comes twice both skins are
        // kept, but the name leads to the first.
        data_.SkinNames.Add(name, static_cast<int>(skins_.size()));
        const auto& skin = skins_.emplace_back(std::make_shared<Skin>(std::string(name)));
        for (const auto& [slotName, entries] : attachments.Members()) {
            const int slot = data_.FindSlot(slotName);
            if (slot < 0) entries.Fail("there is no such slot");
            // Counts before anything is read, together with what the skin already holds for this
            // slot: 4,000 entries there and 97 new ones make 4,097 and fail.
            const std::size_t count = skin->Entries(slot).size() + entries.Size();
            if (count > MOST_ATTACHMENTS_OF_SLOT) entries.Fail("there are too many attachments");
            for (const auto& [key, attachment] : entries.Members()) {
                // An attachment of an unsupported type comes back null and leaves no entry, so its
                // key is simply not found in this skin.
                if (auto read = ReadAttachment(attachment, key, slot)) skin->Set(slot, key, std::move(read));
            }
        }
    }

    void ReadSkinOnly(const JsonValue& json, Skin& skin) {
        const JsonValue bones = json["bones"];
        // With 10 bones, 11 names must repeat one, so the size alone bounds the list. A shorter
        // list with a repeated name passes.
        if (bones.Size() > data_.Bones.size()) bones.Fail("the skin lists bones twice");
        for (const auto& [_, name] : bones.Elements()) skin.Bones.push_back(reading_.Bone(name));
        for (const std::string_view kind : {"ik", "transform", "path"}) {
            if (json[kind].Size() > data_.Constraints.size()) json[kind].Fail("the skin lists constraints twice");
            for (const auto& [_, name] : json[kind].Elements()) {
                // Names are looked up per kind, but the number found counts through all
                // constraints, as Skeleton::UpdateActive compares it.
                const int constraint = reading_.ConstraintNames[kind].Find(name.Text());
                if (constraint < 0) name.Fail("there is no constraint '" + std::string(name.Text()) + "'");
                skin.Constraints.push_back(constraint);
            }
        }
    }

    std::shared_ptr<Attachment> ReadAttachment(const JsonValue& json, std::string_view key, int slot) {
        auto attachment = std::make_shared<Attachment>();
        // The name falls back to the key and the picture to the name: key "head" with name
        // "faces/head" and no path takes the picture "faces/head".
        attachment->Name = json["name"].Text(key);
        // Both ids start equal, which means that the attachment has vertex keys of its own;
        // Complete may change the second. Unsupported types use up a number too, so ids can have
        // gaps.
        attachment->Id = attachment->FollowedId = attachments_++;
        const std::string picture(json["path"].Text(attachment->Name));
        const std::string_view type = json["type"].Text("region");
        if (type == "region") {
            attachment->Content = ReadRegion(json, picture);
        } else if (type == "mesh") {
            attachment->Content = ReadMesh(json, picture);
        } else if (type == "linkedmesh") {
            // Stored before the push, so the size is the index that the link is about to get. The
            // raw pointer stays valid because the link shares ownership of the attachment.
            linkOf_[attachment.get()] = links_.size();
            links_.push_back({json, slot, picture, attachment});
        } else if (type == "boundingbox") {
            attachment->Content = BoundingBoxAttachment{ReadVertices(json, ReadVertexCount(json))};
        } else if (type == "clipping") {
            attachment->Content = ReadClipping(json);
        } else if (type == "path") {
            attachment->Content = ReadPath(json);
        } else if (type == "point") {
            attachment->Content = PointAttachment{ReadPosition(json), json["rotation"].Number(0)};
        } else {
            reading_.Remark("attachments of type '" + std::string(type) + "' are not supported");
            return nullptr;
        }
        return attachment;
    }

    Point ReadPosition(const JsonValue& json) const {
        return Point{json["x"].Number(0), json["y"].Number(0)} * reading_.Scale;
    }

    static Color ReadTint(const JsonValue& json) { return json["color"] ? ReadColor(json["color"]) : Color{}; }

    RegionAttachment ReadRegion(const JsonValue& json, const std::string& picture) {
        RegionAttachment region;
        region.Position = ReadPosition(json);
        // Factors and angles stay as they are; only lengths are multiplied by the file's scale.
        region.Scale = {json["scaleX"].Number(1), json["scaleY"].Number(1)};
        region.Rotation = json["rotation"].Number(0);
        region.Width = json["width"].Number(0) * reading_.Scale;
        region.Height = json["height"].Number(0) * reading_.Scale;
        region.Tint = ReadTint(json);
        ReadFrames(json, picture, region, 1);
        return region;
    }

    MeshAttachment ReadMesh(const JsonValue& json, const std::string& picture) {
        const auto shape = std::make_shared<MeshShape>();
        const std::vector<float> uvs = ReadNumbers(json["uvs"]);
        if (uvs.size() % 2 != 0) json["uvs"].Fail("the list ends inside a vertex");
        for (std::size_t i = 0; i < uvs.size(); i += 2) shape->Uvs.push_back({uvs[i], uvs[i + 1]});
        // The texture coordinates settle the number of vertices, which ReadVertices needs to tell
        // its two list forms apart. Eight numbers in "uvs" mean four vertices.
        shape->Vertices = ReadVertices(json, shape->Uvs.size());

        const JsonValue triangles = json["triangles"];
        if (triangles.Size() % 3 != 0) triangles.Fail("the list ends inside a triangle");
        shape->Triangles.reserve(triangles.Size());
        for (const auto& [_, corner] : triangles.Elements()) {
            shape->Triangles.push_back(ReadIndex(corner, shape->Uvs.size(), "vertex"));
        }

        MeshAttachment mesh;
        mesh.Shape = shape;
        mesh.Tint = ReadTint(json);
        ReadFrames(json, picture, mesh, shape->Uvs.size());
        return mesh;
    }

    /** The picture, or each one of a sequence of pictures. */
    template <class Pictured>
    void ReadFrames(const JsonValue& json, const std::string& picture, Pictured& pictured, std::size_t vertexCount) {
        const auto add = [&](const std::string& name) {
            auto region = reading_.Atlas.Find(name);
            // A missing picture still gets a frame, made from a null region, so that the later
            // frames of a sequence keep their numbers.
            if (!region) reading_.Remark("the atlas has no picture '" + name + "'");
            pictured.Frames.push_back(pictured.MakeFrame(std::move(region)));
        };
        const JsonValue sequence = json["sequence"];
        const int count = sequence ? sequence["count"].Integer(0) : 1;
        // Must precede the multiplication below, where a negative count would turn into a huge
        // unsigned number. Without a sequence the count is 1 and passes.
        if (count < 1 || count > MOST_FRAMES) sequence.Fail("a sequence needs 1 to 1000 pictures");
        reading_.Spend(vertexCount * count, json);
        if (!sequence) return add(picture);

        const int start = sequence["start"].Integer(1);
        // The lower bound keeps a negative number from becoming a huge unsigned width.
        const std::size_t digits = std::clamp(sequence["digits"].Integer(0), 0, 16);
        for (int i = 0; i < count; ++i) {
            // Added as long long, since a start near the largest int would overflow.
            const std::string number = std::to_string(static_cast<long long>(start) + i);
            // Pads with zeros but never shortens: start 8, two digits and three pictures give
            // "08", "09", "10". The min keeps the unsigned difference from wrapping when the
            // number is longer than the width.
            add(picture + std::string(digits - std::min(digits, number.size()), '0') + number);
        }
        pictured.SetupFrame = std::clamp(sequence["setup"].Integer(0), 0, count - 1);
    }

    ClippingAttachment ReadClipping(const JsonValue& json) {
        ClippingAttachment clipping;
        const std::size_t count = ReadVertexCount(json);
        if (count > MOST_CLIPPING_CORNERS) json.Fail("the clipping polygon has too many corners");
        clipping.Vertices = ReadVertices(json, count);
        if (const JsonValue end = json["end"]) clipping.EndSlot = reading_.Slot(end);
        return clipping;
    }

    PathAttachment ReadPath(const JsonValue& json) {
        PathAttachment path;
        path.Closed = json["closed"].Bool(false);
        path.ConstantSpeed = json["constantSpeed"].Bool(true);
        const std::size_t count = ReadVertexCount(json);
        // Vertices come in threes, one group for each point of the path, so 6 and 9 are accepted
        // while 3 and 8 are not.
        if (count % 3 != 0 || count < 6) json.Fail("a path needs two or more points of three vertices");
        path.Vertices = ReadVertices(json, count);
        path.Lengths = ReadNumbers(json["lengths"]);
        for (float& length : path.Lengths) length *= reading_.Scale;
        // Lengths are demanded only without constant speed; otherwise a short or missing list is
        // accepted.
        if (!path.ConstantSpeed && path.Lengths.size() < path.CurveCount()) json.Fail("the path lacks lengths");
        return path;
    }

    static std::vector<float> ReadNumbers(const JsonValue& list) {
        std::vector<float> numbers;
        numbers.reserve(list.Size());
        for (const auto& [_, number] : list.Elements()) numbers.push_back(number.Number());
        return numbers;
    }

    static std::uint32_t ReadIndex(const JsonValue& value, std::size_t count, const char* what) {
        const float index = value.Number();
        // Written as a negated range so that NaN fails as well. The test comes before the cast,
        // which is undefined for a float outside the integer's range. A fraction is cut off: 2.7
        // becomes 2.
        if (!(index >= 0 && index < static_cast<float>(count))) value.Fail(std::string("there is no such ") + what);
        return static_cast<std::uint32_t>(index);
    }

    static std::size_t ReadVertexCount(const JsonValue& json) {
        const int count = json["vertexCount"].Integer(0);
        if (count < 0) json["vertexCount"].Fail("the number is negative");
        return count;
    }

    Vertices ReadVertices(const JsonValue& json, std::size_t count) const {
        const JsonValue list = json["vertices"];
        const std::vector<float> numbers = ReadNumbers(list);
        Vertices vertices;
        // Exactly two numbers per vertex mean plain positions. Otherwise each vertex is a count
        // followed by bone, x, y and weight for every influence, which takes at least five numbers
        // once a vertex has one. A count of 0 accepts only an empty list.
        if (numbers.size() == count * 2) {
            vertices.Plain.reserve(count);
            for (std::size_t i = 0; i < numbers.size(); i += 2) {
                vertices.Plain.push_back(Point{numbers[i], numbers[i + 1]} * reading_.Scale);
            }
            return vertices;
        }
        constexpr std::size_t INFLUENCE_SIZE = 4;
        std::size_t at = 0;
        for (std::size_t vertex = 0; vertex < count; ++vertex) {
            const float influences = at < numbers.size() ? numbers[at++] : -1;
            // Ensures that all four numbers of each influence exist before the loop reads them.
            // After the count in a list of nine, eight numbers remain, so at most two influences
            // fit. The -1 for an exhausted list fails here too.
            if (!(influences >= 0 && influences <= static_cast<float>((numbers.size() - at) / INFLUENCE_SIZE))) {
                list.Fail("the list ends inside vertex " + std::to_string(vertex));
            }
            vertices.InfluenceCounts.push_back(static_cast<std::uint32_t>(influences));
            for (std::uint32_t i = 0; i < vertices.InfluenceCounts.back(); ++i, at += INFLUENCE_SIZE) {
                const float bone = numbers[at];
                if (!(bone >= 0 && bone < static_cast<float>(data_.Bones.size()))) {
                    list.Fail("vertex " + std::to_string(vertex) + " hangs on a bone that does not exist");
                }
                const float weight = numbers[at + 3];
                // The stored point already contains the weight: x 10 with weight 0.5 and scale 2
                // is kept as 10.
                vertices.Influences.push_back({Point{numbers[at + 1], numbers[at + 2]} * (reading_.Scale * weight),
                                               weight, static_cast<std::uint32_t>(bone)});
            }
        }
        if (at != numbers.size()) list.Fail("the list goes on after the last vertex");
        return vertices;
    }

    /** Follows the chain of sources to a mesh that is complete, then completes the chain from there. */
    void Resolve(std::size_t index) {
        // If A links to B and B to the plain mesh C, the walk collects A and B and stops at C;
        // then B is completed from C, and A from B. An index that is already done leaves the chain
        // empty.
        std::vector<std::size_t> chain;
        std::shared_ptr<const Attachment> source;
        for (bool linked = true; linked;) {
            Link& link = links_[index];
            if (link.State == Link::Done) {
                source = link.Mesh;
                break;
            }
            // A finished walk turns all its links to Done, so one that is still Followed was met
            // earlier in this same walk.
            if (link.State == Link::Followed) link.Json.Fail("linked meshes refer to each other in a ring");
            link.State = Link::Followed;
            chain.push_back(index);
            source = FindSource(link);
            const auto next = linkOf_.find(source.get());
            linked = next != linkOf_.end();
            if (linked) index = next->second;
        }
        for (; !chain.empty(); chain.pop_back()) {
            Link& link = links_[chain.back()];
            Complete(link, *source);
            source = link.Mesh;
        }
    }

    std::shared_ptr<const Attachment> FindSource(const Link& link) const {
        const JsonValue skinName = link.Json["skin"], parent = link.Json["parent"];
        // Without a "skin" entry the source is sought in the default skin, not in the link's own.
        // The slot is the link's in either case.
        const int skin = data_.SkinNames.Find(skinName.Text("default"));
        if (skin < 0) link.Json.Fail("there is no such skin");
        auto source = skins_[skin]->Find(link.Slot, parent.Text());
        if (!source) parent.Fail("the skin has no such mesh");
        return source;
    }

    void Complete(Link& link, const Attachment& source) {
        const auto* sourceMesh = std::get_if<MeshAttachment>(&source.Content);
        if (!sourceMesh) link.Json["parent"].Fail("this is no mesh");
        MeshAttachment mesh;
        // The shape is shared, not copied; tint and pictures are the link's own.
        mesh.Shape = sourceMesh->Shape;
        mesh.Tint = ReadTint(link.Json);
        ReadFrames(link.Json, link.Picture, mesh, mesh.Shape->Uvs.size());
        // Fills the very object that the skin has held since the first pass, so no entry needs
        // replacing.
        link.Mesh->Content = std::move(mesh);
        // "timelines" decides if present, then "deform"; with neither, the mesh follows its
        // source.
        const bool follows = link.Json["timelines"].Bool(link.Json["deform"].Bool(true));
        // The source is complete by now, so the id passes down a chain: if C has id 5 and both B
        // and A follow, all three carry 5. Skeleton::Show compares these ids.
        if (follows) link.Mesh->FollowedId = source.FollowedId;
        link.State = Link::Done;
    }

    FileReading& reading_;
    SkeletonData& data_;
    std::vector<std::shared_ptr<Skin>> skins_;
    int attachments_ = 0;
    std::vector<Link> links_;
    std::unordered_map<const Attachment*, std::size_t> linkOf_;
};

}  // namespace

void ReadSkins(const JsonValue& skins, FileReading& reading) { SkinsReader(reading).Read(skins); }

}  // namespace skeleton
