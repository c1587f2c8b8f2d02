/*
 * Turns the animations of a skeleton's JSON into tracks over the pose's row of numbers and into
 * lists of values that switch at their keys. Number keys go through one routine, which converts
 * them to pose units, stores their times once for all numbers of a list and makes beziers of their
 * curves; the rest goes through a second one that keeps times and values side by side. Names are
 * looked up and tables sized by the row, so bones, slots, constraints, skins, events and the row
 * must be ready first. Unknown names leave a remark, broken keys fail.
 */
#include "skeleton/ReadAnimations.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace skeleton {

namespace {

/** A number of the pose that keys change: pose value = Base + Factor * key value. */
struct Target {
    // Index in the row that NumberRow lays out, not the index of a bone or slot.
    std::size_t Number;
    // A setup rotation of 30 as Base turns a key of 10 into 40; a setup scale of 2 as Factor turns
    // a key of 1.5 into 3.
    float Base = 0, Factor = 1;
};

// Two-colour keys need the most: four light numbers and three dark ones. A kind of key with more
// targets would overrun KeyValues and the curve's Numbers, so raise this first.
constexpr std::size_t MOST_TARGETS = 7;
using KeyValues = std::array<float, MOST_TARGETS>;

// Places of numbers within their records, where they are not counted from the first.
constexpr std::size_t DARK = offsetof(SlotColor, DarkR) / sizeof(float);
// The six mixes come first, so this is 6, and position and spacing follow as 7 and 8.
constexpr std::size_t SOFTNESS = offsetof(ConstraintPose, Softness) / sizeof(float);
constexpr std::size_t POSITION = offsetof(ConstraintPose, Position) / sizeof(float);
constexpr std::size_t SPACING = offsetof(ConstraintPose, Spacing) / sizeof(float);

/** Keys that change neighbouring numbers of a bone's pose. */
struct BoneKind {
    std::string_view Name;
    // "scale" has 3 and 2, which picks ScaleX and ScaleY. Inserting a member in BonePose shifts
    // these numbers and must be followed here.
    std::size_t First, Count;  // in the order of BonePose
    // What a key means when it leaves the value out: 1 for scales, which multiply the setup pose,
    // and 0 for the rest, which are added to it.
    float Absent;
};
constexpr BoneKind BONE_KINDS[] = {
    {"rotate", 2, 1, 0},     {"translate", 0, 2, 0}, {"scale", 3, 2, 1},  {"shear", 5, 2, 0},  {"translatex", 0, 1, 0},
    {"translatey", 1, 1, 0}, {"scalex", 3, 1, 1},    {"scaley", 4, 1, 1}, {"shearx", 5, 1, 0}, {"sheary", 6, 1, 0}};

/** What a key says about the way to the next one. */
struct Curve {
    // Fractions are four numbers measured on the way from one key to the next and shared by all
    // values of the key. Absolute curves have four numbers for each value, given as times and key
    // values.
    enum class Kind { Straight, Stepped, Fractions, Absolute } Kind = Kind::Straight;
    // Fractions fill only the first four places, absolute curves four per value.
    std::array<float, 4 * MOST_TARGETS> Numbers{};

    Curve() = default;
    // `groups` is how many values each key holds. A missing curve stays straight, and so does a
    // text other than "stepped".
    Curve(const JsonValue& key, std::size_t groups, int version) {
        const JsonValue curve = key["curve"];
        if (!curve) return;
        if (curve.IsText()) {
            if (curve.Text() == "stepped") Kind = Kind::Stepped;
        } else if (curve.IsNumber()) {
            Kind = Kind::Fractions;
            // Here the four numbers are spread over members of the key itself, and those left out
            // fall back to 0, 1 and 1.
            Numbers = {curve.Number(), key["c2"].Number(0), key["c3"].Number(1), key["c4"].Number(1)};
        } else {
            Kind = version < 400 ? Kind::Fractions : Kind::Absolute;
            // A translate key with an absolute curve needs 8 numbers, four for x and then four for
            // y; with fractions it needs 4.
            const std::size_t needed = Kind == Kind::Absolute ? 4 * groups : 4;
            if (curve.Size() < needed) curve.Fail("the curve is too short");
            std::size_t i = 0;
            for (const auto& [_, number] : curve.Elements()) {
                // Surplus numbers are ignored, which also keeps the index within the array.
                if (i < needed) Numbers[i++] = number.Number();
            }
        }
    }
};

/** When the last of all keys stands, also of those that are left out. */
double LastTime(const JsonValue& json) {
    // Starting at 0 means that an animation without keys lasts 0 and negative times do not count.
    double last = 0;
    if (json.IsObject()) {
        for (const auto& [name, value] : json.Members()) {
            // Only a number called "time" counts as one; anything else by that name is searched
            // like every other member.
            last = std::max(last, name == "time" && value.IsNumber() ? value.PreciseNumber(0) : LastTime(value));
        }
    } else if (json.IsArray()) {
        for (const auto& [_, key] : json.Elements()) {
            // Lists of keys hold objects. An array of plain numbers, such as a curve or vertices,
            // is given up at its first element instead of being walked through.
            if (!key.IsObject()) break;
            last = std::max(last, LastTime(key));
        }
    }
    return last;
}

// One reader serves all animations of a file. Read points animation_ at the current one, and the
// other methods add to that.
class AnimationReader {
  public:
    // The tables get one place per number of the row, so the row must be final by now. Their zeros
    // mean "no animation yet", see AddTrack.
    explicit AnimationReader(FileReading& reading)
        : reading_(reading), data_(reading.Data), trackOf_(data_.Row.Size), animationOf_(data_.Row.Size) {}

    void Read(std::string_view name, const JsonValue& json) {
        // The size before appending is the index the new animation will get.
        data_.AnimationNames.Add(name, static_cast<int>(data_.Animations.size()));
        // The pointer holds during this call because nothing below appends to the list of
        // animations.
        animation_ = &data_.Animations.emplace_back();
        animation_->Name = name;
        animation_->Duration = LastTime(json);
        for (const auto& [bone, kinds] : json["bones"].Members()) {
            if (const int index = Find(data_.BoneNames, "bone", bone); index >= 0) ReadBone(index, kinds);
        }
        for (const auto& [slot, kinds] : json["slots"].Members()) {
            if (const int index = Find(data_.SlotNames, "slot", slot); index >= 0) ReadSlot(index, kinds);
        }
        ForEachConstraint(json, "ik", [&](int index, const JsonValue& keys) { ReadIk(index, keys); });
        ForEachConstraint(json, "transform", [&](int index, const JsonValue& keys) { ReadTransform(index, keys); });
        ForEachConstraint(json, "path", [&](int index, const JsonValue& kinds) { ReadPath(index, kinds); });

        // Vertex keys come in two layouts, directly under "deform" or within "attachments" beside
        // sequences. Both end in ReadVertices.
        ForEachAttachment(json["deform"], [&](int slot, const Attachment& attachment, const JsonValue& keys) {
            ReadVertices(slot, attachment, keys);
        });
        ForEachAttachment(json["attachments"], [&](int slot, const Attachment& attachment, const JsonValue& kinds) {
            if (kinds["deform"]) ReadVertices(slot, attachment, kinds["deform"]);
            if (kinds["sequence"]) ReadSequence(slot, attachment, kinds["sequence"]);
        });
        const JsonValue order = json["drawOrder"];
        // Either spelling of the member is accepted, and "drawOrder" is preferred if both are
        // there.
        ReadDrawOrder(order ? order : json["draworder"]);
        ReadEvents(json["events"]);
        if (json["physics"]) reading_.Remark("keys of physics constraints are not supported");
    }

  private:
    // Answers a negative number after leaving a remark, so callers must test the index before
    // using it.
    int Find(const NameIndex& names, const std::string& what, std::string_view name) {
        const int index = names.Find(name);
        if (index < 0) reading_.Remark("animation keys name a missing " + what + " '" + std::string(name) + "'");
        return index;
    }

    template <class Take>
    void ForEachConstraint(const JsonValue& json, std::string_view kind, Take take) {
        for (const auto& [name, keys] : json[kind].Members()) {
            // Names are kept by kind, so constraints of different kinds may share a name. The
            // index nevertheless counts through the constraints of all kinds.
            const int index = Find(reading_.ConstraintNames[kind], std::string(kind) + " constraint", name);
            if (index >= 0) take(index, keys);
        }
    }

    template <class Take>
    void ForEachAttachment(const JsonValue& skins, Take take) {
        for (const auto& [skinName, slots] : skins.Members()) {
            const int skin = Find(data_.SkinNames, "skin", skinName);
            if (skin < 0) continue;
            for (const auto& [slotName, attachments] : slots.Members()) {
                const int slot = Find(data_.SlotNames, "slot", slotName);
                if (slot < 0) continue;
                for (const auto& [key, keys] : attachments.Members()) {
                    // The key is looked up within this skin and slot only, so the same name
                    // elsewhere is another attachment with keys of its own.
                    if (const auto attachment = data_.Skins[skin]->Find(slot, key)) {
                        take(slot, *attachment, keys);
                    } else {
                        reading_.Remark("animation keys name a missing attachment '" + std::string(key) + "'");
                    }
                }
            }
        }
    }

    /** Appends the key's time. The first key of the list is `first`. */
    void AddTime(std::vector<float>& times, std::size_t first, const JsonValue& key) {
        const float time = key["time"].Number(0);
        // Number lists share one vector of times, so `first` keeps the first key from being
        // compared with the previous list's last one. Equal times are allowed.
        if (times.size() > first && time < times.back()) key.Fail("the keys are not sorted by time");
        times.push_back(time);
    }

    /** Whether the next curve belongs to the last key, which leads nowhere. */
    bool IsLast(std::size_t keyCount) const { return curves_.size() + 1 == keyCount; }

    /** The curve's part for one number that goes from start to end. */
    static Transition AddTransition(std::vector<Bezier>& beziers, const Curve& curve, std::size_t group, float time,
                                    float nextTime, float start, float end, Target target) {
        if (curve.Kind == Curve::Kind::Stepped) return STEPPED;
        // Two keys at the same time leave no way between them, and the absolute case below would
        // divide by 0.
        if (curve.Kind == Curve::Kind::Straight || nextTime <= time) return STRAIGHT;
        Bezier bezier;
        if (curve.Kind == Curve::Kind::Fractions) {
            const float* c = curve.Numbers.data();
            // With c = 0.25, 0.1, 0.75, 0.9 on the way from 10 to 30 this gives 0.25, 12, 0.75,
            // 28: times stay fractions, values become pose values.
            bezier = {c[0], start + (end - start) * c[1], c[2], start + (end - start) * c[3]};
        } else {
            // The second value of a key, group 1, uses the numbers 4 to 7.
            const float* c = &curve.Numbers[4 * group];
            const float duration = nextTime - time;
            // Times become fractions too: between keys at 2 and 4, a handle at 2.5 lies at 0.25.
            // Values are key values and need the same Base and Factor as the keys.
            bezier = {(c[0] - time) / duration, target.Base + target.Factor * c[1], (c[2] - time) / duration,
                      target.Base + target.Factor * c[3]};
        }
        beziers.push_back(bezier);
        // The index counts within the vector passed in, so the transition only has a meaning
        // together with that vector.
        return static_cast<Transition>(beziers.size() - 1);
    }

    /** Reads keys that each hold a value for every target; read(key) answers these values. */
    template <class Read>
    void ReadNumbers(const JsonValue& keys, std::span<const Target> targets, Read read, bool shortWayRound = false) {
        const std::size_t count = keys.Size(), width = targets.size();
        if (count == 0) return;
        std::vector<float>& times = animation_->Times;
        const std::size_t firstTime = times.size(), firstKey = animation_->Keys.size();
        // Both buffers must be empty at the start: IsLast counts the curves, and the turning below
        // looks at the value before.
        values_.clear();
        curves_.clear();
        for (const auto& [_, key] : keys.Elements()) {
            AddTime(times, firstTime, key);
            KeyValues values = read(key);
            // Each angle is set relative to the one before, as already adjusted: 170 followed by
            // -170 becomes 170 + Wrap(-340). The first key keeps its number.
            if (shortWayRound && !values_.empty()) values[0] = values_.back()[0] + Wrap(values[0] - values_.back()[0]);
            values_.push_back(values);
            // This must stay after the reading of earlier keys and add exactly one curve per key,
            // since IsLast goes by the number of curves. The last key's curve is not even looked
            // at.
            curves_.push_back(IsLast(count) ? Curve() : Curve(key, width, reading_.Version));
        }
        // Keys are stored number by number, because each number gets its own track. Three
        // translate keys give 3 times and 6 keys: all x first, then all y from firstKey + 3 on.
        // Both tracks point at the same times.
        for (std::size_t i = 0; i < width; ++i) {
            const Target& target = targets[i];
            for (std::size_t key = 0; key < count; ++key) {
                const float value = target.Base + target.Factor * values_[key][i];
                // Stands for the last key, which has no next value to go to.
                Transition next = STEPPED;
                if (key + 1 < count) {
                    const float nextValue = target.Base + target.Factor * values_[key + 1][i];
                    next = AddTransition(animation_->Beziers, curves_[key], i, times[firstTime + key],
                                         times[firstTime + key + 1], value, nextValue, target);
                }
                animation_->Keys.push_back({value, next});
            }
            AddTrack({static_cast<std::uint32_t>(target.Number), static_cast<std::uint32_t>(firstTime),
                      static_cast<std::uint32_t>(firstKey + i * count), static_cast<std::uint32_t>(count)});
        }
    }

    /** When two kinds of keys move the same number, the later ones win. */
    void AddTrack(const Animation::NumberTrack& track) {
        // The current animation is already in the list, so this is at least 1 and never equals the
        // initial 0. As it grows with each animation, the tables need no clearing in between.
        const std::size_t animation = data_.Animations.size();
        if (animationOf_[track.Number] == animation) {
            // "translatex" after "translate" takes over the track of x in place, so a number has
            // at most one track per animation.
            animation_->Numbers[trackOf_[track.Number]] = track;
            return;
        }
        animationOf_[track.Number] = animation;
        trackOf_[track.Number] = animation_->Numbers.size();
        animation_->Numbers.push_back(track);
    }

    void ReadBone(int bone, const JsonValue& kinds) {
        const BonePose& setup = data_.Setup.Bones[bone];
        // Each bone has 7 numbers, so bone 2 starts at 14.
        const std::size_t first = bone * NumberRow::BONE;
        // In the order of BonePose, which BONE_KINDS counts on. Places, rotation and shear are
        // added to the setup pose, scales multiply it. Only places are lengths and take the file's
        // scale.
        const std::array<Target, NumberRow::BONE> targets{{{first, setup.X, reading_.Scale},
                                                           {first + 1, setup.Y, reading_.Scale},
                                                           {first + 2, setup.Rotation},
                                                           {first + 3, 0, setup.ScaleX},
                                                           {first + 4, 0, setup.ScaleY},
                                                           {first + 5, setup.ShearX},
                                                           {first + 6, setup.ShearY}}};
        for (const auto& member : kinds.Members()) {
            const auto kind = std::ranges::find(BONE_KINDS, member.Key, &BoneKind::Name);
            if (kind != std::end(BONE_KINDS)) {
                const auto read = [&](const JsonValue& key) {
                    // The value for an absent member depends on the kind, so a scale key with only
                    // x leaves y at its setup scale.
                    const auto number = [&](const char* name) { return key[name].Number(kind->Absent); };
                    if (kind->Count == 2) return KeyValues{number("x"), number("y")};
                    return KeyValues{number(key["angle"] ? "angle" : "value")};
                };
                // Files before 4.0 need the adjustment of angles in ReadNumbers; later ones keep
                // their angles as written, so a key may ask for several turns.
                const bool shortWayRound = kind->Name == "rotate" && reading_.Version < 400;
                // For "scale" this passes the targets 3 and 4, which match the x and y that `read`
                // answers.
                ReadNumbers(member.Value, std::span(targets).subspan(kind->First, kind->Count), read, shortWayRound);
            } else if (member.Key == "inherit") {
                ReadStepped(bone, member.Value, animation_->Inherits,
                            [&](const JsonValue& key) { return ReadInherit(key["inherit"], reading_); });
            } else {
                reading_.Remark("bone keys of kind '" + std::string(member.Key) + "' are not supported");
            }
        }
    }

    template <class Value, class Read>
    void ReadStepped(int target, const JsonValue& keys, std::vector<SteppedKeys<Value>>& lists, Read read) {
        // A target without keys gets no entry at all.
        if (keys.Size() == 0) return;
        SteppedKeys<Value>& list = lists.emplace_back();
        list.Target = target;
        ReadStepped(keys, list, read);
    }
    template <class Value, class Read>
    void ReadStepped(const JsonValue& keys, SteppedKeys<Value>& list, Read read) {
        for (const auto& [_, key] : keys.Elements()) {
            // The time must go in before read is called, because ReadSequence takes it from the
            // end of the list.
            AddTime(list.Times, 0, key);
            list.Values.push_back(read(key));
        }
    }

    void ReadSlot(int slot, const JsonValue& kinds) {
        // Slots follow all bones in the row.
        const std::size_t light = data_.Row.FirstSlot + slot * NumberRow::SLOT;
        const std::size_t dark = data_.Row.FirstSlot + slot * NumberRow::SLOT + DARK;
        // These targets keep Base 0 and Factor 1: a colour key replaces the setup colour instead
        // of changing it.
        const Target r{light}, g{light + 1}, b{light + 2}, a{light + 3};
        const Target darkR{dark}, darkG{dark + 1}, darkB{dark + 2};
        const auto color = [](const JsonValue& key, std::string_view member) {
            return key[member] ? ReadColor(key[member]) : Color{};
        };
        for (const auto& [kind, keys] : kinds.Members()) {
            if (kind == "attachment") {
                // A key without a name stores an empty text.
                ReadStepped(slot, keys, animation_->Attachments,
                            [](const JsonValue& key) { return std::string(key["name"].Text("")); });
            } else if (kind == "color" || kind == "rgba" || kind == "rgb") {
                const std::array targets{r, g, b, a};
                // "rgb" passes only the first three targets. The alpha in KeyValues is then never
                // read, and a track from "alpha" keys stays as it is.
                ReadNumbers(keys, std::span(targets).first(kind == "rgb" ? 3 : 4), [&](const JsonValue& key) {
                    const Color c = color(key, "color");
                    return KeyValues{c.R, c.G, c.B, c.A};
                });
            } else if (kind == "alpha") {
                ReadNumbers(keys, std::array{a},
                            [](const JsonValue& key) { return KeyValues{key["value"].Number(0)}; });
            } else if (kind == "twoColor" || kind == "rgba2") {
                // The order of targets, of values and of the curve's groups must agree. Dark red
                // is group 4 here but group 3 for "rgb2", which has no alpha.
                ReadNumbers(keys, std::array{r, g, b, a, darkR, darkG, darkB}, [&](const JsonValue& key) {
                    const Color c = color(key, "light"), d = color(key, "dark");
                    return KeyValues{c.R, c.G, c.B, c.A, d.R, d.G, d.B};
                });
            } else if (kind == "rgb2") {
                ReadNumbers(keys, std::array{r, g, b, darkR, darkG, darkB}, [&](const JsonValue& key) {
                    const Color c = color(key, "light"), d = color(key, "dark");
                    return KeyValues{c.R, c.G, c.B, d.R, d.G, d.B};
                });
            } else {
                reading_.Remark("slot keys of kind '" + std::string(kind) + "' are not supported");
            }
        }
    }

    // With 9 numbers each, constraint 2 starts 18 places after the first.
    std::size_t FirstOf(int constraint) const { return data_.Row.FirstConstraint + constraint * NumberRow::CONSTRAINT; }

    // The same keys are read twice: mix and softness as numbers that can follow curves, the
    // switches as values that jump. Each pass stores its own times.
    void ReadIk(int constraint, const JsonValue& keys) {
        const std::size_t first = FirstOf(constraint);
        // The first mix of the record is the one inverse kinematics uses. Softness is a length,
        // hence the scale.
        const std::array targets{Target{first}, Target{first + SOFTNESS, 0, reading_.Scale}};
        ReadNumbers(keys, targets, [](const JsonValue& key) {
            return KeyValues{key["mix"].Number(1), key["softness"].Number(0)};
        });
        ReadStepped(constraint, keys, animation_->Switches, [](const JsonValue& key) {
            return IkSwitches{key["bendPositive"].Bool(true), key["compress"].Bool(false), key["stretch"].Bool(false)};
        });
    }

    void ReadTransform(int constraint, const JsonValue& keys) {
        const std::size_t first = FirstOf(constraint);
        const std::array targets{Target{first},     Target{first + 1}, Target{first + 2},
                                 Target{first + 3}, Target{first + 4}, Target{first + 5}};
        ReadNumbers(keys, targets, [](const JsonValue& key) {
            // A fresh record per key, so that nothing is carried over from the key before.
            ConstraintPose pose;
            ReadMixes(key, pose);
            return KeyValues{pose.MixRotation, pose.MixX, pose.MixY, pose.MixScaleX, pose.MixScaleY, pose.MixShearY};
        });
    }

    void ReadPath(int constraint, const JsonValue& kinds) {
        const std::size_t first = FirstOf(constraint);
        // The index was found among the path constraints, so the content is of this type; std::get
        // would throw otherwise.
        const auto& path = std::get<PathConstraint>(data_.Constraints[constraint].Content);
        const auto single = [&](std::string_view kind, std::size_t place, float factor) {
            ReadNumbers(kinds[kind], std::array{Target{first + place, 0, factor}}, [&](const JsonValue& key) {
                // The value may stand under the name of its kind, such as "position", or under
                // "value".
                const JsonValue older = key[kind];
                return KeyValues{older ? older.Number() : key["value"].Number(0)};
            });
        };
        // Whether these are lengths depends on the path's modes. The setup pose uses the same two
        // functions, so keys and setup agree in units.
        single("position", POSITION, PositionScale(path, reading_.Scale));
        single("spacing", SPACING, SpacingScale(path, reading_.Scale));
        const std::array mixes{Target{first}, Target{first + 1}, Target{first + 2}};
        ReadNumbers(kinds["mix"], mixes, [](const JsonValue& key) {
            ConstraintPose pose;
            ReadMixes(key, pose);
            return KeyValues{pose.MixRotation, pose.MixX, pose.MixY};
        });
    }

    void ReadVertices(int slot, const Attachment& attachment, const JsonValue& list) {
        const Vertices* vertices = attachment.Vertices();
        // The lines below use the pointer unchecked and count on Fail not returning.
        if (!vertices) list.Fail("the attachment has no vertices");
        if (list.Size() == 0) return;
        VertexKeys& keys = animation_->Vertices.emplace_back(VertexKeys{slot, attachment.Id, {}, {}, {}});
        curves_.clear();
        for (const auto& [_, json] : list.Elements()) {
            AddTime(keys.Times, 0, json);
            // One group is enough: the curve describes the progress between two shapes, not single
            // coordinates.
            curves_.push_back(IsLast(list.Size()) ? Curve() : Curve(json, 1, reading_.Version));
            keys.Keys.push_back(ReadVertexKey(json, vertices->KeyedCount()));
        }
        // A second pass, because a transition needs the time of the next key as well. The last key
        // keeps the STEPPED it was made with.
        for (std::size_t i = 0; i + 1 < keys.Keys.size(); ++i) {
            // Progress runs from 0 to 1, and the plain target with Base 0 and Factor 1 leaves
            // absolute curve values as they are.
            keys.Keys[i].Next = AddTransition(keys.Beziers, curves_[i], 0, keys.Times[i], keys.Times[i + 1], 0, 1, {0});
        }
    }

    VertexKeys::Key ReadVertexKey(const JsonValue& json, std::size_t pointCount) const {
        const JsonValue numbers = json["vertices"];
        const int offset = json["offset"].Integer(0);
        // Offset and size count single numbers, two per point. The negative case must be tested
        // first, since the sum is unsigned.
        if (offset < 0 || offset + numbers.Size() > 2 * pointCount) json.Fail("there are not so many vertices");
        const std::size_t first = offset / 2, skipped = offset % 2;
        VertexKeys::Key key{STEPPED, static_cast<std::uint32_t>(first), {}};
        // Only the changed stretch is kept. Offset 5 with 4 numbers gives first 2, skipped 1 and
        // (1 + 4 + 1) / 2 = 3 points: the numbers fill Y of the first, both of the second and X of
        // the third.
        key.Offsets.resize((skipped + numbers.Size() + 1) / 2);
        std::size_t i = skipped;
        for (const auto& [_, number] : numbers.Elements()) {
            Point& point = key.Offsets[i / 2];
            (i % 2 == 0 ? point.X : point.Y) = number.Number() * reading_.Scale;
            ++i;
        }
        return key;
    }

    void ReadSequence(int slot, const Attachment& attachment, const JsonValue& list) {
        using Mode = SequenceKeys::Mode;
        if (list.Size() == 0) return;
        SequenceKeys& keys = animation_->Sequences.emplace_back();
        keys.AttachmentId = attachment.Id;
        keys.Keys.Target = slot;
        float delay = 0;
        ReadStepped(list, keys.Keys, [&](const JsonValue& key) {
            // A key without a delay takes over that of the key before it, and the first one falls
            // back to 0.
            delay = key["delay"].Number(delay);
            const Mode mode = reading_.Choose(key["mode"], Mode::Hold,
                                              {{"hold", Mode::Hold},
                                               {"once", Mode::Once},
                                               {"loop", Mode::Loop},
                                               {"pingpong", Mode::PingPong},
                                               {"onceReverse", Mode::OnceReverse},
                                               {"loopReverse", Mode::LoopReverse},
                                               {"pingpongReverse", Mode::PingPongReverse}});
            // The time at the end of the list is this key's own, see ReadStepped. Negative indices
            // become 0.
            return SequenceKeys::Key{keys.Keys.Times.back(), mode, std::max(key["index"].Integer(0), 0), delay};
        });
    }

    void ReadDrawOrder(const JsonValue& list) {
        ReadStepped(list, animation_->DrawOrder, [&](const JsonValue& key) { return ReadOrder(key["offsets"]); });
    }

    std::vector<int> ReadOrder(const JsonValue& offsets) {
        // A key without offsets answers an empty list rather than a written-out order.
        if (offsets.Size() == 0) return {};
        const int count = static_cast<int>(data_.Slots.size());
        // Even a key with one offset needs a list of all slots, so the cost is announced before
        // the list is made.
        reading_.Spend(count, offsets);
        // -1 marks a place that is still free.
        std::vector<int> order(count, -1);
        std::vector<bool> moved(count);
        for (const auto& [_, json] : offsets.Elements()) {
            const int slot = Find(data_.SlotNames, "slot", json["slot"].Text());
            if (slot < 0) continue;
            // Offsets count from the slot's own index. The wider type keeps a huge offset from
            // overflowing before the range is checked.
            const long long place = static_cast<long long>(slot) + json["offset"].Integer(0);
            // Out of range, a place taken twice or a slot moved twice: the whole order is dropped,
            // since no permutation would come out.
            if (place < 0 || place >= count || order[place] >= 0 || moved[slot]) {
                reading_.Remark("a draw order that does not add up");
                return {};
            }
            order[place] = slot;
            moved[slot] = true;
        }
        // Slots that were not moved fill the gaps in their usual order. With four slots and slot 0
        // moved by 2, the result is 1, 2, 0, 3. There are as many gaps as unmoved slots, so `next`
        // cannot run past the end.
        int next = 0;
        for (int& place : order) {
            if (place >= 0) continue;
            while (moved[next]) ++next;
            place = next++;
        }
        return order;
    }

    void ReadEvents(const JsonValue& list) {
        ReadStepped(list, animation_->Events, [&](const JsonValue& key) {
            const std::string_view name = key["name"].Text();
            const int known = Find(reading_.EventNames, "event", name);
            // The event is copied, so each key can override single members and takes the rest from
            // the definition. An unknown event is kept under its name alone.
            Event event = known < 0 ? Event{std::string(name)} : data_.Events[known];
            event.Int = key["int"].Integer(event.Int);
            event.Float = key["float"].Number(event.Float);
            // A new string is made instead of changing the old one, which the definition may
            // share.
            if (key["string"]) event.String = std::make_shared<std::string>(key["string"].Text());
            event.Volume = key["volume"].Number(event.Volume);
            event.Balance = key["balance"].Number(event.Balance);
            return event;
        });
    }

    FileReading& reading_;
    SkeletonData& data_;
    Animation* animation_ = nullptr;
    std::vector<std::size_t> trackOf_, animationOf_;  // by number: its track, and in which animation
    // By key, then by target, still in the file's units.
    std::vector<KeyValues> values_;
    // While keys are being read, its size tells how many are done.
    std::vector<Curve> curves_;
};

}  // namespace

void ReadAnimations(const JsonValue& animations, FileReading& reading) {
    // Spares the list from moving its animations while it grows.
    reading.Data.Animations.reserve(animations.Size());
    AnimationReader reader(reading);
    for (const auto& [name, json] : animations.Members()) reader.Read(name, json);
}

}  // namespace skeleton
