#pragma once

#include "engine/ui/InputField.h"
#include "framework/services/Modules.h"
#include "framework/ui/ViewList.h"
#include "story/playing/InkUtils.h"

namespace game {

/** One scene of the story, and whether it begins with "coming soon", and ends there. */
class SceneComingSoonItem : public Component {
  public:
    Ref<Label> text;
    Ref<Toggle> toggle;

    void Setup(const SceneComingSoonData& sceneData);
};
BOOST_DESCRIBE_STRUCT(SceneComingSoonItem, (Component), (text, toggle))

/**
 * Puts a block that says "coming soon" into scenes, or takes it out, in all languages. That changes the device's own
 * copies of the stories; the next start of the game reads them, so the game ends afterwards.
 */
class ComingSoonDevelopmentPanel : public Component {
  public:
    Ref<SceneObject> scenesContainer;
    Ref<Button> applyButton;
    Ref<Label> applyButtonText;
    Ref<Template> sceneComingSoonItemTemplate;

    void OnCreate() override;
    void OnDestroy() override { reading_.Cancel(); }

  private:
    Task<> ReadScenes(CancellationToken token);
    Task<> Apply();

    std::string comingSoonContent_;
    std::vector<SceneComingSoonData> sceneDataList_;
    ViewList<SceneComingSoonItem> sceneComingSoonItems_;
    CancellationSource reading_;
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(ComingSoonDevelopmentPanel, (Component),
                      (scenesContainer, applyButton, applyButtonText, sceneComingSoonItemTemplate))

}  // namespace game
