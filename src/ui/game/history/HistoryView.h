#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** Who said what. */
class HistoryItem : public Component {
  public:
    Ref<Label> characterName, text;
    /** Seen behind the last line of all. */
    Ref<SceneObject> lastMark;

    void Setup(const std::string& characterLocalizedName, std::string dialogueText);
};
BOOST_DESCRIBE_STRUCT(HistoryItem, (Component), (characterName, text, lastMark))

/** The last lines of the story, the oldest first, made anew each time that it is opened. */
class HistoryView : public Component {
  public:
    Ref<Button> historyButton, historyButtonClose;
    Ref<SceneObject> historyContent;
    Ref<SceneObject> historyItemContainer;
    Ref<Template> historyItemTemplate;
    /** Stands at the last line. */
    Ref<ScrollView> scrollView;

    /** Before the language changes: what was said stays in the old one, and so do the names beside it. */
    static void KeepNames();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

  private:
    Task<> Open();
    Task<> Close();
    Task<> StayAt(Vec2 position, CancellationToken token);
    /** Also a short history stands at the lower end. */
    void FillWindow();
    /** Empty for what is not listed. */
    static std::string NameOf(const std::string& characterTRN, const OrderedMap<std::string, std::string>& tags);

    std::vector<Ref<HistoryItem>> historyItems_;
    Ref<Selectable> selectedBefore_;
    double openedAt_ = 0;
    Vec2 position_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(HistoryView, (Component),
                      (historyButton, historyButtonClose, historyContent, historyItemContainer, historyItemTemplate,
                       scrollView))

}  // namespace game
