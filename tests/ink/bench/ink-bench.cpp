// How fast stories run and compile, beside Lua doing the same in the same run.

#include <benchmark/benchmark.h>

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "ink/Story.h"

namespace {

using Clock = std::chrono::steady_clock;

class Files : public ink::IncludeHandler {
  public:
    std::string Load(const std::string& name) override { return Files.at(std::stoul(name)); }
    std::vector<std::string> Files;
};

std::shared_ptr<const ink::Program> Compiled(const std::string& source) {
    Files files;
    const ink::Compilation compilation = ink::Compile(source, files);
    if (!compilation.Program) throw std::runtime_error(compilation.ErrorText());
    return compilation.Program;
}

// A Lua program that exists as long as this.
class Script {
  public:
    explicit Script(const std::string& text) { std::ofstream(path_) << text; }
    ~Script() { std::filesystem::remove(path_); }
    Script(const Script&) = delete;
    Script& operator=(const Script&) = delete;
    const std::string& Path() const { return path_; }

  private:
    const std::string path_ =
        std::filesystem::temp_directory_path() / ("ink-bench-" + std::to_string(getpid()) + ".lua");
};

// Runs a shell command and gives what it prints.
std::string Output(const std::string& command) {
    std::string output;
    FILE* const pipe = popen(command.c_str(), "r");
    for (int c; (c = std::fgetc(pipe)) != EOF;) output += static_cast<char>(c);
    pclose(pipe);
    return output;
}

template <class Work>
double Seconds(Work work) {
    const auto start = Clock::now();
    work();
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// How much longer ours takes than theirs. They take turns, since a shared machine changes its pace.
template <class Ours, class Theirs>
double Ratio(Ours ours, Theirs theirs) {
    std::vector<double> ratios;
    for (int i = 0; i < 9; ++i) ratios.push_back(ours() / theirs());
    std::nth_element(ratios.begin(), ratios.begin() + 4, ratios.end());
    return ratios[4];
}

struct Algorithm {
    const char* Story;  // its first line takes all the time
    const char* LuaDefinitions;
    const char* Lua;
};

constexpr Algorithm RECURSION = {R"({fib(27)}
=== function fib(n)
{ n < 2:
    ~ return n
}
~ return fib(n - 1) + fib(n - 2)
)",
                                 "local function fib(n) if n < 2 then return n end return fib(n - 1) + fib(n - 2) end",
                                 "fib(27)"};

constexpr Algorithm LOOP = {R"(~ temp i = 0
~ temp sum = 0
- (top)
~ i++
~ sum = sum + i % 7 * 2
{ i < 1000000: -> top }
{sum}
)",
                            "", "local i, sum = 0, 0 while i < 1000000 do i = i + 1 sum = sum + i % 7 * 2 end"};

constexpr Algorithm GLOBALS = {R"(VAR i = 0
VAR sum = 0
-> loop
=== loop
~ i = i + 1
~ sum = sum + step(i)
{ i < 300000: -> loop }
{sum}
-> END
=== function step(n)
~ return n - 1
)",
                               "function step(n) return n - 1 end",
                               "i = 0 sum = 0 while i < 300000 do i = i + 1 sum = sum + step(i) end"};

constexpr Algorithm STRINGS = {R"(~ temp i = 0
~ temp text = ""
- (top)
~ i++
~ text = text + "word " + i
{ i < 10000: -> top }
{text ? "9999":done}
)",
                               "",
                               "local i, text = 0, '' while i < 10000 do i = i + 1 text = text .. 'word ' .. i end"};

void RunBesideLua(benchmark::State& state, const Algorithm& algorithm) {
    ink::Story story(Compiled(algorithm.Story));
    story.LimitSteps(1'000'000'000);
    // Processor time, which is what Lua's clock gives too.
    const auto run = [&] {
        double best = 1e9;
        for (int i = 0; i < 3; ++i) {
            story.Reset();
            const std::clock_t start = std::clock();
            story.Continue();
            best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        }
        return best;
    };
    const Script script(std::string(algorithm.LuaDefinitions) +
                        "\nlocal best = 1e9\nfor _ = 1, 3 do\nlocal start = os.clock()\n" + algorithm.Lua +
                        "\nbest = math.min(best, os.clock() - start)\nend\nprint(best)\n");
    const auto runLua = [&] { return std::strtod(Output("lua5.4 " + script.Path()).c_str(), nullptr); };
    state.counters["ratio"] = Ratio(run, runLua);
    for (auto _ : state) {
        story.Reset();
        story.Continue();
    }
}
BENCHMARK_CAPTURE(RunBesideLua, recursion, RECURSION)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBesideLua, loop, LOOP)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBesideLua, globals, GLOBALS)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunBesideLua, strings, STRINGS)->Unit(benchmark::kMillisecond);

// A season: 200 files with 100 lines of dialogue each, about 2 MB.
Files Season() {
    Files season;
    for (int file = 0; file < 200; ++file) {
        const std::string id = std::to_string(file);
        std::string text = "=== scene_" + id + " ===\n";
        for (int line = 0; line < 100; ++line) {
            const std::string n = std::to_string(line);
            if (line % 10 == 9) {
                text += "* (pick_" + n +
                        ") [Ask about the harbour and the letter] Ines: So tell me, what happened there?\n"
                        "    ~ trust = trust + 1\n"
                        "    Rui: (sad) I would rather not talk about it tonight, if you don't mind. #mood=low\n"
                        "* {trust > 3} [Stay silent] The rain says enough for both of them.\n- ";
            }
            text += "Ines: (happy) This is line " + n +
                    " of the scene, and it is about as long as lines are. {trust > " + n +
                    ":She smiles.|She looks away.} #pose=" + n + "\n";
        }
        text += "-> " + (file == 199 ? "END" : "scene_" + std::to_string(file + 1)) + "\n";
        season.Files.push_back(std::move(text));
    }
    return season;
}

void Compile(benchmark::State& state) {
    Files season = Season();
    std::string root = "VAR trust = 0\n";
    size_t size = 0;
    for (size_t i = 0; i < season.Files.size(); ++i) {
        root += "INCLUDE " + std::to_string(i) + "\n";
        size += season.Files[i].size();
    }
    root += "-> scene_0\n";

    // Lua gets a program of the same size.
    std::string program;
    for (int i = 0; program.size() < size; ++i) {
        const std::string n = std::to_string(i);
        program += "function scene_" + n + "(trust)\n  say('Ines: This is line " + n +
                   ", and it is about as long as lines are.')\n  if trust > " + n +
                   " then say('She smiles.') else say('She looks away.') end\n  return trust + 1\nend\n";
    }
    const Script script(program);
    const auto compile = [&] {
        return Seconds([&] {
            const ink::Compilation compilation = ink::Compile(root, season);
            if (!compilation.Program) throw std::runtime_error(compilation.ErrorText());
        });
    };
    state.counters["MB"] = static_cast<double>(size) / 1e6;
    state.counters["ratio"] = Ratio(compile, [&] { return Seconds([&] { Output("luac5.4 -p " + script.Path()); }); });
    for (auto _ : state) compile();
}
BENCHMARK(Compile)->Unit(benchmark::kMillisecond);

void ContinuePlainLine(benchmark::State& state) {
    std::string source = "- (top)\n";
    for (int i = 0; i < 1000; ++i) source += "Ines: (happy) A plain line of dialogue, as long as lines are.\n";
    ink::Story story(Compiled(source + "-> top\n"));
    for (auto _ : state) benchmark::DoNotOptimize(story.Continue());
}
BENCHMARK(ContinuePlainLine);

void ContinueLineBehindLogic(benchmark::State& state) {
    std::string source = "VAR x = 0\n- (top)\n";
    for (int i = 0; i < 1000; ++i) source += "Ines: A line of dialogue. {x > 3:Yes.|No.} #pose=1\n~ x = x + 1\n";
    ink::Story story(Compiled(source + "-> top\n"));
    for (auto _ : state) benchmark::DoNotOptimize(story.Continue());
}
BENCHMARK(ContinueLineBehindLogic);

void SaveWithManyVisits(benchmark::State& state) {
    std::string source = "-> scene_number_0\n";
    for (int i = 0; i < 5000; ++i) {
        source += "=== scene_number_" + std::to_string(i) + "\n-> scene_number_" + std::to_string(i + 1) + "\n";
    }
    ink::Story story(Compiled(source + "=== scene_number_5000\nThe end.\nReally.\n-> END\n"));
    story.Continue();
    for (auto _ : state) benchmark::DoNotOptimize(story.Save());
}
BENCHMARK(SaveWithManyVisits)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
