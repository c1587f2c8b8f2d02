#pragma once

#include "story/playing/IDialogueParserService.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

class DialogueParserService : public IDialogueParserService,
                              public std::enable_shared_from_this<DialogueParserService> {
  public:
    DialogueParserService(std::weak_ptr<RuntimeSceneService> runtime,
                          std::shared_ptr<ISceneFunctionsService> sceneFunctionsService)
        : runtime_(std::move(runtime)), sceneFunctionsService_(std::move(sceneFunctionsService)) {}

    Task<> ParseNextDialogue(std::shared_ptr<RuntimeScene> currentRuntimeScene,
                             CancellationToken cancellationToken) override;
    Task<> OfferChoices(std::shared_ptr<RuntimeScene> scene, CancellationToken token) override;
    void Shutdown() override;

  private:
    /** A line taken apart. */
    struct Line {
        std::string Speaker, Emotion = "neutral", Text;
    };
    static std::optional<Line> Read(const std::string& text);
    /** Runs what the story has for the event "PreSpeak" or "PostSpeak". */
    Task<> RaiseDialogueEvent(std::string eventId, Line line, std::string layer, std::shared_ptr<RuntimeScene> scene,
                              CancellationToken token);
    Task<> Show(std::string characterTRN, std::string text, std::vector<std::string> tags,
                std::shared_ptr<RuntimeScene> scene, CancellationToken token);
    Task<> ShowFaceOf(std::string characterTRN, CancellationToken token);
    void ReleaseFace();

    const std::weak_ptr<RuntimeSceneService> runtime_;
    const std::shared_ptr<ISceneFunctionsService> sceneFunctionsService_;
    /** The picture of who speaks from elsewhere; it stays in memory as long as they do. */
    std::string lastAvatarScreenshotTRN_;
};

}  // namespace game
