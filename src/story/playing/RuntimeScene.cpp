#include "story/playing/RuntimeScene.h"

namespace game {

RuntimeScene::RuntimeScene(std::string fileText, std::shared_ptr<const ink::Program> program)
    : fileText_(std::move(fileText)), story_(std::make_unique<ink::Story>(std::move(program))) {
    for (const auto& knot : story_->Knots()) {
        if (knot.IsFunction || knot.HasParameters) continue;
        knotsAndStitchNames_.push_back(knot.Name);
        for (const auto& stitch : knot.Stitches) {
            if (!stitch.IsFunction && !stitch.HasParameters) {
                knotsAndStitchNames_.push_back(knot.Name + "." + stitch.Name);
            }
        }
    }
}

std::vector<SceneChoice> RuntimeScene::CurrentChoices() const {
    std::vector<SceneChoice> choices;
    for (const auto& choice : story_->Choices()) {
        if (!choice.IsFallback) choices.push_back({choice.Index, choice.Text, choice.Tags});
    }
    return choices;
}

std::string RuntimeScene::CurrentKnot() const {
    const auto position = story_->Current();
    return position ? position->Knot : "";
}

std::string RuntimeScene::PreviousKnot() const {
    const auto position = story_->Previous();
    return position ? position->Knot : "";
}

std::optional<ink::Story::SourceLine> RuntimeScene::DebugCurrentLine() const {
    if (PreviousPath.empty()) return std::nullopt;
    return story_->SourceOf(PreviousPath);
}

void RuntimeScene::SwitchFlow(const std::string& knotName, bool resetCallstack,
                              const std::vector<ink::Value>& arguments) {
    if (!story_->HasKnot(knotName)) {
        throw std::runtime_error("Could not find knot of name '" + knotName +
                                 "'. Make sure it is defined or included in the ink file");
    }
    story_->SwitchFlow(knotName);
    story_->GoTo(knotName, arguments, !resetCallstack);
}

}  // namespace game
