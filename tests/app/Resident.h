#pragma once

#include <fstream>
#include <string>

namespace game {

/** In megabytes, of this process: what the system has in memory for it. */
struct Resident {
    double Now = Read("VmRSS:"), Most = Read("VmHWM:");

    /** `Most` counts from here on. */
    static void ForgetMost() { std::ofstream("/proc/self/clear_refs") << 5; }

  private:
    static double Read(const std::string& name) {
        std::ifstream status("/proc/self/status");
        for (std::string word; status >> word;) {
            double kilobytes = 0;
            if (word == name && status >> kilobytes) return kilobytes * 1024 / 1e6;
        }
        return 0;
    }
};

}  // namespace game
