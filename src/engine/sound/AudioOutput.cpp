/*
 * Hands voices from the caller to a thread that owns the speakers. Callers only change a few
 * fields under a mutex and wake the thread; it takes the new voices over and works with the
 * speakers while the mutex is free. The thread starts with the first sound played and ends when
 * output is switched off.
 */
#include "engine/sound/AudioOutput.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/sound/Speakers.h"

namespace engine {
namespace {

class AudioThread {
  public:
    ~AudioThread() {
        Change([this] { stopping_ = true; });
        thread_.join();
    }
    void Play(std::shared_ptr<Voice> voice) {
        Change([&] {
            if (!hasFailed_) voices_.push_back(std::move(voice));
        });
    }
    void SetPaused(bool paused) {
        Change([&] { paused_ = paused; });
    }

  private:
    template <class Action>
    void Change(const Action& action) {
        {
            // Setting changed_ under the mutex keeps a wake-up from getting lost: if the thread is
            // busy with the speakers, it finds the flag set and does not go to sleep.
            std::lock_guard lock(mutex_);
            action();
            changed_ = true;
        }
        wake_.notify_one();
    }

    void Run() {
        try {
            Speakers speakers;
            std::unique_lock lock(mutex_);
            while (!stopping_) {
                changed_ = false;
                // The queue is emptied in the same locked stretch that clears changed_, so a voice
                // added later sets the flag again.
                const auto voices = std::exchange(voices_, {});
                const bool paused = paused_;
                lock.unlock();
                speakers.SetPaused(paused);
                for (const auto& voice : voices) speakers.Add(voice);
                speakers.Update();
                lock.lock();
                const auto isChanged = [this] { return changed_; };
                // With nothing to be heard the thread sleeps until a change; otherwise it also
                // wakes every 15 milliseconds to update the speakers.
                if (speakers.AreSilent() || paused) {
                    wake_.wait(lock, isChanged);
                } else {
                    wake_.wait_for(lock, std::chrono::milliseconds(15), isChanged);
                }
            }
        } catch (const std::exception& error) {
            LogWarning(std::string("Sounds cannot be heard: ") + error.what());
            // The lock taken inside the try block is released by now, so locking again cannot
            // deadlock.
            std::lock_guard lock(mutex_);
            // From here on Play drops its voices, as nobody would take them from the queue.
            hasFailed_ = true;
            voices_.clear();
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    std::vector<std::shared_ptr<Voice>> voices_;
    bool paused_ = false, changed_ = false, stopping_ = false, hasFailed_ = false;
    // Declared last, so that all fields that Run uses exist before the thread starts.
    std::thread thread_{[this] { Run(); }};
};

bool isOn = true;
std::unique_ptr<AudioThread> audioThread;

}  // namespace

void AudioOutput::Play(std::shared_ptr<Voice> voice) {
    if (!isOn) return;
    if (!audioThread) audioThread = std::make_unique<AudioThread>();
    audioThread->Play(std::move(voice));
}

void AudioOutput::SetPaused(bool paused) {
    if (audioThread) audioThread->SetPaused(paused);
}

void AudioOutput::SetOn(bool on) {
    isOn = on;
    if (!on) audioThread.reset();
}

}  // namespace engine
