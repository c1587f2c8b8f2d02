#include "content/data/RecordType.h"
#include "content/records/AudioConfig.h"
#include "content/records/DialogueSettings.h"
#include "content/records/Season.h"
#include "content/records/WelcomeInterstitialData.h"

namespace game {

REGISTER_RECORDS(Season, "SeasonFilePath")
REGISTER_RECORDS(Episode, "EpisodeFilePath", {.Need = RecordNeed::Records})
REGISTER_RECORDS(Chapter, "ChapterFilePath", {.Need = RecordNeed::Records})
REGISTER_RECORDS(DialogueSettings, "DialogueSettingsFilePath")
REGISTER_RECORDS(WelcomeInterstitialData, "WelcomeInterstitialFilePath")
REGISTER_RECORDS(AudioConfig, "AudioConfigFilePath")

}  // namespace game
