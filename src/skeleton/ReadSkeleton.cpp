/*
 * Builds the complete skeleton data from a JSON text. The parts are read in the order in which
 * they refer to each other: bones, slots, constraints, then the row of numbers made from the setup
 * pose, then skins, events and animations. Each bone, slot and constraint adds its record and its
 * setup pose together, so that both share one index. The version is settled first, because
 * animation keys are read differently before and after 4.0. What the skeleton cannot do without
 * fails, while unsupported parts only leave a remark.
 */
#include "skeleton/ReadSkeleton.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "json/FileError.h"
#include "skeleton/FileReading.h"
#include "skeleton/ReadAnimations.h"
#include "skeleton/ReadSkins.h"

namespace skeleton {

namespace {

// The limit for constraints holds for each kind by itself, as the lists are checked one by one.
constexpr std::size_t MOST_BONES = 10'000, MOST_SLOTS = 10'000, MOST_CONSTRAINTS = 1'000;

/** 308 for "3.8.99"; 0 when the text does not begin with two numbers. */
int ReadVersion(std::string_view text) {
    // Only major and minor count, and what follows them is ignored.
    int major = 0, minor = 0;
    const char* end = text.data() + text.size();
    // from_chars stops at the first character that is no digit, which has to be the dot. Testing
    // for the end comes first, so an empty text is not read.
    const auto dot = std::from_chars(text.data(), end, major).ptr;
    if (dot == end || *dot != '.' || std::from_chars(dot + 1, end, minor).ec != std::errc()) return 0;
    // The minor number gets two digits, so "4.1" is 401, and the clamp keeps a large one from
    // spilling into the major number.
    return std::clamp(major, 0, 1000) * 100 + std::clamp(minor, 0, 99);
}

/** Older files call the value of a rotation key `angle`. */
int GuessVersion(const JsonValue& animations) {
    for (const auto& animation : animations.Members()) {
        for (const auto& bone : animation.Value["bones"].Members()) {
            for (const auto& key : bone.Value["rotate"].Elements()) {
                // One such key settles it for the whole file. Any number below 400 would have the
                // same effect on curves and angles in the animations.
                if (key.Value["angle"]) return 308;
            }
        }
    }
    // Also the answer for a file without rotation keys, whose curves are then read as absolute.
    return 401;
}

class SkeletonReader {
  public:
    SkeletonReader(const JsonValue& root, FileReading& reading) : root_(root), reading_(reading), data_(reading.Data) {}

    void Read() {
        // First, since the version it finds decides how the animations are read.
        ReadFacts();
        ReadBones();
        ReadSlots();
        ReadConstraints();
        // The row's places follow from the numbers of bones, slots and constraints, so nothing may
        // be added to the setup pose after this.
        data_.Row = NumberRow(data_.Setup);
        data_.SetupNumbers = data_.Row.Read(data_.Setup);
        // Animations look up attachments in the skins, and the check after this needs them too.
        ReadSkins(root_["skins"], reading_);
        CheckSetupAttachments();
        // Must come before the animations, whose event keys start from these definitions.
        ReadEvents();
        ReadAnimations(root_["animations"], reading_);
        if (root_["physics"]) reading_.Remark("physics constraints are not supported");
        if (root_["constraints"]) reading_.Remark("the newer list of constraints is not supported");
    }

  private:
    void ReadFacts() {
        const JsonValue facts = root_["skeleton"];
        data_.Version = facts["spine"].Text("");
        data_.Hash = facts["hash"].Text("");
        data_.X = facts["x"].Number(0) * reading_.Scale;
        data_.Y = facts["y"].Number(0) * reading_.Scale;
        data_.Width = facts["width"].Number(0) * reading_.Scale;
        data_.Height = facts["height"].Number(0) * reading_.Scale;
        reading_.Version = ReadVersion(data_.Version);
        // 0 stands for a missing or unreadable version, which would otherwise count as older than
        // 4.0.
        if (reading_.Version == 0) reading_.Version = GuessVersion(root_["animations"]);
    }

    void ReadBones() {
        const JsonValue bones = root_["bones"];
        if (!bones || bones.Size() == 0) bones.Fail("there are no bones");
        if (bones.Size() > MOST_BONES) bones.Fail("there are too many bones");
        for (const auto& [_, json] : bones.Elements()) {
            const int index = static_cast<int>(data_.Bones.size());
            Bone& bone = data_.Bones.emplace_back();
            bone.Name = json["name"].Text();
            if (const JsonValue parent = json["parent"]) {
                // The bone's own name is not in the index yet, so a lookup there cannot make it
                // its own parent.
                bone.Parent = reading_.Bone(parent);
            } else if (index > 0) {
                // This leaves exactly one root, at index 0.
                json.Fail("only the first bone can do without a parent");
            }
            // Checked before the name is added, or the bone would find itself.
            if (data_.FindBone(bone.Name) >= 0) json.Fail("there is another bone of that name");
            data_.BoneNames.Add(bone.Name, index);
            bone.Length = json["length"].Number(0) * reading_.Scale;
            bone.SkinOnly = json["skin"].Bool(false);
            // Only the place is a length and gets scaled. The list grows in step with data_.Bones,
            // so one index fits both.
            data_.Setup.Bones.push_back({json["x"].Number(0) * reading_.Scale, json["y"].Number(0) * reading_.Scale,
                                         json["rotation"].Number(0), json["scaleX"].Number(1), json["scaleY"].Number(1),
                                         json["shearX"].Number(0), json["shearY"].Number(0)});
            const JsonValue inherit = json["inherit"];
            // The same setting may be called "inherit" or "transform"; the first is preferred.
            data_.Setup.Inherits.push_back(ReadInherit(inherit ? inherit : json["transform"], reading_));
        }
    }

    void ReadSlots() {
        const JsonValue slots = root_["slots"];
        if (slots.Size() > MOST_SLOTS) slots.Fail("there are too many slots");
        for (const auto& [_, json] : slots.Elements()) {
            const int index = static_cast<int>(data_.Slots.size());
            Slot& slot = data_.Slots.emplace_back();
            slot.Name = json["name"].Text();
            slot.Bone = reading_.Bone(json["bone"]);
            slot.Attachment = json["attachment"].Text("");
            slot.Blend = reading_.Choose(json["blend"], Blend::Normal,
                                         {{"normal", Blend::Normal},
                                          {"additive", Blend::Additive},
                                          {"multiply", Blend::Multiply},
                                          {"screen", Blend::Screen}});
            data_.SlotNames.Add(slot.Name, index);
            SlotColor& color = data_.Setup.Colors.emplace_back();
            if (json["color"]) color.Light = ReadColor(json["color"]);
            if (const JsonValue dark = json["dark"]) {
                // Noted separately, because a dark colour of black has the same numbers as none.
                slot.HasDark = true;
                // Only its three colour parts are kept, as there is a single alpha, the light one.
                const Color read = ReadColor(dark);
                color.DarkR = read.R, color.DarkG = read.G, color.DarkB = read.B;
            }
        }
        data_.Setup.DrawOrder.resize(data_.Slots.size());
        // In the setup pose slots are drawn in the order of the file. Draw order keys count their
        // offsets from these places.
        std::iota(data_.Setup.DrawOrder.begin(), data_.Setup.DrawOrder.end(), 0);
    }

    // Holds all that belongs to one constraint until sorting is done, so that its three records
    // move together.
    struct OrderedConstraint {
        int Order;
        std::string_view Kind;
        skeleton::Constraint Constraint;
        ConstraintPose Pose;
        IkSwitches Switches;
    };

    void ReadConstraints() {
        std::vector<OrderedConstraint> found;
        for (const std::string_view kind : {"ik", "transform", "path"}) {
            const JsonValue list = root_[kind];
            if (list.Size() > MOST_CONSTRAINTS) list.Fail("there are too many constraints");
            for (const auto& [_, json] : list.Elements()) {
                OrderedConstraint& constraint = found.emplace_back();
                constraint.Order = json["order"].Integer(0);
                constraint.Kind = kind;
                ReadCommon(json, kind == "path", constraint.Constraint);
                if (kind == "ik") ReadIk(json, constraint);
                if (kind == "transform") ReadTransform(json, constraint);
                if (kind == "path") ReadPath(json, constraint);
            }
        }
        // Constraints of all kinds are put into one order. Equal numbers keep the order of
        // reading: ik, transform, path, and within a kind that of the file.
        std::ranges::stable_sort(found, {}, &OrderedConstraint::Order);
        for (OrderedConstraint& constraint : found) {
            // Names are indexed only now, when the final places are known, and before the move
            // below empties the constraint.
            reading_.ConstraintNames[constraint.Kind].Add(constraint.Constraint.Name,
                                                          static_cast<int>(data_.Constraints.size()));
            data_.Constraints.push_back(std::move(constraint.Constraint));
            data_.Setup.Constraints.push_back(constraint.Pose);
            data_.Setup.Switches.push_back(constraint.Switches);
        }
    }

    void ReadCommon(const JsonValue& json, bool followsPath, Constraint& constraint) {
        constraint.Name = json["name"].Text();
        constraint.SkinOnly = json["skin"].Bool(false);
        // A path constraint aims at a slot, the others at a bone.
        constraint.Target = followsPath ? reading_.Slot(json["target"]) : reading_.Bone(json["target"]);
        const JsonValue bones = json["bones"];
        // One bone may be given as a plain text instead of a list.
        if (bones.IsText()) constraint.Bones = {reading_.Bone(bones)};
        if (bones.IsArray()) {
            for (const auto& [_, name] : bones.Elements()) constraint.Bones.push_back(reading_.Bone(name));
        }
        if (constraint.Bones.empty()) json.Fail("the constraint has no bones");

        // Finds the bones that move with the constraint: its own and all below them. Each is
        // paired with its place in constraint.Bones, or -1 if it is only a descendant. In a chain
        // 0, 1, 2 with the constraint on 1, this gives {1, 0} and {2, -1}.
        std::vector<bool> affected(data_.Bones.size());
        std::vector<int> places(data_.Bones.size(), -1);
        for (std::size_t i = 0; i < constraint.Bones.size(); ++i) {
            affected[constraint.Bones[i]] = true;
            places[constraint.Bones[i]] = static_cast<int>(i);
        }
        for (std::size_t i = 0; i < affected.size(); ++i) {
            const int parent = data_.Bones[i].Parent;
            // A single pass reaches grandchildren too, as long as parents stand before their
            // children.
            if (parent >= 0 && affected[parent]) affected[i] = true;
            if (affected[i]) constraint.Affected.push_back({static_cast<int>(i), places[i]});
        }
        // The list can take in nearly every bone for each constraint, so the total may far exceed
        // the size of the file.
        reading_.Spend(constraint.Affected.size(), json);
    }

    void ReadIk(const JsonValue& json, OrderedConstraint& constraint) {
        const std::vector<int>& bones = constraint.Constraint.Bones;
        // With two bones the second must be a direct child of the first, in that order.
        if (bones.size() > 2 || (bones.size() == 2 && data_.Bones[bones[1]].Parent != bones[0])) {
            json["bones"].Fail("expected one bone, or a bone and its child");
        }
        constraint.Constraint.Content = IkConstraint{json["uniform"].Bool(false)};
        constraint.Pose.MixRotation = json["mix"].Number(1);
        // A length, scaled like the keys for softness.
        constraint.Pose.Softness = json["softness"].Number(0) * reading_.Scale;
        constraint.Switches = {json["bendPositive"].Bool(true), json["compress"].Bool(false),
                               json["stretch"].Bool(false)};
    }

    void ReadTransform(const JsonValue& json, OrderedConstraint& constraint) {
        TransformConstraint transform;
        transform.Local = json["local"].Bool(false);
        transform.Relative = json["relative"].Bool(false);
        transform.Offset.X = json["x"].Number(0) * reading_.Scale;
        transform.Offset.Y = json["y"].Number(0) * reading_.Scale;
        transform.Offset.Rotation = json["rotation"].Number(0);
        // An offset, so an absent scale is 0 and not 1 as in a bone's pose.
        transform.Offset.ScaleX = json["scaleX"].Number(0);
        transform.Offset.ScaleY = json["scaleY"].Number(0);
        transform.Offset.ShearY = json["shearY"].Number(0);
        constraint.Constraint.Content = transform;
        ReadMixes(json, constraint.Pose);
    }

    void ReadPath(const JsonValue& json, OrderedConstraint& constraint) {
        using Spacing = PathConstraint::Spacing;
        using Rotate = PathConstraint::Rotate;
        PathConstraint path;
        path.PercentPosition = reading_.Choose(json["positionMode"], true, {{"percent", true}, {"fixed", false}});
        path.SpacingMode = reading_.Choose(json["spacingMode"], Spacing::Length,
                                           {{"length", Spacing::Length},
                                            {"fixed", Spacing::Fixed},
                                            {"percent", Spacing::Percent},
                                            {"proportional", Spacing::Proportional}});
        path.RotateMode = reading_.Choose(
            json["rotateMode"], Rotate::Tangent,
            {{"tangent", Rotate::Tangent}, {"chain", Rotate::Chain}, {"chainScale", Rotate::ChainScale}});
        path.Rotation = json["rotation"].Number(0);
        constraint.Constraint.Content = path;
        ReadMixes(json, constraint.Pose);
        // The modes must be set before this, because the factors for position and spacing depend
        // on them.
        constraint.Pose.Position = json["position"].Number(0) * PositionScale(path, reading_.Scale);
        constraint.Pose.Spacing = json["spacing"].Number(0) * SpacingScale(path, reading_.Scale);
    }

    void CheckSetupAttachments() {
        for (std::size_t slot = 0; slot < data_.Slots.size(); ++slot) {
            const std::string& key = data_.Slots[slot].Attachment;
            const auto has = [&](const auto& skin) { return skin->Find(static_cast<int>(slot), key) != nullptr; };
            // An empty key means that the slot starts with nothing to show. One skin having the
            // attachment is enough, and a missing one is no reason to stop.
            if (!key.empty() && std::ranges::none_of(data_.Skins, has)) {
                reading_.Remark("slot '" + data_.Slots[slot].Name + "': no skin has its attachment '" + key + "'");
            }
        }
    }

    void ReadEvents() {
        for (const auto& [name, json] : root_["events"].Members()) {
            reading_.EventNames.Add(name, static_cast<int>(data_.Events.size()));
            Event& event = data_.Events.emplace_back();
            event.Name = name;
            // The values from here on are the defaults for keys that leave them out.
            event.Int = json["int"].Integer(0);
            event.Float = json["float"].Number(0);
            if (json["string"]) event.String = std::make_shared<std::string>(json["string"].Text());
            if (json["audio"]) event.Audio = std::make_shared<std::string>(json["audio"].Text());
            event.Volume = json["volume"].Number(1);
            event.Balance = json["balance"].Number(0);
        }
    }

    const JsonValue& root_;
    FileReading& reading_;
    SkeletonData& data_;
};

}  // namespace

std::shared_ptr<const SkeletonData> ReadSkeleton(const std::string& file, std::string_view text, const Atlas& atlas,
                                                 float scale) {
    // Skips white space and the bytes of a UTF-8 byte order mark.
    const auto first = text.find_first_not_of("\xEF\xBB\xBF \t\r\n");
    // A skeleton is a JSON object, so anything but a brace is turned down before parsing, also a
    // text with nothing in it.
    if (first == text.npos || text[first] != '{') {
        throw jsontext::FileError(file, "first byte", "this is no JSON; skeletons in binary form cannot be read");
    }
    auto data = std::make_shared<SkeletonData>();
    data->Name = file;
    data->Pages = atlas.Pages();
    FileReading reading(*data, atlas, scale);
    const jsontext::Document document(file, text);
    // The reader keeps a reference to the root, so it is built and used within one statement.
    SkeletonReader(document.Root(), reading).Read();
    return data;
}

}  // namespace skeleton
