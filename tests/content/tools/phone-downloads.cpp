// Starts as on a phone, downloads all content and ends: phone-downloads NETWORK SHIPPED DATA [COUNT]
// With a COUNT, the process exits from within after so many downloads, as it does when its display goes.
#include <iostream>

#include "../Phone.h"

int main(int count, char** arguments) {
    if (count != 4 && count != 5) {
        std::cerr << "Usage: phone-downloads NETWORK SHIPPED DATA [COUNT]\n";
        return 2;
    }
    game::Debug::Configure({.LogType = game::LogType::Warning});
    game::Debug::AddOutput(std::make_shared<game::PlatformLogOutput>());
    Phone phone({.Shipped = arguments[2], .Data = arguments[3], .Network = arguments[1]});
    int left = count == 5 ? std::atoi(arguments[4]) : 0;
    const auto leaving = phone.Assets->OnAssetDownloaded.Subscribe([&](auto&) {
        if (--left == 0) std::exit(0);
    });
    phone.DownloadAll();
    return phone.Missing() == 0 ? 0 : 1;
}
