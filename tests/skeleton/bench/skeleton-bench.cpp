// What an avatar costs in a frame: 120 bones, 80 slots with 4,000 mesh vertices, two animations cross-fading. Beside it
// stands what copying its vertices costs, which tells a slow program from a slow machine.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstring>
#include <random>
#include <sstream>

#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"
#include "skeleton/ReadSkeleton.h"

using namespace skeleton;

namespace {

// Slot i hangs on bone i, so SLOTS must not exceed BONES. COLUMNS and ROWS must be at least 2,
// because the uvs divide by one less.
constexpr int BONES = 120, SLOTS = 80, COLUMNS = 10, ROWS = 5;  // 50 vertices in a mesh

// Lays a grid of vertices row by row and writes uvs, weights and triangles in one pass. Each
// vertex hangs on one to three bones with equal weights, starting at the slot's own bone.
std::string MakeMesh(int slot, std::mt19937& random) {
    std::ostringstream uvs, triangles, vertices;
    for (int i = 0; i < COLUMNS * ROWS; ++i) {
        const int x = i % COLUMNS, y = i / COLUMNS;
        const char* comma = i > 0 ? "," : "";
        uvs << comma << x / (COLUMNS - 1.0) << ',' << y / (ROWS - 1.0);
        const int influences = 1 + static_cast<int>(random() % 3);
        vertices << comma << influences;
        for (int j = 0; j < influences; ++j) {
            vertices << ',' << (slot + j) % BONES << ',' << x << ',' << y << ',' << 1.0 / influences;
        }
        // A vertex closes a cell with its neighbours to the left and in the row before, so the
        // first row and column add no triangles. The first cell is closed by vertex 11, with the
        // triangles 11, 10, 1 and 10, 0, 1; it alone goes without a comma in front.
        if (x == 0 || y == 0) continue;
        triangles << (i == COLUMNS + 1 ? "" : ",") << i << ',' << i - 1 << ',' << i - COLUMNS << ',' << i - 1 << ','
                  << i - COLUMNS - 1 << ',' << i - COLUMNS;
    }
    return R"({"type":"mesh","path":"cloth","uvs":[)" + uvs.str() + R"(],"triangles":[)" + triangles.str() +
           R"(],"vertices":[)" + vertices.str() + "]}";
}

// Ten keys from 0 to 1.8 seconds with values from 0 to 1.95. A null "second" makes keys with one
// value, as rotations need. Every other key has a curve, so both kinds take part in the
// measurement.
std::string MakeKeys(std::mt19937& random, const char* first, const char* second) {
    std::ostringstream keys;
    for (int i = 0; i < 10; ++i) {
        keys << (i > 0 ? "," : "") << R"({"time":)" << i * 0.2 << ",\"" << first << "\":" << random() % 40 / 20.0;
        if (second) keys << ",\"" << second << "\":" << random() % 40 / 20.0;
        if (i % 2 == 0) keys << R"(,"curve":0.25,"c2":0.1,"c3":0.75,"c4":0.9)";
        keys << '}';
    }
    return keys.str();
}

// Turns every bone, moves every second and scales every fourth. Every eighth slot also changes its
// colour and the shape of its mesh.
std::string MakeAnimation(std::mt19937& random) {
    std::ostringstream bones, slots, meshes;
    for (int i = 0; i < BONES; ++i) {
        bones << (i > 0 ? "," : "") << "\"b" << i << R"(":{"rotate":[)" << MakeKeys(random, "angle", nullptr) << ']';
        if (i % 2 == 0) bones << R"(,"translate":[)" << MakeKeys(random, "x", "y") << ']';
        if (i % 4 == 0) bones << R"(,"scale":[)" << MakeKeys(random, "x", "y") << ']';
        bones << '}';
    }
    for (int i = 0; i < SLOTS; i += 8) {
        slots << (i > 0 ? "," : "") << "\"s" << i << R"(":{"attachment":[{"name":"mesh"}],)"
              << R"("color":[{"color":"ffffffff"},{"time":1.5,"color":"ff000080"}]})";
        // The second key starts at number 20 and ends at 27. That fits, as 50 vertices with at
        // least one bone each have 100 numbers or more.
        meshes
            << (i > 0 ? "," : "") << "\"s" << i
            << R"(":{"mesh":[{"vertices":[1,2,3,4,5,6,7,8]},{"time":1.8,"offset":20,"vertices":[1,2,3,4,5,6,7,8]}]})";
    }
    return R"({"bones":{)" + bones.str() + R"(},"slots":{)" + slots.str() + R"(},"deform":{"default":{)" +
           meshes.str() + "}}}";
}

// Builds the data at the first call and keeps it, so that the actors share it and reading stays
// out of the measured loop. The fixed seed repeats the same random numbers in each run.
const std::shared_ptr<const SkeletonData>& Avatar() {
    static const auto data = [] {
        std::mt19937 random(1);
        std::ostringstream bones, slots, meshes;
        for (int i = 0; i < BONES; ++i) {
            bones << (i > 0 ? "," : "") << R"({"name":"b)" << i << R"(","x":5,"rotation":)" << i % 7;
            // Bone i hangs on (i - 1) / 2, a tree of seven levels in which parents come before
            // their children, as the reader demands.
            if (i > 0) bones << R"(,"parent":"b)" << (i - 1) / 2 << '"';
            bones << '}';
        }
        for (int i = 0; i < SLOTS; ++i) {
            const char* comma = i > 0 ? "," : "";
            slots << comma << R"({"name":"s)" << i << R"(","bone":"b)" << i << R"(","attachment":"mesh"})";
            meshes << comma << "\"s" << i << R"(":{"mesh":)" << MakeMesh(i, random) << '}';
        }
        const std::string text = R"({"skeleton":{"spine":"3.8.99"},"bones":[)" + bones.str() + R"(],"slots":[)" +
                                 slots.str() + R"(],"skins":[{"name":"default","attachments":{)" + meshes.str() +
                                 R"(}}],"animations":{"walk":)" + MakeAnimation(random) + R"(,"wave":)" +
                                 MakeAnimation(random) + "}}";
        const std::vector<PageMaterial> materials{{std::make_shared<int>(), 0, 0}};
        const Atlas atlas("bench.atlas", "page.png\nsize:64,64\ncloth\nbounds:0,0,64,64\n", materials);
        return ReadSkeleton("bench.json", text, atlas, 0.01f);
    }();
    return data;
}

struct Actor {
    Skeleton Body{Avatar()};
    AnimationState State{Avatar()};
    DrawList Drawing;

    // One frame passes before the second animation starts, so that it replaces one already
    // showing. The huge mix duration keeps the cross-fade from ending while the benchmark runs, so
    // both animations cost time in each frame.
    Actor() {
        State.Play(0, Avatar()->Animations[0], true);
        Frame();
        State.Play(0, Avatar()->Animations[1], true)->MixDuration = 1e9f;
    }
    // Each step reads what the one before wrote: the time, the local poses, the world transforms,
    // then the vertices.
    void Frame() {
        State.Advance(1.0 / 60);
        State.Apply(Body);
        Body.Update();
        Drawing.Fill(Body);
    }
};

double MicrosecondsSince(std::chrono::steady_clock::time_point start) {
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

void Frames(benchmark::State& state) {
    // The actors are built before the loop, so their setup is not measured.
    std::vector<Actor> actors(state.range(0));
    double frame = 1e9;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        for (Actor& actor : actors) actor.Frame();
        frame = std::min(frame, MicrosecondsSince(start) / state.range(0));
    }

    std::vector<std::vector<Vertex>> copies(actors.size());
    double copy = 1e9;
    for (int round = 0; round < 50; ++round) {
        const auto start = std::chrono::steady_clock::now();
        for (std::size_t i = 0; i < actors.size(); ++i) {
            // This allocates in the first round alone. Later rounds find the size unchanged, and
            // since the best round counts, the allocation drops out of the result.
            copies[i].resize(actors[i].Drawing.Vertices.size());
            std::memcpy(copies[i].data(), actors[i].Drawing.Vertices.data(), copies[i].size() * sizeof(Vertex));
            // Without these two calls the compiler could drop a copy that nobody reads.
            benchmark::DoNotOptimize(copies[i].data());
            benchmark::ClobberMemory();
        }
        copy = std::min(copy, MicrosecondsSince(start) / state.range(0));
    }
    // The best time for one avatar, undisturbed by what else the machine does.
    state.counters["best_us"] = frame;
    state.counters["copy_us"] = copy;
    // A frame of 60 and a copy of 20 microseconds give 3, and still 3 on a machine that takes
    // twice as long for both.
    state.counters["copies"] = frame / copy;
    state.counters["vertices"] = static_cast<double>(actors[0].Drawing.Vertices.size());
}
BENCHMARK(Frames)->Arg(1)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
