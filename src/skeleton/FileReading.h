#pragma once

#include <initializer_list>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "json/Document.h"
#include "skeleton/Atlas.h"
#include "skeleton/Color.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

using JsonValue = jsontext::Value;

/** What the readers of the parts of one skeleton file share. */
class FileReading {
  public:
    FileReading(SkeletonData& data, const skeleton::Atlas& atlas, float scale)
        : Data(data), Atlas(atlas), Scale(scale) {}

    SkeletonData& Data;
    const skeleton::Atlas& Atlas;
    const float Scale;
    /** 308 for 3.8. */
    int Version = 0;
    /** By kind (`ik`, `transform`, `path`) and name. */
    std::unordered_map<std::string_view, NameIndex> ConstraintNames;
    NameIndex EventNames;

    /** Notes what is left out. */
    void Remark(std::string text);
    /** Refuses files that, though short, describe more than memory should be asked for. */
    void Spend(std::size_t numbers, const JsonValue& place);

    int Bone(const JsonValue& name) const;
    int Slot(const JsonValue& name) const;

    /** The member's value among the choices, whatever its case and blanks. An unknown one is noted and left out. */
    template <class Choice>
    Choice Choose(const JsonValue& value, Choice absent,
                  std::initializer_list<std::pair<std::string_view, Choice>> choices) {
        if (!value) return absent;
        for (const auto& [name, choice] : choices) {
            if (IsSameWord(value.Text(), name)) return choice;
        }
        Remark("unknown setting '" + std::string(value.Text()) + "'");
        return absent;
    }

  private:
    static bool IsSameWord(std::string_view text, std::string_view word);

    std::set<std::string> remarks_;
    std::size_t spent_ = 0;
};

/** From hex digits: RRGGBBAA or, with full alpha, RRGGBB. */
Color ReadColor(const JsonValue& value);
Inherit ReadInherit(const JsonValue& value, FileReading& reading);
/** How far a transform or path constraint reaches, in the older or newer spelling. */
void ReadMixes(const JsonValue& json, ConstraintPose& pose);

/** What a path constraint's position and spacing are multiplied by: only lengths follow the scale. */
inline float PositionScale(const PathConstraint& path, float scale) { return path.PercentPosition ? 1 : scale; }
inline float SpacingScale(const PathConstraint& path, float scale) {
    return path.SpacingMode <= PathConstraint::Spacing::Fixed ? scale : 1;
}

}  // namespace skeleton
