#pragma once
#include <filesystem>
#include <memory>

#include "server/WebServer.h"

/**
 * A content network on this computer. It has all content of this build; the device that asks has come with its records
 * and stories, but without pictures and sounds. Seconds are the game's.
 */
class ContentNetwork {
  public:
    /** So many times as fast as in reality the game may run at most: what comes from here takes real time. */
    int Pace() const { return pace_; }

    /** Makes this process such a device, with what it needs in `folder`. The root file says which game is the newest.
     */
    ContentNetwork(const std::filesystem::path& folder, const std::string& rootFile);

    /** "gone 20" refuses everybody for 20 seconds, "silent 20" answers nobody, "cuts 20" breaks off half-way;
     * "speed 100000" is in bytes each second for each connection, "pace 1" makes the game as slow as reality. */
    void Do(const std::string& order);
    /** In every frame. */
    void Update();

  private:
    enum class Mood { Good, Gone, Silent, Cuts };
    void Start();

    const std::filesystem::path network_;
    int port_ = 0, pace_ = 10;
    std::atomic<Mood> mood_ = Mood::Good;
    std::atomic<double> speed_ = 0;
    double moodEnds_ = 0;
    std::unique_ptr<WebServer> server_;
    std::unique_ptr<KeptPort> keptPort_;
};
