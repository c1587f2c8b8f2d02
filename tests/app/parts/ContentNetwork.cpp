#include "ContentNetwork.h"

#include <sstream>

#include "content/assets/AssetData.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"

using namespace game;

namespace {

constexpr auto SETTINGS = "settings/ApplicationSettings.json", LIST = "Generated/StreamingAssetsList.json";

/** A folder with the same in it, but for the one thing that will be written there. */
std::filesystem::path MakeTwin(const std::filesystem::path& folder, const std::filesystem::path& twin,
                               const std::string& without) {
    std::filesystem::remove_all(twin);
    std::filesystem::create_directories(twin);
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const auto name = entry.path().filename();
        if (name != without) std::filesystem::create_symlink(std::filesystem::canonical(entry.path()), twin / name);
    }
    return twin;
}

bool IsPictureOrSound(const std::string& type) {
    using Types = AssetManagerConstants;
    return type == Types::IMAGE_TYPE || type == Types::UNCOMPRESSED_IMAGE_TYPE || type == Types::SFX_TYPE ||
           type == Types::MUSIC_TYPE;
}

json::value ReadJsonFile(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw FileError("There is no " + file.string());
    return ParseJson(*text, file.string());
}

}  // namespace

ContentNetwork::ContentNetwork(const std::filesystem::path& folder, const std::string& rootFile)
    : network_(folder / "network") {
    Directories places = GetDirectories();
    const auto content = std::filesystem::canonical(places.Streaming / "cdn/content");
    const auto manifest = FromJson<AssetManifest>(ReadJsonFile(content / AssetManifest::PATH));
    std::filesystem::remove_all(network_);
    std::string root = rootFile;
    if (root.ends_with("}")) root.insert(1, R"("AssetsManifestVersion": "1")" + std::string(root == "{}" ? "" : ", "));
    WriteFile(network_ / "root.json", root);
    WriteFile(network_ / "DO_NOT_DELETE_USED_FOR_NETWORK_CHECK.txt", "Here");
    std::filesystem::create_symlink(content, network_ / "1");
    std::vector<std::string> shipped;
    for (const auto& [trn, asset] : manifest.Assets) {
        if (!IsPictureOrSound(asset->Type)) shipped.push_back(trn);
    }
    Start();

    json::value settings = ReadJsonFile(places.Assets / SETTINGS);
    settings.get_object()["DownloadFromCdn"] = true;
    settings.get_object()["CDNURL"] = server_->Url();
    const auto otherSettings = std::filesystem::canonical(places.Assets / "settings");
    places.Assets = MakeTwin(places.Assets, folder / "assets", "settings");
    MakeTwin(otherSettings, places.Assets / "settings", "ApplicationSettings.json");
    WriteFile(places.Assets / SETTINGS, ToJson(settings));
    places.Streaming = MakeTwin(places.Streaming, folder / "content", "Generated");
    WriteFile(places.Streaming / LIST, ToJson(shipped));
    SetDirectories(places);
    // It may be away from the beginning.
    if (rootFile.starts_with("{ ")) Do(rootFile.substr(2));
}

void ContentNetwork::Start() {
    const auto change = [this](const WebServer::Request&, WebServer::Answer& answer) {
        answer.BytesPerSecond = speed_;
        if (mood_ == Mood::Silent) answer.Delay = 3600;
        if (mood_ == Mood::Cuts) answer.CutAfter = answer.Body.size() / 2;
    };
    server_ = std::make_unique<WebServer>(network_, change, port_);
    port_ = server_->Port();
    keptPort_.reset();
}

void ContentNetwork::Do(const std::string& order) {
    std::istringstream words(order);
    std::string mood;
    double seconds = 0;
    if (!(words >> mood >> seconds)) throw std::invalid_argument("network gone, silent or cuts, and for how long");
    if (mood == "speed") return speed_.store(seconds * pace_);
    if (mood == "pace") return void(pace_ = std::max(1, static_cast<int>(seconds)));
    mood_ = mood == "gone" ? Mood::Gone : mood == "silent" ? Mood::Silent : mood == "cuts" ? Mood::Cuts : Mood::Good;
    if (mood_ == Mood::Good) throw std::invalid_argument("The network cannot be \"" + mood + "\"");
    moodEnds_ = Time::Now() + seconds;
    if (mood_ != Mood::Gone) return;
    server_.reset();
    keptPort_ = std::make_unique<KeptPort>(port_);
}

void ContentNetwork::Update() {
    if (mood_ == Mood::Good || Time::Now() < moodEnds_) return;
    // Whoever was kept waiting is told now.
    server_.reset();
    mood_ = Mood::Good;
    Start();
}
