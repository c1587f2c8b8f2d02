#include "state/files/CloudPatience.h"

#include "engine/core/Format.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/Debug.h"

namespace game {
namespace {

/** Seconds that the cloud has for an answer, even when it has been silent before. */
constexpr double LAST_HOPE = 0.5;

int questions = 0;
/** When the cloud last gave an answer, or was asked while nobody else was waiting. */
double silentSince = 0;

Task<> CancelWhenSilent(CancellationSource source, double seconds) {
    const auto isSilent = [seconds, begin = Time::Now()] {
        return questions > 0 && Time::Now() >= std::max(silentSince + seconds, begin + LAST_HOPE);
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

void CloudPatience::Renew() { silentSince = Time::Now(); }

CloudPatience::Question::Question() {
    if (questions++ == 0) Renew();
}

CloudPatience::Question::~Question() { --questions; }

}  // namespace game
