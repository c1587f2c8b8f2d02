// Runs worked examples: skeleton-cases DIR. Each folder in DIR (or DIR itself) holds skeleton files and an
// expected.json with steps to take and the numbers that must come out.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "json/Document.h"
#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"
#include "skeleton/ReadSkeleton.h"

using namespace skeleton;

namespace {

using JsonValue = jsontext::Value;

std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    return {std::istreambuf_iterator<char>(file), {}};
}

std::shared_ptr<const SkeletonData> Load(const std::filesystem::path& folder, std::string_view skeletonFile,
                                         std::string_view atlasFile, float scale) {
    Atlas atlas;
    if (std::filesystem::exists(folder / atlasFile)) {
        const std::vector<PageMaterial> materials(8, {std::make_shared<int>(), 0, 0});
        atlas = Atlas(std::string(atlasFile), ReadText(folder / atlasFile), materials);
    }
    return ReadSkeleton(std::string(skeletonFile), ReadText(folder / skeletonFile), atlas, scale);
}

/** One check: a fresh skeleton, its steps, and the comparison with what is expected. */
class Check {
  public:
    Check(std::shared_ptr<const SkeletonData> data, const JsonValue& json)
        : data_(data), skeleton_(data), state_(data), json_(json) {
        for (const auto& [_, name] : json["separators"].Elements()) separators_.push_back(data->FindSlot(name.Text()));
    }

    /** What differs, a line each. */
    std::string Run() {
        for (const auto& [_, step] : json_["steps"].Elements()) Take(step);
        skeleton_.Update();
        const JsonValue expect = json_["expect"];
        for (const auto& [name, bone] : expect["bones"].Members()) CompareBone(name, bone);
        for (const auto& [name, slot] : expect["slots"].Members()) CompareSlot(name, slot);
        if (expect["inactive"]) CompareInactive(expect["inactive"]);
        if (expect["draw_order"]) CompareOrder(expect["draw_order"]);
        if (expect["parts"]) CompareParts(expect["parts"]);
        if (expect["events"]) CompareEvents(expect["events"]);
        return differences_.str();
    }

  private:
    const Animation& FindAnimation(const JsonValue& name) const {
        const Animation* animation = data_->FindAnimation(name.Text());
        if (!animation) name.Fail("there is no such animation");
        return *animation;
    }
    int FindSlot(std::string_view name) const {
        const int slot = data_->FindSlot(name);
        if (slot < 0) throw std::runtime_error("there is no slot " + std::string(name));
        return slot;
    }

    void Take(const JsonValue& step) {
        if (const JsonValue skins = step["skins"]) Wear(skins);
        if (step["setup"]) skeleton_.SetupSlots();
        if (step["pose"]) {
            skeleton_.Setup();
            AnimationState still(data_);
            still.Play(0, FindAnimation(step["pose"]), false)->SetTrackTime(step["time"].Number(0));
            still.Apply(skeleton_);
        }
        if (step["play"]) {
            const auto entry =
                state_.Play(step["track"].Integer(0), FindAnimation(step["play"]), step["loop"].Bool(false));
            entry->MixDuration = step["mix"].Number(0);
            entry->Alpha = step["alpha"].Number(1);
            if (step["track_time"]) entry->SetTrackTime(step["track_time"].Number());
        }
        if (step["time_scale"]) state_.TimeScale = step["time_scale"].Number();
        if (step["frame"]) {
            state_.Advance(step["frame"].PreciseNumber(0));
            const auto events = state_.Apply(skeleton_);
            events_.insert(events_.end(), events.begin(), events.end());
            skeleton_.Update();
        }
        if (step["bone"]) {
            BonePose& bone = skeleton_.Local().Bones.at(data_->FindBone(step["bone"].Text()));
            bone.X = step["x"].Number(bone.X);
            bone.Y = step["y"].Number(bone.Y);
            bone.Rotation = step["rotation"].Number(bone.Rotation);
            bone.ScaleX = step["scaleX"].Number(bone.ScaleX);
            bone.ScaleY = step["scaleY"].Number(bone.ScaleY);
        }
        if (step["remap"]) {
            const int slot = FindSlot(step["remap"].Text());
            const std::vector<float> size = Numbers(step["texture"]);
            const auto texture =
                WholeTexture(std::make_shared<int>(), static_cast<int>(size.at(0)), static_cast<int>(size.at(1)));
            skeleton_.Show(slot, WithPicture(*skeleton_.SlotAt(slot).Attachment, texture, step["scale"].Number(1)));
        }
    }

    void Wear(const JsonValue& names) {
        std::vector<std::shared_ptr<const Skin>> skins;
        for (const auto& [_, name] : names.Elements()) {
            skins.push_back(data_->FindSkin(name.Text()));
            if (!skins.back()) name.Fail("there is no such skin");
        }
        if (skins.size() == 1) return skeleton_.Wear(skins[0]);
        const auto merged = std::make_shared<Skin>("merged");
        for (const auto& skin : skins) merged->Merge(*skin);
        skeleton_.Wear(merged);
    }

    static std::vector<float> Numbers(const JsonValue& list) {
        std::vector<float> numbers;
        for (const auto& [_, item] : list.Elements()) {
            if (item.IsNumber()) {
                numbers.push_back(item.Number());
            } else {
                for (const float number : Numbers(item)) numbers.push_back(number);
            }
        }
        return numbers;
    }

    template <class Value>
    static std::string Show(const std::vector<Value>& values) {
        std::ostringstream text;
        for (const Value& value : values) text << ' ' << value;
        return text.str();
    }
    template <class Value>
    void Differ(const std::string& what, const std::vector<Value>& expected, const std::vector<Value>& got) {
        differences_ << "    " << what << ": expected" << Show(expected) << ", got" << Show(got) << '\n';
    }

    void Compare(const std::string& what, const JsonValue& expectedJson, const std::vector<float>& got) {
        if (!expectedJson) return;
        const std::vector<float> expected = Numbers(expectedJson);
        const JsonValue tolerance = json_["tolerance"];
        bool same = expected.size() == got.size();
        for (std::size_t i = 0; same && i < got.size(); ++i) {
            const float accepted = tolerance ? tolerance.Number() : 1e-4f * std::max(1.0f, std::abs(expected[i]));
            same = std::abs(expected[i] - got[i]) <= accepted;
        }
        if (!same) Differ(what, expected, got);
    }
    void Compare(const std::string& what, const std::vector<std::string>& expected,
                 const std::vector<std::string>& got) {
        if (expected != got) Differ(what, expected, got);
    }
    static std::vector<std::string> Texts(const JsonValue& list) {
        std::vector<std::string> texts;
        for (const auto& [_, text] : list.Elements()) texts.emplace_back(text.Text());
        return texts;
    }

    void CompareBone(std::string_view name, const JsonValue& expected) {
        const int bone = data_->FindBone(name);
        if (bone < 0) throw std::runtime_error("there is no bone " + std::string(name));
        const Transform& world = skeleton_.World(bone);
        const auto compare = [&](const char* member, Point got) {
            Compare(std::string(name) + "." + member, expected[member], {got.X, got.Y});
        };
        compare("at", world.Origin);
        compare("x_axis", world.XAxis);
        compare("y_axis", world.YAxis);
    }

    /** What the drawing holds of one slot, all others being hidden. */
    DrawList Drawing(int slot) const {
        Skeleton alone = skeleton_;
        for (int other = 0; other < static_cast<int>(data_->Slots.size()); ++other) {
            if (other != slot) alone.Show(other, nullptr);
        }
        DrawList list;
        list.Fill(alone, separators_);
        return list;
    }

    void CompareSlot(const std::string_view name, const JsonValue& expected) {
        const int slot = FindSlot(name);
        const std::string prefix = std::string(name) + ".";
        const Attachment* shown = skeleton_.SlotAt(slot).Attachment.get();
        for (const auto& [member, value] : expected.Members()) {
            if (member != "attachment") continue;
            Compare(prefix + "attachment", {value.IsText() ? std::string(value.Text()) : "nothing"},
                    {shown ? shown->Name : "nothing"});
        }
        const SlotColor& color = skeleton_.Local().Colors[slot];
        Compare(prefix + "color", expected["color"], {color.Light.R, color.Light.G, color.Light.B, color.Light.A});
        Compare(prefix + "dark", expected["dark"], {color.DarkR, color.DarkG, color.DarkB});

        std::vector<float> positions, uvs;
        for (const Vertex& vertex : Drawing(slot).Vertices) {
            positions.insert(positions.end(), {vertex.Position.X, vertex.Position.Y});
            uvs.insert(uvs.end(), {vertex.Uv.X, vertex.Uv.Y});
        }
        if (shown && positions.empty() && shown->Vertices()) {
            shown->Vertices()->Place(skeleton_.World(data_->Slots[slot].Bone), skeleton_.World(),
                                     skeleton_.SlotAt(slot).Offsets, [&](Point p) {
                                         positions.insert(positions.end(), {p.X, p.Y});
                                     });
        }
        Compare(prefix + "vertices", expected["vertices"], positions);
        Compare(prefix + "uvs", expected["uvs"], uvs);
        CompareCorners(prefix + "quad", expected["quad"], positions);
        CompareCorners(prefix + "quad_uv", expected["quad_uv"], uvs);
    }

    void CompareCorners(const std::string& what, const JsonValue& expected, const std::vector<float>& got) {
        std::size_t i = 0;
        for (const char* corner : {"bl", "br", "tr", "tl"}) {
            const std::vector<float> point(got.begin() + std::min(i, got.size()),
                                           got.begin() + std::min(i + 2, got.size()));
            Compare(what + "." + corner, expected[corner], point);
            i += 2;
        }
    }

    void CompareInactive(const JsonValue& expected) {
        std::vector<std::string> inactive;
        for (std::size_t i = 0; i < data_->Bones.size(); ++i) {
            if (!skeleton_.IsActive(static_cast<int>(i))) inactive.push_back(data_->Bones[i].Name);
        }
        Compare("inactive", Texts(expected), inactive);
    }

    void CompareOrder(const JsonValue& expected) {
        std::vector<std::string> order;
        for (const int slot : skeleton_.Local().DrawOrder) order.push_back(data_->Slots[slot].Name);
        Compare("draw_order", Texts(expected), order);
    }

    void CompareParts(const JsonValue& expected) {
        std::vector<std::vector<std::string>> parts(separators_.size() + 1);
        for (const int slot : skeleton_.Local().DrawOrder) {
            const DrawList list = Drawing(slot);
            for (std::size_t i = 0; i < parts.size(); ++i) {
                if (list.Parts[i].BatchCount > 0) parts[i].push_back(data_->Slots[slot].Name);
            }
        }
        std::size_t i = 0;
        for (const auto& [_, part] : expected.Elements()) {
            Compare("parts[" + std::to_string(i) + "]", Texts(part),
                    i < parts.size() ? parts[i] : std::vector<std::string>());
            ++i;
        }
        if (i != parts.size()) Compare("parts", {std::to_string(i)}, {std::to_string(parts.size())});
    }

    void CompareEvents(const JsonValue& expected) {
        std::vector<std::string> wanted, got;
        const auto describe = [](const std::string& name, int number, const std::string& text) {
            return name + "(" + std::to_string(number) + ", " + text + ")";
        };
        for (const auto& [_, event] : expected.Elements()) {
            wanted.push_back(describe(std::string(event["name"].Text()), event["int"].Integer(0),
                                      std::string(event["string"].Text("null"))));
        }
        for (const Event* event : events_) {
            got.push_back(describe(event->Name, event->Int, event->String ? *event->String : "null"));
        }
        Compare("events", wanted, got);
    }

    std::shared_ptr<const SkeletonData> data_;
    Skeleton skeleton_;
    AnimationState state_;
    JsonValue json_;
    std::vector<int> separators_;
    std::vector<const Event*> events_;
    std::ostringstream differences_;
};

int passed = 0, failed = 0;

void RunCase(const std::filesystem::path& folder) {
    const std::string text = ReadText(folder / "expected.json");
    const jsontext::Document document((folder / "expected.json").string(), text);
    for (const auto& [_, json] : document.Root()["checks"].Elements()) {
        const auto run = [&, &json = json](const JsonValue& choice) {
            const auto file = [&](const char* member, const char* absent) {
                return std::string(choice[member].Text(json[member].Text(absent)));
            };
            const std::string skeletonFile = file("skeleton", "skeleton.json");
            std::string differences;
            try {
                const auto data = Load(folder, skeletonFile, file("atlas", "skeleton.atlas"), json["scale"].Number(1));
                differences = Check(data, json).Run();
            } catch (const std::exception& error) {
                differences = std::string("    ") + error.what() + "\n";
            }
            ++(differences.empty() ? passed : failed);
            if (differences.empty()) return;
            std::cout << folder.filename().string() << ", " << json["name"].Text("") << ", " << skeletonFile << ":\n"
                      << differences;
        };
        if (!json["same_for"]) run(json["no choice"]);
        for (const auto& [_, choice] : json["same_for"].Elements()) run(choice);
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "usage: skeleton-cases DIR\n";
        return 2;
    }
    try {
        const std::filesystem::path root = arguments[1];
        std::vector<std::filesystem::path> folders;
        if (std::filesystem::exists(root / "expected.json")) folders.push_back(root);
        for (const auto& entry : std::filesystem::directory_iterator(root)) {
            if (std::filesystem::exists(entry.path() / "expected.json")) folders.push_back(entry.path());
        }
        std::ranges::sort(folders);
        for (const auto& folder : folders) RunCase(folder);
    } catch (const std::exception& error) {
        std::cout << error.what() << '\n';
        ++failed;
    }
    std::cout << passed << " passed, " << failed << " failed\n";
    return failed == 0 && passed > 0 ? 0 : 1;
}
