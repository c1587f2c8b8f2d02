/*
 * Puts one sound of an effect on the Desk. A note goes to an instrument through Play; a tone or
 * noise is made here sample by sample, its pitch gliding and its loudness rising and fading. Both
 * paths ask Settings for the names they know and call End before they add anything, so a mistyped
 * name throws before there is any sound.
 */
#include "Effect.h"

#include "Harmony.h"
#include "Instruments.h"

namespace {

using Wave = double (*)(double turns);

Wave FindWave(const std::string& name) {
    if (name == "sine") return [](double turns) { return std::sin(Turn * turns); };
    if (name == "triangle")
        return [](double turns) { return std::asin(std::sin(Turn * turns)) * 2 / std::numbers::pi; };
    if (name == "square") return [](double turns) { return std::tanh(4 * std::sin(Turn * turns)) * 0.6; };
    throw Error("there is no wave " + name);
}

}  // namespace

void PlayEffect(Desk& desk, const Words& words, uint32_t seed) {
    if (words[0] == "note") {
        Settings settings(words, 3);
        double loudness = settings.Get("loud", 0.7);
        Note note{settings.Get("at", 0), settings.Get("for", 0.3), Hertz(Key(words.at(2))), loudness, seed};
        Place place = settings.At();
        settings.End();
        return Play(desk, FindInstrument(words[1]), note, place);
    }

    // Only a tone names its wave, so its settings begin one word later.
    Wave wave = words[0] == "tone" ? FindWave(words.at(1)) : nullptr;
    Settings settings(words, wave ? 2 : 1);
    double from = settings.Get("from", 440), to = settings.Get("to", from), length = settings.Get("for", 0.3);
    double attack = settings.Get("attack", 0.005), shape = settings.Get("shape", 2);
    double wobble = settings.Get("wobble", 0), speed = settings.Get("speed", 6), width = settings.Get("width", 1);
    double at = settings.Get("at", 0);
    Place place = settings.At();
    settings.End();
    Chance chance(seed);
    Filter filter;
    double turns = 0;
    desk.Add(at, int(length * Rate), place, [&](double time) {
        double part = time / length;
        // Equal times give equal intervals: from 400 to 1600 passes 800 half way.
        double hertz = from * std::pow(to / from, part) * (1 + wobble * std::sin(Turn * speed * time));
        // Summing the turns keeps the wave whole while its pitch moves; hertz * time would make it
        // jump.
        turns += hertz / Rate;
        double out = 0;
        if (wave) {
            out = wave(turns);
        } else {
            filter.Tune(hertz, width);
            filter.Feed(chance.Next());
            out = filter.band;
        }
        out *= std::min(time / attack, 1.0) * std::pow(1 - part, shape);
        return std::array{out, out};
    });
}
