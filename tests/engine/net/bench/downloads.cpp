// A thousand files over the loopback, next to `curl --parallel` doing the same: "of curl" above 1 is faster than it. On
// disk, ours wait until they are safe there, and curl does not.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <fstream>

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/net/Http.h"
#include "server/WebServer.h"

using namespace engine;

namespace {

enum Target { Memory, Disk };

class Downloads {
  public:
    Downloads() {
        for (int i = 0; i < 1000; ++i) {
            names_.push_back("asset" + std::to_string(i));
            const size_t size = 20'000 + i * 7919 % 180'000;
            WriteFile(folder_ / "served" / names_.back(), std::string(size, 'x'));
            bytes_ += size;
        }
    }
    ~Downloads() { std::filesystem::remove_all(folder_); }

    size_t Bytes() const { return bytes_; }
    void Forget() const {
        for (const auto* copies : {"curl", "ours"}) std::filesystem::remove_all(folder_ / copies);
    }

    void RunCurl(Target target) const {
        const auto list = folder_ / "list";
        std::ofstream stream(list);
        for (const auto& name : names_) {
            stream << "url=" << server_.Url(name)
                   << "\noutput=" << (target == Memory ? "/dev/null" : (folder_ / "curl" / name).string()) << "\n";
        }
        stream.close();
        const std::string command =
            "curl --no-progress-meter --parallel --create-dirs --config " + list.string() + " 2>/dev/null";
        if (std::system(command.c_str()) != 0) throw std::runtime_error("curl failed");
    }

    void RunOurs(Target target) const {
        Loop loop;
        std::vector<Task<HttpResponse>> tasks;
        for (const auto& name : names_) {
            HttpRequest request(server_.Url(name));
            if (target == Disk) request.SaveTo = folder_ / "ours" / name;
            tasks.push_back(SendHttp(std::move(request)));
        }
        for (const auto& task : tasks) {
            while (!task.IsDone()) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                loop.RunPosted();
            }
            if (!task.Result().IsSuccess()) throw std::runtime_error("a download failed");
        }
    }

  private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("downloads-" + std::to_string(getpid()));
    const WebServer server_{folder_ / "served"};
    std::vector<std::string> names_;
    size_t bytes_ = 0;
};

template <class Work>
double Seconds(const Work& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void ThousandFiles(benchmark::State& state) {
    static const Downloads downloads;
    const auto target = static_cast<Target>(state.range(0));
    double curl = 0, ours = 0;
    for (auto _ : state) {
        downloads.Forget();
        curl += Seconds([&] { downloads.RunCurl(target); });
        const double seconds = Seconds([&] { downloads.RunOurs(target); });
        ours += seconds;
        state.SetIterationTime(seconds);
    }
    state.SetBytesProcessed(state.iterations() * downloads.Bytes());
    state.counters["of curl"] = curl / ours;
    state.SetLabel(target == Memory ? "to memory" : "to disk, flushed");
}
BENCHMARK(ThousandFiles)->Arg(Memory)->Arg(Disk)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
