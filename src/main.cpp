#include <iostream>

#include "app/App.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "platform/sdk/VarnetGamesSdk.h"
#ifdef __EMSCRIPTEN__
#include "web/Page.h"
#endif

int main(int count, char** arguments) {
    using namespace game;
    AppOptions options;
    try {
        options = ParseOptions(count, arguments);
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "\n" << Usage();
        return 2;
    }
    if (options.Help) {
        std::cout << Usage();
        return 0;
    }
#ifdef __EMSCRIPTEN__
    PlayOnPage(options);
    return 0;
#else
    if (!options.Headless && !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) {
        std::cerr << "There is no display to open a window on. To run without one: ./run --headless\n";
        return 1;
    }
    try {
        App app(options);
        while (app.RunFrame()) {
            if (options.Seconds > 0 && Time::Real() >= options.Seconds) break;
        }
        if (!options.Screenshot.empty()) WriteFile(options.Screenshot, app.GetDisplay().Capture().ToPng());
    } catch (const std::exception& error) {
        std::cerr << "The game had to stop: " << error.what() << "\n";
        VarnetGamesSdk::Instance().CrashReportingApi->LogHandledException(error);
        return 1;
    }
#endif
}
