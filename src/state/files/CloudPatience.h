#pragma once

#include "engine/core/Cancellation.h"
#include "framework/files/Protocol.h"

namespace game {

/** The cloud is out of reach. Later it may take, or give, the same. */
class NoAnswer : public FileError {
  public:
    using FileError::FileError;
};

/**
 * How long somebody waits for the player's cloud, which may never answer. While answers come, to anybody and however
 * slowly, it is there. When it has owed one for so many seconds it is away, for all that is asked with this token.
 * Whoever comes late has not to wait for as long again.
 */
class CloudPatience {
  public:
    /** Seconds for a player who can go on without the cloud, and for everybody else. */
    static constexpr double SHORT = 2, LONG = 60;

    explicit CloudPatience(double seconds, const CancellationToken& token = {});
    ~CloudPatience() { source_.Cancel(); }
    CloudPatience(const CloudPatience&) = delete;

    CancellationToken Token() const { return source_.Token(); }
    bool IsOver() const { return source_.IsCancelled(); }

    /** To be called when the cloud has answered. */
    static void Renew();
    /** Lives as long as somebody waits for an answer. */
    class Question {
      public:
        Question();
        ~Question();
        Question(const Question&) = delete;
    };

  private:
    CancellationSource source_;
};

}  // namespace game
