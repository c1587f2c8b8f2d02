#pragma once

#include "framework/Game.h"
#include "ink/Story.h"
#include "story/models/DialogueModel.h"

namespace game {

/** A compiled story, ready to be played once. */
class RuntimeScene {
  public:
    RuntimeScene(std::string fileText, std::shared_ptr<const ink::Program> program);

    /** The ink source. */
    const std::string& FileText() const { return fileText_; }
    ink::Story* Story() const { return story_.get(); }
    /**
     * Whether this story only tells the player what is wrong with the real one: it is never saved and counts for
     * nothing.
     */
    bool IsFallback = false;
    /** The season whose story it is; none for a text from outside or a single scene. */
    std::optional<std::string> SeasonTRN;
    /** Fingerprint of the state that it was loaded with. */
    std::string StartState;
    /** Where the last line came from, as a path of the story; empty at first. */
    std::string PreviousPath;

    bool CanContinue() const { return story_->CanContinue(); }
    const std::string& CurrentText() const { return story_->Text(); }
    const std::vector<std::string>& CurrentTags() const { return story_->Tags(); }
    /** As JSON. */
    std::string CurrentState() const { return story_->Save(); }
    /** Numbered by their place, without those that are never shown. */
    std::vector<SceneChoice> CurrentChoices() const;
    /** In the order of the source, "knot" and "knot.stitch", without functions and those that take parameters. */
    const std::vector<std::string>& KnotsAndStitchNames() const { return knotsAndStitchNames_; }
    /** Empty when there is none. */
    std::string CurrentKnot() const;
    std::string PreviousKnot() const;
    /** File and line of the last line, for writers. */
    std::optional<ink::Story::SourceLine> DebugCurrentLine() const;

    /** Goes to the knot in a flow of its own. Throws when there is no such knot. */
    void SwitchFlow(const std::string& knotName, bool resetCallstack, const std::vector<ink::Value>& arguments);

  private:
    const std::string fileText_;
    const std::unique_ptr<ink::Story> story_;
    std::vector<std::string> knotsAndStitchNames_;
};

}  // namespace game
