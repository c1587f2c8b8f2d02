/*
 * Composes one line of text from the game's version and, when a version file and a platform
 * service are both registered, a short server name with the manifest version.
 */
#include "ui/game/small/VersionView.h"

#include "content/BuildInfo.h"
#include "content/PlatformService.h"
#include "flow/launch/GameUpdateService.h"

namespace game {

REGISTER_COMPONENT(VersionView)

void VersionView::OnStart() {
    std::string text = "Version:  " + BuildInfoUtils::GetComposedVersion();
    // There is only a version file where content is downloaded.
    const auto file = Locator::Find<VersionFileContent>();
    const auto platform = Locator::Find<IPlatformService>();
    if (file && platform) {
        const std::string address = platform->GetCdnUrl();
        const size_t scheme = address.find("://");
        // Without a scheme the host starts at 0; "one.two:80" is then cut at the first dot and
        // gives "one".
        const size_t host = scheme == std::string::npos ? 0 : scheme + 3;
        text +=
            " | " + address.substr(host, address.find_first_of("./:", host) - host) + "/" + file->AssetsManifestVersion;
    }
    versionText->Text = text;
}

}  // namespace game
