#pragma once

#include "framework/localization/LocalizationManager.h"
#include "framework/models/BaseModel.h"
#include "framework/ui/ModalService.h"

namespace game {

/** One of two journeys that have gone different ways, as the player is told of it. */
struct JourneySide {
    std::string DeviceName;
    /** Unix seconds. */
    int64_t Time = 0;
    /** How far it has come: dates alone do not tell which one the player means. */
    std::string ChapterTRN;
};

/** What the player is asked before the game can go on. */
class DataConflictResolver {
  public:
    DataConflictResolver(std::shared_ptr<IScreenManager> screenManager, std::shared_ptr<IModalService> modalService,
                         std::shared_ptr<ILocalizationManager> localizationManager)
        : screenManager_(std::move(screenManager)),
          modalService_(std::move(modalService)),
          localizationManager_(std::move(localizationManager)) {}

    /** Whether the player keeps the cloud's journey, and not the device's. None when cancelled. */
    Task<std::optional<bool>> AskForCloud(JourneySide device, JourneySide cloud, CancellationToken token);
    /**
     * The player's progress cannot be read as a whole just now. True when the player wants it to be tried again; false
     * when they go on with what there is, if they can. What a newer build has saved needs an update first.
     */
    Task<bool> AskToTryAgain(bool canGoOn, bool isOfNewerBuild, CancellationToken token);

  private:
    using Answer = std::shared_ptr<std::optional<bool>>;
    /** Shows the dialog, for which the loading screen makes room, and waits for the answer. */
    Task<> Ask(std::function<void()> showDialog, Answer answer, CancellationToken token);
    std::string MakeDescriptionKey(const JourneySide& device, const JourneySide& cloud) const;

    const std::shared_ptr<IScreenManager> screenManager_;
    const std::shared_ptr<IModalService> modalService_;
    const std::shared_ptr<ILocalizationManager> localizationManager_;
};

}  // namespace game
