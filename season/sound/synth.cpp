// Turns a score into a sound: synth SCORE OUT.wav
//
// Music is written in steps, four to a beat. What sounds past the end is mixed into the beginning, so it loops.
//
//   tempo 76 | beats 4 | swing 58 (percent of a beat before its second half) | room 0.8 (how long the echo rings)
//   part NAME INSTRUMENT volume=0.8 pan=-0.2 room=0.3 low=54      one player; low: the lowest note of its chords
//   order A A B                                                   the sections, one after the other
//   section A
//   chords Fmaj9 Em7b5,A7b9 Dm9 ...                               one for each bar, or several that share it
//   NAME x--- ..x. ....  ....  | ...                              a bar of steps, or several; repeated to the end
//   NAME e5/4 -/2 f5/2                                            or notes with their lengths in steps
//
// Steps: x the chord (a drum: a loud beat), o the same softly, - hold on, . silence; 1 3 5 7 8 9 that degree of the
// chord, < the half tone below the next chord's root. A player of chords takes 1 to 6 for the notes of its own chord.
//
// An effect is a list of sounds, times in seconds, notes or hertz for pitches:
//   note INSTRUMENT e5 at=0.1 for=0.2 volume=0.5 pan=0
//   tone sine|triangle|square from=400 to=900 at=0 for=0.2 volume=0.5 attack=0.01 shape=2 (how fast it fades)
//   noise from=800 to=4000 width=1 ...                            the rest as for a tone

#include <cstdint>
#include <fstream>
#include <iostream>
#include <string>

#include "Effect.h"
#include "Music.h"

namespace {

// The room: eight echoes for each ear that feed on themselves, blurred by four more.
void AddRoom(Desk& desk, double ring) {
    static constexpr std::array Echoes{1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617};
    static constexpr std::array Blurs{556, 441, 341, 225};
    desk.dry.resize(desk.dry.size() + size_t(ring * 5 * Rate));
    desk.wet.resize(desk.dry.size());
    for (int side = 0; side < 2; ++side) {
        std::vector<double> out(desk.wet.size());
        for (int size : Echoes) {
            std::vector<double> line(size + side * 23);
            double soft = 0, keep = std::pow(10, -3 * double(line.size()) / Rate / (ring * 2.2));
            for (size_t i = 0; i < out.size(); ++i) {
                double& echo = line[i % line.size()];
                out[i] += echo;
                soft = echo * 0.68 + soft * 0.32;
                echo = desk.wet[i] * 0.03 + soft * keep;
            }
        }
        for (int size : Blurs) {
            std::vector<double> line(size + side * 23);
            for (double& sample : out) {
                double& echo = line[(&sample - out.data()) % line.size()];
                double now = echo - sample;
                echo = sample + echo * 0.5;
                sample = now;
            }
        }
        for (size_t i = 0; i < out.size(); ++i) desk.dry[i][side] += out[i] * 0.6;
    }
}

// What sounds past the end goes to the beginning, where the next round starts.
void Loop(Sound& sound, double length) {
    size_t end = length * Rate;
    for (size_t i = end; i < sound.size(); ++i)
        for (int side = 0; side < 2; ++side) sound[i % end][side] += sound[i][side];
    sound.resize(end);
}

// Cuts off the silence at the end, softly.
void Trim(Sound& sound) {
    size_t end = sound.size();
    while (end > 1 && std::abs(sound[end - 1][0]) + std::abs(sound[end - 1][1]) < 0.0015) --end;
    sound.resize(end);
    for (size_t i = 0, fade = std::min<size_t>(end, Rate / 50); i < fade; ++i)
        for (double& sample : sound[end - 1 - i]) sample *= double(i) / fade;
}

double Power(const Sound& sound) {
    double sum = 0;
    for (const auto& both : sound) sum += both[0] * both[0] + both[1] * both[1];
    return std::sqrt(sum / (2 * sound.size()));
}

double Peak(const Sound& sound) {
    double peak = 1e-9;
    for (const auto& both : sound) peak = std::max({peak, std::abs(both[0]), std::abs(both[1])});
    return peak;
}

// What still sticks out is bent, not cut.
void Amplify(Sound& sound, double gain) {
    for (auto& both : sound)
        for (double& sample : both) {
            sample *= gain;
            double over = std::abs(sample) - 0.6;
            if (over > 0) sample = std::copysign(0.6 + 0.32 * std::tanh(over / 0.32), sample);
        }
}

void Write(const std::string& path, const Sound& sound) {
    std::vector<int16_t> samples;
    Chance chance(5);
    for (const auto& both : sound)
        for (double sample : both) samples.push_back(int16_t(std::lround(sample * 32000 + chance.Next() * 0.5)));
    uint32_t size = samples.size() * 2, head[] = {size + 36, 16, 0x20001, Rate, Rate * 4, 0x100004, size};
    std::ofstream out(path, std::ios::binary);
    auto put = [&](const void* data, size_t count) { out.write(static_cast<const char*>(data), count); };
    put("RIFF", 4), put(&head[0], 4), put("WAVEfmt ", 8), put(&head[1], 20), put("data", 4), put(&head[6], 4);
    put(samples.data(), size);
    if (!out.flush()) throw Error("cannot write " + path);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) return std::cerr << "synth SCORE OUT.wav\n", 2;
    int number = 0;
    try {
        std::ifstream in(arguments[1]);
        if (!in) throw Error("cannot read it");
        Desk desk;
        Music music(number);
        double ring = 0.8;
        for (std::string line; std::getline(in, line);) {
            ++number;
            line = line.substr(0, line.find(" #"));
            Words words = Split(line);
            if (words.empty() || words[0][0] == '#') continue;
            if (words[0] == "room")
                ring = std::stod(words.at(1));
            else if (words[0] == "note" || words[0] == "tone" || words[0] == "noise")
                PlayEffect(desk, words, number);
            else if (!music.Read(words, line))
                throw Error("what is " + words[0] + "?");
        }
        double length = music.IsEmpty() ? 0 : music.Play(desk);
        AddRoom(desk, ring);
        if (length > 0) {
            Loop(desk.dry, length);
            Amplify(desk.dry, 0.15 / Power(desk.dry));
        } else {
            Amplify(desk.dry, 0.8 / Peak(desk.dry));
            Trim(desk.dry);
        }
        Write(arguments[2], desk.dry);
    } catch (const std::logic_error&) {
        return std::cerr << "line " << number << ": a word is missing here, or a number\n", 1;
    } catch (const std::exception& error) {
        return std::cerr << "line " << number << ": " << error.what() << "\n", 1;
    }
}
