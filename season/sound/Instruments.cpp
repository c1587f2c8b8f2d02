/*
 * Makes the sound of every instrument by arithmetic, one stereo sample at a time. FindInstrument
 * looks a name up in a table; Play lets that instrument build a Voice for one note and gives it to
 * Desk::Add, which asks for sample after sample. Many voices keep a phase, a filter or a noise
 * source between calls, so a voice has to be asked once for each sample, in order, and serves one
 * note only.
 */
#include "Instruments.h"

#include <map>

namespace {

// Up within `attack`, down after the note's end.
double Hold(const Note& note, double time, double attack, double release) {
    // One release after the end, exp(-5) or 0.7 percent of the level is left. A note shorter than
    // its attack starts to fall before it is fully up.
    double level = std::min(time / attack, 1.0);
    return time > note.length ? level * std::exp(-(time - note.length) * 5 / release) : level;
}

Voice ElectricPiano(const Note& note) {
    return [note](double time) {
        double fade = std::exp(-time * (0.7 + note.hertz / 700)) * Hold(note, time, 0.003, 0.25);
        // The sine below is bent by itself, and the bite sets how many overtones that gives: more
        // for a loud note, fewer as time goes on.
        double bite = note.loudness * (1.5 * std::exp(-time * 4) + 0.3);
        double chime =
            time < 0.4 ? 0.16 * note.loudness * std::exp(-time * 12) * std::sin(Turn * note.hertz * 7.01 * time) : 0;
        // The sway counts from the start of the piece, so notes struck at different times still
        // move from side to side together.
        double sway = 0.16 * std::sin(Turn * 4.6 * (note.start + time));
        std::array<double, 2> out;
        for (int side = 0; side < 2; ++side) {
            double turn = Turn * note.hertz * (side ? 1.0011 : 0.9991) * time;
            double body = std::sin(turn + bite * std::sin(turn)) + 0.2 * std::sin(turn * 0.5) * std::exp(-time * 3);
            out[side] = (body + chime) * fade * (side ? 1 + sway : 1 - sway) * 0.42;
        }
        return out;
    };
}

Voice Bass(const Note& note) {
    return [note, turn = 0.0](double time) mutable {
        // The pitch starts 2.5 percent low and has nearly arrived after a tenth of a second. While
        // it moves, the phase must be summed; time * hertz would bend it wrongly.
        turn += Turn * note.hertz * (1 - 0.025 * std::exp(-time * 45)) / Rate;
        double tone = std::sin(turn) + 0.4 * std::exp(-time * 5) * std::sin(2 * turn) +
                      0.2 * std::exp(-time * 9) * std::sin(3 * turn);
        double out = std::tanh(tone * 1.2) * std::exp(-time * 1.3) * Hold(note, time, 0.006, 0.09) * 0.75;
        return std::array{out, out};
    };
}

Voice Vibraphone(const Note& note) {
    return [note](double time) {
        double turn = Turn * note.hertz * time, sway = 1 + 0.22 * std::sin(Turn * 5.2 * time);
        double tone = std::sin(turn) * std::exp(-time * 1.6) * sway + 0.22 * std::sin(4 * turn) * std::exp(-time * 7) +
                      0.07 * std::sin(9.9 * turn) * std::exp(-time * 26);
        double out = tone * Hold(note, time, 0.002, 0.5) * 0.5;
        return std::array{out * 0.92, out};
    };
}

Voice Bell(const Note& note) {
    return [note](double time) {
        double turn = Turn * note.hertz * time;
        // At 3.51 times the pitch the bending sine does not fit into the tone a whole number of
        // times, which gives the uneven overtones of metal.
        double tone = std::sin(turn + 1.4 * std::exp(-time * 5) * std::sin(turn * 3.51)) * std::exp(-time * 3.2);
        // There is no Hold here: the end of the note does not damp the bell, it only decides when
        // Play stops it.
        double out = tone * std::min(time / 0.002, 1.0) * 0.5;
        return std::array{out, out};
    };
}

// A plucked string: a burst of noise that runs around in a loop and loses its edge.
Voice Pluck(const Note& note, double damping, double softness) {
    size_t size = Rate / note.hertz - 0.5;
    double rest = Rate / note.hertz - 0.5 - size;
    std::vector<double> loop(size + 1);
    Chance chance(note.seed);
    Filter soft;
    // A loud note begins with a brighter burst: with a softness of 2600 the filter stands at 2600
    // hertz for loudness 0.5 and at 3900 for 1.
    soft.Tune(softness * (0.5 + note.loudness), 1.4);
    for (double& sample : loop) soft.Feed(chance.Next()), sample = soft.low;
    // One round loses this factor, so that about hertz * damping rounds, which take `damping`
    // seconds, leave a thousandth.
    double keep = std::pow(10, -3 / (note.hertz * damping));
    return [=, at = size_t{0}, before = 0.0](double time) mutable {
        size_t next = (at + 1) % loop.size();
        double now = loop[at] * (1 - rest) + loop[next] * rest;
        // The mean of two neighbours takes more from the high overtones than from the low ones in
        // every round, so the tone grows darker as it rings.
        loop[at] = keep * 0.5 * (now + before);
        before = now;
        at = next;
        double out = now * Hold(note, time, 0.001, 0.2) * 1.7;
        return std::array{out, out * 0.94};
    };
}

// Falls from 1 to -1 with its corner rounded, so that it does not ring.
class Saw {
  public:
    explicit Saw(double turn = 0) : turn_(turn) {}
    double Next(double hertz) {
        double step = hertz / Rate;
        turn_ += step;
        // One step back is enough as long as hertz stays below Rate.
        if (turn_ >= 1) turn_ -= 1;
        // The bare ramp climbs from -1 to 1 and drops at once, which would fold overtones back as
        // false tones. Within one step of the drop a parabola is taken off: just before it 1 - 1
        // and just after it -1 + 1 both come to 0.
        double saw = 2 * turn_ - 1;
        if (turn_ < step) return saw - (2 * turn_ / step - turn_ * turn_ / step / step - 1);
        if (turn_ > 1 - step) return saw - std::pow((turn_ - 1) / step + 1, 2);
        return saw;
    }

  private:
    double turn_;
};

// Four saws a little apart, behind a soft filter.
Voice Strings(const Note& note) {
    std::array<Filter, 2> soft;
    for (Filter& filter : soft) filter.Tune(std::min(note.hertz * 3.2 + 300, 3000.0), 1.3);
    return [note, soft, saws = std::array{Saw(0.1), Saw(0.43), Saw(0.77), Saw(0.9)}](double time) mutable {
        static constexpr std::array Apart{0.9965, 0.9988, 1.0011, 1.0036};
        std::array<double, 2> out{};
        // Saws 0 and 2 go left, 1 and 3 right. At 440 hertz each pair lies about 2 hertz apart and
        // beats at that speed, not quite the same on both sides.
        for (int i = 0; i < 4; ++i)
            out[i % 2] += saws[i].Next(note.hertz * Apart[i] * (1 + 0.0018 * std::sin(Turn * (4.7 + i * 0.3) * time)));
        for (int side = 0; side < 2; ++side) {
            soft[side].Feed(out[side]);
            out[side] = soft[side].low * Hold(note, time, 0.22, 0.9) * 0.2;
        }
        return out;
    };
}

// One string under a bow: the finger begins to sway when the note is sure of itself, and the wood answers.
Voice Violin(const Note& note) {
    static constexpr std::array Wood{285.0, 480.0, 1150.0, 2600.0}, Answers{0.3, 0.35, 0.7, 1.8};
    std::array<Filter, 4> wood;
    // These pitches stay put whatever note is played, so each note meets the wood with other
    // overtones.
    for (size_t i = 0; i < wood.size(); ++i) wood[i].Tune(Wood[i], 0.5);
    Filter soft;
    soft.Tune(4200, 1.2);
    return [=, saw = Saw(), chance = Chance(note.seed)](double time) mutable {
        // There is no sway for 0.12 seconds, then it grows until it is full at 0.62.
        double sway = 0.0065 * std::clamp((time - 0.12) / 0.5, 0.0, 1.0) * std::sin(Turn * 5.4 * time);
        double string = saw.Next(note.hertz * (1 + sway - 0.018 * std::exp(-time * 28)));
        soft.Feed(string + chance.Next() * (0.05 + 0.3 * std::exp(-time * 25)));
        double tone = soft.low * 0.8;
        for (size_t i = 0; i < wood.size(); ++i) {
            wood[i].Feed(soft.low);
            tone += Answers[i] * wood[i].band;
        }
        // Half a turn of the sine over the note: 0.72 at both ends, 1 in the middle.
        double swell = 0.72 + 0.28 * std::sin(Turn / 2 * std::min(time / note.length, 1.0));
        double out = tone * swell * Hold(note, time, 0.09, 0.3) * 0.32;
        return std::array{out, out * 0.96};
    };
}

Voice Clarinet(const Note& note) {
    return [note, turn = 0.0](double time) mutable {
        // The sway sets in at once, but it changes only the speed of the summed phase, so there is
        // no click.
        double sway = time > 0.25 ? 0.004 * std::sin(Turn * 5 * time) : 0;
        turn += Turn * note.hertz * (1 + sway - 0.02 * std::exp(-time * 40)) / Rate;
        double tone = std::sin(turn) + 0.42 * std::sin(3 * turn) + 0.24 * std::sin(5 * turn) +
                      0.1 * std::sin(7 * turn) + 0.05 * std::sin(2 * turn);
        double out = tone * Hold(note, time, 0.03, 0.09) * 0.34;
        return std::array{out, out};
    };
}

// Pipes that are a little out of tune, and the air before the tone.
Voice Organ(const Note& note) {
    Filter air;
    air.Tune(note.hertz * 3, 0.7);
    return [=, chance = Chance(note.seed)](double time) mutable {
        static constexpr std::array Ranks{1.0, 2.003, 2.996, 4.008, 6.01};
        static constexpr std::array Levels{0.5, 0.42, 0.16, 0.2, 0.06};
        // The shake is added to the time; its steepest slope, 0.12 * 0.02 * Turn, makes the pitch
        // sway by 1.5 percent.
        double tone = 0, shake = 0.12 * std::sin(Turn * 6.3 * time) / 6.3;
        for (size_t i = 0; i < Ranks.size(); ++i)
            tone += Levels[i] * std::sin(Turn * note.hertz * Ranks[i] * (time + shake * 0.02));
        air.Feed(chance.Next());
        double out = (tone + air.band * 0.9 * std::exp(-time * 22)) * Hold(note, time, 0.018, 0.07) * 0.42;
        return std::array{out, out};
    };
}

// Three reeds that do not quite agree, behind one bellows.
Voice Accordion(const Note& note) {
    Filter box;
    box.Tune(std::min(note.hertz * 5 + 700, 4600.0), 1.1);
    return [=, reeds = std::array{Saw(0.1), Saw(0.45), Saw(0.8)}](double time) mutable {
        static constexpr std::array Apart{0.9972, 1.0, 1.0031};
        double air = 0.86 + 0.14 * std::sin(Turn / 2 * std::min(time / note.length, 1.0)), tone = 0;
        for (size_t i = 0; i < reeds.size(); ++i) tone += reeds[i].Next(note.hertz * Apart[i]);
        box.Feed(tone);
        double out = (0.7 * box.low + 0.5 * box.band) * air * Hold(note, time, 0.045, 0.1) * 0.2;
        return std::array{out, out * 0.95};
    };
}

// Somebody on a bad line: one vowel flows into the next, and no word can be made out.
Voice Speech(const Note& note) {
    using Vowel = std::array<double, 3>;
    static constexpr std::array<Vowel, 5> Vowels{
        {{730, 1090, 2440}, {530, 1840, 2480}, {390, 1990, 2550}, {570, 840, 2410}, {440, 1020, 2240}}};
    // The seed picks the vowels, so the same seed speaks the same way each time: seed 3 goes from
    // the fourth vowel to the first, seed 2 stays on the third.
    const Vowel from = Vowels[note.seed % 5], to = Vowels[(note.seed * 3 + 1) % 5];
    return [=, cords = Saw(), mouth = std::array<Filter, 3>{}, chance = Chance(note.seed)](double time) mutable {
        static constexpr std::array Loud{1.0, 0.8, 0.45};
        double part = std::min(time / note.length, 1.0), out = 0;
        double breath = cords.Next(note.hertz * (1.05 - 0.13 * part)) + 0.4 * chance.Next();
        for (size_t i = 0; i < mouth.size(); ++i) {
            // This has to come before the first Feed, since a filter that was never tuned has an
            // empty band.
            mouth[i].Tune(from[i] + (to[i] - from[i]) * part, 0.16);
            mouth[i].Feed(breath);
            out += Loud[i] * mouth[i].band;
        }
        out *= Hold(note, time, 0.035, 0.07) * 1.6;
        return std::array{out, out};
    };
}

Voice Kick(const Note& note) {
    return [note, turn = 0.0](double time) mutable {
        // Falls from 122 hertz to 47; the note's own pitch plays no part.
        turn += Turn * (47 + 75 * std::exp(-time * 32)) / Rate;
        double out = 2.4 * std::sin(turn) * std::exp(-time * 9) * std::min(time / 0.003, 1.0) * note.loudness;
        return std::array{out, out};
    };
}

// Noise around a pitch; `swell` is how long it takes to come in.
Voice Brush(const Note& note, double hertz, double width, double swell, double fade) {
    std::array<Filter, 2> filters;
    for (Filter& filter : filters) filter.Tune(hertz, width);
    return [=, chance = Chance(note.seed)](double time) mutable {
        double level = 3 * note.loudness * (time < swell ? time / swell : std::exp(-(time - swell) * fade));
        std::array<double, 2> out;
        for (int side = 0; side < 2; ++side) {
            // Each side draws its own noise, so the two differ and the sound is wide.
            filters[side].Feed(chance.Next());
            out[side] = filters[side].band * level;
        }
        return out;
    };
}

Voice Rim(const Note& note) {
    return [note](double time) {
        double out =
            (std::sin(Turn * 1720 * time) + 0.6 * std::sin(Turn * 2630 * time)) * std::exp(-time * 75) * note.loudness;
        return std::array{out, out};
    };
}

// Wheels over a gap between two rails.
Voice Rail(const Note& note) {
    Filter low;
    low.Tune(210, 0.8);
    return [=, chance = Chance(note.seed)](double time) mutable {
        // The burst fades before the filter, not after it, so the filter rings on by itself.
        low.Feed(chance.Next() * std::exp(-time * 38));
        double ring = std::sin(Turn * 640 * time) * std::exp(-time * 60) * 0.1;
        double out = (low.low * 7 + ring * 3) * note.loudness;
        return std::array{out, out * 0.8};
    };
}

// Built at the first call and kept until the program ends, so the pointers that Music holds stay
// good. Where a voice uses Hold, the release here is longer than the one it gives to Hold; with a
// shorter one Play would cut the note off while it can still be heard.
const std::map<std::string, Instrument>& Instruments() {
    static const std::map<std::string, Instrument> all{
        {"epiano", {0.5, ElectricPiano}},
        {"bass", {0.2, Bass}},
        {"vibes", {1.2, Vibraphone}},
        {"bell", {1.4, Bell}},
        {"guitar", {0.5, [](const Note& note) { return Pluck(note, 3.2, 2600); }}},
        {"pizzicato", {0.4, [](const Note& note) { return Pluck(note, 0.42, 1500); }}},
        {"strings", {1.3, Strings}},
        {"violin", {0.4, Violin}},
        {"clarinet", {0.2, Clarinet}},
        {"organ", {0.15, Organ}},
        {"accordion", {0.15, Accordion}},
        {"speech", {0.1, Speech}},
        {"kick", {0.5, Kick, true}},
        {"brush", {0.4, [](const Note& note) { return Brush(note, 2600, 1.6, 0.012, 17); }, true}},
        {"sweep", {0.6, [](const Note& note) { return Brush(note, 3400, 1.3, 0.11, 13); }, true}},
        {"hat", {0.2, [](const Note& note) { return Brush(note, 9500, 0.9, 0.002, 48); }, true}},
        {"shaker", {0.2, [](const Note& note) { return Brush(note, 7000, 0.9, 0.022, 50); }, true}},
        {"rim", {0.2, Rim, true}},
        {"rail", {0.3, Rail, true}},
    };
    return all;
}

}  // namespace

const Instrument& FindInstrument(const std::string& name) {
    auto instrument = Instruments().find(name);
    if (instrument == Instruments().end()) throw Error("there is no instrument " + name);
    return instrument->second;
}

void Play(Desk& desk, const Instrument& instrument, const Note& note, const Place& place) {
    Voice voice = instrument.play(note);
    double loudness = 0.35 + 0.65 * note.loudness, end = note.length + instrument.release;
    desk.Add(note.start, int(end * Rate), place, [&](double time) {
        // The last 0.02 seconds go down to 0, whatever the voice still does, so that the cut makes
        // no click.
        double level = loudness * std::clamp((end - time) / 0.02, 0.0, 1.0);
        auto [left, right] = voice(time);
        return std::array{left * level, right * level};
    });
}
