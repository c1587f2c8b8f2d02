// Starts as on a phone, downloads all content and ends: phone-downloads NETWORK SHIPPED DATA
#include <iostream>

#include "../Phone.h"

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "Usage: phone-downloads NETWORK SHIPPED DATA\n";
        return 2;
    }
    game::Debug::Configure({.LogType = game::LogType::Warning});
    game::Debug::AddOutput(std::make_shared<game::PlatformLogOutput>());
    Phone phone({.Shipped = arguments[2], .Data = arguments[3], .Network = arguments[1]});
    phone.DownloadAll();
    return phone.Missing() == 0 ? 0 : 1;
}
