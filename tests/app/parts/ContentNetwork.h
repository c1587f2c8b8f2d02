#pragma once
#include <filesystem>
#include <memory>

#include "server/WebServer.h"

/**
 * A content network on this computer. It has all content of this build; the device that asks has come with its records
 * and with English texts, but without pictures, sounds and other languages. Seconds are the game's.
 */
class ContentNetwork {
  public:
    /** Makes this process such a device, with what it needs in `folder`. `rootFile` says which game is the newest. */
    ContentNetwork(const std::filesystem::path& folder, const std::string& rootFile);

    /**
     * "gone 20" refuses everybody for 20 seconds, "silent 20" answers nobody, "late 20" only after 3 seconds, "cuts 20"
     * breaks off half-way, "fails 20" is out of order, "lies 20" sends something else; "silent 20 webp|mp3" concerns
     * only paths that this expression finds something in. "speed 100000" is the line's, in bytes each second. "pace 1"
     * makes the game as slow as reality. "breaks a/b.json" publishes an update in which this file is nonsense.
     */
    void Do(const std::string& order);
    /** To be called in every frame. What comes from here takes real time, so this slows the game down. */
    void Update();

  private:
    enum class Mood { Good, Gone, Silent, Late, Cuts, Fails, Lies };
    void Start();
    void Break(const std::string& path) const;
    /** Tells the server how things are. */
    void Tell();

    const std::filesystem::path network_;
    int port_ = 0, pace_ = 10;
    std::chrono::steady_clock::time_point nextFrame_;
    double speed_ = 0;
    Mood mood_ = Mood::Good;
    std::string moodConcerns_;
    double moodEnds_ = 0;
    std::unique_ptr<WebServer> server_;
    std::unique_ptr<KeptPort> keptPort_;
};
