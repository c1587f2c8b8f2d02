#include "state/files/CloudPatience.h"

#include "engine/core/Format.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/Debug.h"

namespace game {
namespace {

int64_t answers = 0;

Task<> CancelWhenSilent(CancellationSource source, double seconds) {
    const auto isSilent = [seconds, heard = int64_t(-1), end = 0.0]() mutable {
        if (std::exchange(heard, answers) != answers) end = Time::Now() + seconds;
        return Time::Now() >= end;
    };
    co_await WaitUntil(isSilent, source.Token());
    if (source.IsCancelled()) co_return;
    Debug::LogWarning(Format("The player's cloud has said nothing for {0} seconds", seconds), "FileSystem");
    source.Cancel();
}

}  // namespace

CloudPatience::CloudPatience(double seconds, const CancellationToken& token)
    : source_(CancellationSource::Linked(token)) {
    CancelWhenSilent(source_, seconds).Forget();
}

void CloudPatience::Renew() { ++answers; }

}  // namespace game
