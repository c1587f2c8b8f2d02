#pragma once

#include <boost/json/object.hpp>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

namespace engine {

/**
 * Small values by key that outlive the game: integers, numbers and texts. Any thread.
 *
 * Setting is cheap: a thread writes the file soon afterwards, once for all changes that came meanwhile. The file is
 * always a complete one, of before or after.
 */
class Preferences {
  public:
    /** The game's own: preferences.json in the persistent directory. Main thread. */
    static Preferences& Get();

    /** When the file cannot be understood, that is logged, it is put aside, and everything starts empty. */
    explicit Preferences(std::filesystem::path file);
    /** Writes what is left to write. */
    ~Preferences();

    /** The fallback stands for an absent key and for a value of another kind; an integer also reads as a number. */
    int Integer(std::string_view key, int fallback = 0) const;
    double Number(std::string_view key, double fallback = 0) const;
    std::string Text(std::string_view key, std::string_view fallback = {}) const;
    bool Has(std::string_view key) const;

    void Set(std::string_view key, int value) { Store(key, value); }
    void Set(std::string_view key, double value) { Store(key, value); }
    void Set(std::string_view key, std::string_view value) { Store(key, boost::json::string_view(value)); }
    void Delete(std::string_view key);

    /** Returns when all that was set is safe on the disk. FileError when it could not be written. */
    void Flush();

  private:
    void Store(std::string_view key, boost::json::value value);
    template <class T>
    std::optional<T> Find(std::string_view key) const;
    template <class Action>
    void Change(const Action& action);
    void WriteChanges();

    const std::filesystem::path file_;
    mutable std::mutex mutex_;
    std::mutex writing_;
    std::condition_variable changed_;
    boost::json::object values_;
    int version_ = 0, written_ = 0;
    bool stopping_ = false;
    /** The file exists but cannot be read: nothing may be written over it. */
    bool isOutOfReach_ = false;
    std::thread writer_;
};

}  // namespace engine
