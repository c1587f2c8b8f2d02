#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

class RuntimeScene;

/** Shows the story's lines: finds speaker, feeling, text and tags, and waits until the player is done with them. */
class IDialogueParserService {
  public:
    virtual ~IDialogueParserService() = default;

    /** While it is set, lines pass unseen, up to the next one with choices. */
    bool ShouldSkipDialogues = false;
    /** Set when the next line was on screen before the game was last left. */
    bool IsLineRestored = false;
    /** The line is in its model and waits for the player. */
    Event<> OnDialogueReady;

    /** Ends when the player is done with the line, or at once when it is not shown. */
    virtual Task<> ParseNextDialogue(std::shared_ptr<RuntimeScene> currentRuntimeScene,
                                     CancellationToken cancellationToken) = 0;
    /** For choices that no line came with: shows them with the line before. */
    virtual Task<> OfferChoices(std::shared_ptr<RuntimeScene> scene, CancellationToken token) = 0;
    virtual void Shutdown() = 0;
};

}  // namespace game
