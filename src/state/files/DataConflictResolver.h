#pragma once

#include "framework/localization/LocalizationManager.h"
#include "framework/models/BaseModel.h"
#include "framework/ui/ModalService.h"

namespace game {

/**
 * Asks the player once for all models whose copies on this device and in the cloud have gone different ways. Everything
 * is then as one of the two has it.
 */
class DataConflictResolver : public std::enable_shared_from_this<DataConflictResolver> {
  public:
    DataConflictResolver(std::shared_ptr<IScreenManager> screenManager, std::shared_ptr<IModalService> modalService,
                         std::shared_ptr<ILocalizationManager> localizationManager)
        : screenManager_(std::move(screenManager)),
          modalService_(std::move(modalService)),
          localizationManager_(std::move(localizationManager)) {}

    bool IsDataConflictRequired() const { return !conflicts_.empty(); }
    /** Drops questions that an earlier player has not answered. */
    void Forget() { conflicts_.clear(); }
    /** Adds a model to the question. Either action makes the model what that copy has. */
    void Add(const ModelMetadata& expected, const ModelMetadata& target, std::function<void()> onExpectedSelected,
             std::function<void()> onTargetSelected);
    /** How far both have come, by the chapters' TRNs: dates alone do not tell which one the player means. */
    void SetChapters(std::string expectedTRN, std::string targetTRN);
    /** Ends with the answer, at once when there is nothing to ask. Cancelled, it leaves all models as they are. */
    Task<> ResolveDataConflicts(CancellationToken token);
    /**
     * The player's progress cannot be read as a whole just now. True when the player wants it to be tried again; false
     * when they go on with what there is, if they can. What a newer build has saved needs an update first.
     */
    Task<bool> AskToTryAgain(bool canGoOn, bool isOfNewerBuild, CancellationToken token);

  private:
    struct Conflict {
        std::function<void()> OnExpectedSelected, OnTargetSelected;
    };
    /** Shows the dialog, for which the loading screen makes room, and waits for the answer. */
    Task<> Ask(std::function<void()> showDialog, std::function<bool()> isAnswered, CancellationToken token);
    void ShowConflict();
    void Select(std::function<void()> Conflict::*side);
    std::string MakeDescriptionKey() const;

    const std::shared_ptr<IScreenManager> screenManager_;
    const std::shared_ptr<IModalService> modalService_;
    const std::shared_ptr<ILocalizationManager> localizationManager_;
    std::vector<Conflict> conflicts_;
    /** Metadata of the newest copies. */
    ModelMetadata expectedMetadata_, targetMetadata_;
    std::string expectedChapter_, targetChapter_;
};

}  // namespace game
