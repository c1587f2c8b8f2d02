#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "skeleton/Geometry.h"
#include "skeleton/Pose.h"

namespace skeleton {

/** Where a time falls among keys. */
struct KeyPlace {
    int Key;         // the last one at or before the time; -1 before the first
    float Fraction;  // of the way to the next key; 0 on the last
};
KeyPlace FindKey(std::span<const float> times, float time);

/** A cubic curve between two keys. Its control times are fractions of the time between them. */
struct Bezier {
    float Time1, Value1, Time2, Value2;

    float At(float fraction, float start, float end) const;
};

/** What happens between a key and the next: a jump at the end, a straight line, or the curve with this index. */
using Transition = std::int32_t;
inline constexpr Transition STEPPED = -1, STRAIGHT = -2;

/** Values that hold until the next key. */
template <class Value>
struct SteppedKeys {
    int Target = 0;  // index of the bone, slot or constraint
    std::vector<float> Times;
    std::vector<Value> Values;

    /** Null before the first key. */
    const Value* At(float time) const {
        const int key = FindKey(Times, time).Key;
        return key < 0 ? nullptr : &Values[key];
    }
};

/** Moves the vertices of one attachment and of those that follow it. */
struct VertexKeys {
    struct Key {
        Transition Next;
        std::uint32_t First;  // the point that Offsets begins with; all others stay
        std::vector<Point> Offsets;
    };

    int Slot, AttachmentId;
    std::vector<float> Times;
    std::vector<Key> Keys;
    std::vector<Bezier> Beziers;  // from 0 at a key to 1 at the next
};

/** Steps through the pictures of one attachment and of those that follow it. */
struct SequenceKeys {
    enum class Mode { Hold, Once, Loop, PingPong, OnceReverse, LoopReverse, PingPongReverse };
    struct Key {
        float Time;
        SequenceKeys::Mode Mode;
        int Index;
        float Delay;  // seconds for each picture

        int FrameAt(float time, int frameCount) const;
    };

    int AttachmentId;
    SteppedKeys<Key> Keys;  // of a slot
};

/** Something that an animation calls out at a moment. */
struct Event {
    std::string Name;
    int Int = 0;
    float Float = 0;
    std::shared_ptr<const std::string> String, Audio;  // null when the file gives none
    float Volume = 1, Balance = 0;
};

/** Movements of a skeleton by keys. All numbers are those of the pose itself, no longer relative to the setup pose. */
struct Animation {
    struct NumberKey {
        float Value;
        Transition Next;
    };
    /** The keys of one number of the pose. Neighbours often share their times. */
    struct NumberTrack {
        std::uint32_t Number, FirstTime, FirstKey, Count;
    };

    std::string Name;
    double Duration = 0;

    std::vector<NumberTrack> Numbers;
    std::vector<float> Times;
    std::vector<NumberKey> Keys;
    std::vector<Bezier> Beziers;

    std::vector<SteppedKeys<std::string>> Attachments;  // keys of skins; empty: nothing is shown
    std::vector<SteppedKeys<Inherit>> Inherits;
    std::vector<SteppedKeys<IkSwitches>> Switches;
    SteppedKeys<std::vector<int>> DrawOrder;  // empty: the setup order
    std::vector<VertexKeys> Vertices;
    std::vector<SequenceKeys> Sequences;
    SteppedKeys<Event> Events;

    float ValueAt(const NumberTrack& track, KeyPlace place) const;
    /** Calls take(number, value) for each number with keys, the value being none before the first key. */
    template <class Take>
    void ForEachNumber(float time, Take take) const {
        std::uint32_t knownTimes = ~0u;
        KeyPlace place{};
        for (const NumberTrack& track : Numbers) {
            if (track.FirstTime != knownTimes) {
                place = FindKey({&Times[track.FirstTime], track.Count}, time);
                knownTimes = track.FirstTime;
            }
            take(track.Number, place.Key < 0 ? std::nullopt : std::optional(ValueAt(track, place)));
        }
    }
};

}  // namespace skeleton
