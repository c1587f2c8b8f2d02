// A first start with 3,000 assets on the network, next to `curl --parallel` with the same files: "of curl" above 1 is
// faster than it. Then a start with everything there, and an asset that is in memory.

#include <benchmark/benchmark.h>

#include <fstream>

#include "../Phone.h"
#include "server/WebServer.h"

using namespace game;

namespace {

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

class Network {
  public:
    Network() {
        Debug::Configure({.LogType = LogType::Error});
        AssetManifest manifest;
        manifest.Manifest.Timestamp = 1;
        for (int i = 0; i < 3000; ++i) {
            const std::string path = "folder" + std::to_string(i % 20) + "/asset" + std::to_string(i) + ".txt";
            WriteFile(folder_ / "served/1" / path, std::string(5'000 + i * 7919 % 45'000, 'x'));
            const AssetData entry{.Version = 1, .CRC = "1", .Path = path, .Type = "txt"};
            manifest.Assets.Set("trn:game:1:asset:" + path, std::make_shared<AssetData>(entry));
            list_ += "url=" + server_.Url("1/" + path) + "\noutput=" + (folder_ / "curl" / path).string() + "\n";
        }
        WriteFile(folder_ / "served/root.json", R"({"AssetsManifestVersion": "1"})");
        WriteFile(folder_ / "served/1/assets-manifest.json", ToJson(manifest));
        WriteFile(folder_ / "list", list_);
    }
    ~Network() { std::filesystem::remove_all(folder_); }

    void Forget() const {
        for (const char* copies : {"curl", "data"}) std::filesystem::remove_all(folder_ / copies);
    }
    void RunCurl() const {
        const std::string command = "curl --no-progress-meter --parallel --create-dirs --config " +
                                    (folder_ / "list").string() + " 2>/dev/null";
        if (std::system(command.c_str()) != 0) throw std::runtime_error("curl failed");
    }
    Phone::Options Options() const { return {folder_ / "shipped", folder_ / "data", server_.Url()}; }
    /** Seconds until everything is there. */
    double Start() const {
        std::optional<Phone> phone;
        const double seconds = Seconds([&] {
            phone.emplace(Options());
            if (phone->Missing() > 0) phone->DownloadAll();
        });
        if (phone->Missing() > 0) throw std::runtime_error("a download failed");
        return seconds;
    }

  private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("asset-loads-" + std::to_string(getpid()));
    const WebServer server_{folder_ / "served"};
    std::string list_;
};
const Network& TheNetwork() {
    static const Network network;
    return network;
}

void FirstStart(benchmark::State& state) {
    double curl = 0, ours = 0;
    for (auto _ : state) {
        TheNetwork().Forget();
        curl += Seconds([] { TheNetwork().RunCurl(); });
        const double seconds = TheNetwork().Start();
        ours += seconds;
        state.SetIterationTime(seconds);
    }
    state.counters["of curl"] = curl / ours;
}
BENCHMARK(FirstStart)->UseManualTime()->Unit(benchmark::kMillisecond);

void SecondStart(benchmark::State& state) {
    TheNetwork().Start();
    for (auto _ : state) state.SetIterationTime(TheNetwork().Start());
}
BENCHMARK(SecondStart)->UseManualTime()->Unit(benchmark::kMillisecond);

void AssetInMemory(benchmark::State& state) {
    Phone phone(TheNetwork().Options());
    std::vector<std::string> trns;
    for (const auto& asset : phone.Assets->GetAssetsDataInManifest()) trns.push_back(asset->TRN);
    trns.resize(500);
    phone.Wait(phone.Assets->LoadAssets<std::string>(trns));
    size_t i = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(phone.Assets->GetAsset<std::string>(trns[++i % trns.size()]).Result()->size());
    }
}
BENCHMARK(AssetInMemory);

}  // namespace

BENCHMARK_MAIN();
