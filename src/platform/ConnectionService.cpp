#include "platform/ConnectionService.h"

#include "content/PlatformService.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/net/Http.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/Screens.h"

namespace game {
namespace {

constexpr double TIMEOUT = 5, MONITORING_TIME_INTERVAL = 3;
constexpr auto CHECK_FILE = "DO_NOT_DELETE_USED_FOR_NETWORK_CHECK.txt";

Task<bool> IsThere(std::string url, CancellationToken token) {
    HttpRequest request(std::move(url));
    request.Timeout = TIMEOUT;
    // An answer from a cache would say nothing about the connection.
    request.Headers = {{"Cache-Control", "no-cache"}};
    const auto answer = SendHttp(std::move(request), token);
    co_await answer.End();
    co_return !answer.Failed() && answer.Result().IsSuccess();
}

}  // namespace

ConnectionService::ConnectionService(double checkInterval, std::string urlToCheck)
    : checkInterval_(checkInterval), urlToCheck_(std::move(urlToCheck)), isConnected_(urlToCheck_.empty()) {
    Debug::Log(
        Format("ConnectionService created. Url to check: {0}. Interval: {1} seconds", urlToCheck_, checkInterval),
        DebugChannels::APP_LIFE_CYCLE);
}

void ConnectionService::StartConnectionCheck() {
    if (!urlToCheck_.empty()) Check(checking_.Token()).Forget();
}

Task<> ConnectionService::Check(CancellationToken token) {
    while (!token.IsCancelled()) {
        isConnected_ = co_await IsThere(urlToCheck_, token);
        if (token.IsCancelled()) co_return;
        if (std::exchange(announced_, isConnected_) != isConnected_) OnConnectionStatusChanged.Notify(isConnected_);
        co_await WaitDelay(checkInterval_, token);
    }
}

/** Watches the connection, and tells the player whenever it is lost. */
class ConnectionServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** An IScreen that closes itself. */
    Ref<Template> noConnection;
    Ref<Canvas> mainCanvas;

    void Init() override {
        LogLifeCycle(*this, "Init");
        // A web page asks the server that its content lies on.
        std::string network = GetDirectories().Streaming.string() + "/";
        if (Locator::Get<ApplicationSettings>()->DownloadFromCdn) {
            network = Locator::Get<IPlatformService>()->GetCdnUrl();
            if (!network.ends_with('/')) network += '/';
        } else if (!network.starts_with("http")) {
            network.clear();
        }
        connectionService_ =
            std::make_shared<ConnectionService>(MONITORING_TIME_INTERVAL, network.empty() ? "" : network + CHECK_FILE);
        listening_ = connectionService_->OnConnectionStatusChanged.Subscribe([this](bool isConnected) {
            if (!isConnected) ShowNotice();
        });
        connectionService_->StartConnectionCheck();
        Locator::Register(connectionService_);
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        listening_.Disconnect();
        connectionService_->Shutdown();
        Locator::Unregister<ConnectionService>();
        if (notice_) notice_->Close(showing_.Token()).Forget();
    }

  private:
    void ShowNotice() {
        Debug::LogError("The user is not connected to internet. Showing no connection popup.",
                        DebugChannels::APP_LIFE_CYCLE);
        // One notice is enough, until it is closed.
        if (!noConnection || !mainCanvas || notice_) return;
        notice_ = Instantiate(noConnection, &mainCanvas->Object())->Get<IScreen>();
        if (notice_) notice_->Show(showing_.Renew()).Forget();
    }

    std::shared_ptr<ConnectionService> connectionService_;
    Ref<IScreen> notice_;
    CancellationSource showing_;
    Connection listening_;
};
BOOST_DESCRIBE_STRUCT(ConnectionServiceInitializer, (Component), (noConnection, mainCanvas))
REGISTER_COMPONENT(ConnectionServiceInitializer)

}  // namespace game
