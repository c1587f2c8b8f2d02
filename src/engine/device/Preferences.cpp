/*
 * Keeps a JSON object in memory behind a mutex and lets a thread of its own copy it to the file.
 * Every change raises a version number and wakes that thread, which calls Flush; Flush compares
 * the version with the last one written. Reading looks in memory alone and does not wait for the
 * disk. Where both locks are needed, writing_ is taken before mutex_.
 */
#include "engine/device/Preferences.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace engine {

Preferences& Preferences::Get() {
    static std::unique_ptr<Preferences> current;
    const auto file = GetDirectories().Persistent / "preferences.json";
    // When the persistent directory has changed, the old object goes first: its destructor joins
    // the writer thread, so that one has ended before the next file is read.
    if (!current || current->file_ != file) {
        current.reset();
        current = std::make_unique<Preferences>(file);
    }
    return *current;
}

Preferences::Preferences(std::filesystem::path file) : file_(std::move(file)) {
    std::optional<std::string> text;
    try {
        text = ReadFile(file_);
    } catch (const FileError& error) {
        isOutOfReach_ = true;
        LogError(std::string("The preferences start empty, and will not be kept. ") + error.what());
    }
    try {
        if (text) values_ = ParseJson(*text, file_.string()).as_object();
    } catch (const std::exception& error) {
        const std::filesystem::path aside = file_.string() + ".damaged";
        std::error_code ignored;
        std::filesystem::rename(file_, aside, ignored);
        LogError("The preferences start empty; the old ones are now " + aside.string() + ". " + error.what());
    }
    // Started last, because the constructor fills values_ without holding the lock.
    writer_ = std::thread([this] { WriteChanges(); });
}

Preferences::~Preferences() {
    {
        std::lock_guard lock(mutex_);
        stopping_ = true;
    }
    changed_.notify_one();
    writer_.join();
}

template <class T>
std::optional<T> Preferences::Find(std::string_view key) const {
    std::lock_guard lock(mutex_);
    const json::value* const value = values_.if_contains(key);
    if (!value) return std::nullopt;
    if constexpr (std::is_same_v<T, std::string>) {
        if (value->is_string()) return std::string(value->get_string());
    } else {
        boost::system::error_code error;
        // Fails for a text, and for a number that T cannot stand for: 2.5 asked for as an int
        // leads to the fallback.
        const T number = value->to_number<T>(error);
        if (!error) return number;
    }
    return std::nullopt;
}

int Preferences::Integer(std::string_view key, int fallback) const { return Find<int>(key).value_or(fallback); }
double Preferences::Number(std::string_view key, double fallback) const { return Find<double>(key).value_or(fallback); }
std::string Preferences::Text(std::string_view key, std::string_view fallback) const {
    return Find<std::string>(key).value_or(std::string(fallback));
}
bool Preferences::Has(std::string_view key) const {
    std::lock_guard lock(mutex_);
    return values_.contains(key);
}

void Preferences::Store(std::string_view key, json::value value) {
    Change([&] { values_[key] = std::move(value); });
}
void Preferences::Delete(std::string_view key) {
    Change([&] { values_.erase(key); });
}

template <class Action>
void Preferences::Change(const Action& action) {
    {
        std::lock_guard lock(mutex_);
        action();
        ++version_;
    }
    changed_.notify_one();
}

void Preferences::Flush() {
    const std::lock_guard writing(writing_);
    std::unique_lock lock(mutex_);
    if (written_ == version_ || isOutOfReach_) return;
    const int version = version_;
    JsonWriter writer(JsonStyle::Indented);
    writer.Value(values_);
    // Others may read and set while the disk works. If version 5 is being written when a change
    // makes it 6, written_ becomes 5 and the next Flush writes again.
    lock.unlock();
    WriteFile(file_, writer.Take());
    lock.lock();
    written_ = version;
}

void Preferences::WriteChanges() {
    std::unique_lock lock(mutex_);
    int tried = 0;
    while (true) {
        // Both numbers start at 0, so nothing is written before the first change. A version whose
        // writing failed counts as tried: the next attempt comes with the next change, not at
        // once.
        changed_.wait(lock, [&] { return stopping_ || version_ != tried; });
        // Reached with stopping_ set and nothing new; a change made before the stop still gets its
        // round first.
        if (version_ == tried) return;
        tried = version_;
        lock.unlock();
        try {
            Flush();
        } catch (...) {
            LogException(std::current_exception());
        }
        lock.lock();
    }
}

}  // namespace engine
