#include "story/playing/DialogueParserService.h"

#include <boost/algorithm/string/trim.hpp>
#include <set>

#include "avatar/photos/IAvatarScreenshotService.h"
#include "content/records/InteractiveFictionConfig.h"
#include "framework/models/Store.h"
#include "framework/services/ActionRouter.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "stage/characters/CharacterUtils.h"
#include "state/flow/IDependenciesManager.h"
#include "state/models/GameStateModel.h"
#include "story/TagUtils.h"
#include "story/blobs/IBlobService.h"
#include "story/playing/IInkListenerService.h"

namespace game {
namespace {

constexpr auto CHANNEL = "SceneSystems";
constexpr auto SPEAKER_LIST = "CHARACTER";
constexpr size_t HISTORY_LENGTH = 30;

std::string LayerOf(const OrderedMap<std::string, std::string>& tags) {
    const std::string* const layer = tags.Find("speaker");
    return layer && *layer == ConversationLayerId::OUTSIDE ? *layer : ConversationLayerId::INSIDE;
}

/** These tags say which screen shows a line. With any other value, none would. */
const std::pair<const char*, std::set<std::string>> SCREEN_TAGS[] = {
    {"speaker", {ConversationLayerId::INSIDE, ConversationLayerId::OUTSIDE}},
    {"choices-ui", {"default", "grid", "list-selector"}},
};

OrderedMap<std::string, std::string> ParseLineTags(const std::vector<std::string>& tags) {
    auto parsed = TagUtils::ParseTags(tags);
    for (const auto& [tag, known] : SCREEN_TAGS) {
        const std::string* const value = parsed.Find(tag);
        if (!value || known.contains(*value)) continue;
        TagUtils::TellUnknown(tag, *value);
        parsed.Remove(tag);
    }
    return parsed;
}

void AddToHistory(const std::string& characterTRN, const std::string& text,
                  const OrderedMap<std::string, std::string>& tags) {
    auto& state = Model<GameStateModel>();
    auto& lines = state.DialogueHistoryList;
    const bool wasTold = std::exchange(state.IsLineInHistory, true) && !lines.empty();
    if (!lines.empty() && lines.back().Key == characterTRN && lines.back().Value == text) return;
    if (wasTold) {
        lines.pop_back();
        if (!state.TagsHistory.empty()) state.TagsHistory.pop_back();
    }
    lines.push_back({characterTRN, text});
    state.TagsHistory.push_back(tags);
    while (lines.size() > HISTORY_LENGTH) lines.erase(lines.begin());
    while (state.TagsHistory.size() > lines.size()) state.TagsHistory.erase(state.TagsHistory.begin());
}

}  // namespace

std::optional<DialogueParserService::Line> DialogueParserService::Read(const std::string& text) {
    const size_t colon = text.find(": ");
    if (colon == text.npos) return std::nullopt;
    Line line{.Speaker = text.substr(0, colon), .Text = boost::trim_copy(text.substr(colon + 1))};
    if (line.Text.starts_with('(')) {
        const size_t end = line.Text.find(')') + 1;
        line.Emotion = line.Text.substr(0, end);
        std::erase_if(line.Emotion, [](char c) { return c == '(' || c == ')'; });
        line.Text = boost::trim_copy(line.Text.substr(end));
    }
    return line;
}

Task<> DialogueParserService::ParseNextDialogue(std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    const bool isRestored = std::exchange(IsLineRestored, false);
    if (!scene) {
        Debug::LogWarning("Tried to parse a dialogue from a null scene", CHANNEL);
        co_return;
    }
    const std::string text = boost::trim_copy(scene->CurrentText());
    if (text.empty()) co_return;
    const auto line = Read(scene->CurrentText());
    if (!line) {
        Debug::LogError("Character name is null for dialogue \"" + text + "\".", CHANNEL);
        co_return;
    }
    if (ShouldSkipDialogues) {
        if (scene->CurrentChoices().empty()) co_return;
        ShouldSkipDialogues = false;
    }
    const std::string layer = LayerOf(TagUtils::ParseTags(scene->CurrentTags()));
    const std::string trn = runtime_.lock()->GetTRNFromInkHelper(SPEAKER_LIST, line->Speaker);

    const auto listeners = Locator::Get<IInkListenerService>();
    const bool storyListens = listeners->ContainsListener("PreSpeak");
    if (storyListens) {
        co_await RaiseDialogueEvent("PreSpeak", *line, layer, scene, token);
        if (token.IsCancelled()) co_return;
        // As a rule the listener's functions make somebody the speaker. They are skipped for a restored line, whose
        // people came back with the stage, and they may name another position than the one where somebody stands.
        const auto people = Locator::Get<ISceneCharactersManager>();
        if (layer == ConversationLayerId::INSIDE && (isRestored || people->GetPositionDataByCharacterTRN(trn))) {
            people->SetCurrentSpeaker(trn);
        }
    } else {
        if (!scene->IsFallback) {
            Debug::LogError(
                "There is no Pre Speak Event Subscribed. Using pre speak fallback. This will show the default "
                "character",
                CHANNEL);
        }
        co_await Locator::Get<ISceneCharactersManager>()->ShowOnscreenCharacter(
            Locator::Get<InteractiveFictionConfig>()->DefaultCharacterTRN, "left", true, token);
    }
    if (token.IsCancelled()) co_return;
    co_await Show(trn, line->Text, scene->CurrentTags(), scene, token);
    if (storyListens && !token.IsCancelled() && listeners->ContainsListener("PostSpeak")) {
        co_await RaiseDialogueEvent("PostSpeak", *line, layer, scene, token);
    }
}

Task<> DialogueParserService::OfferChoices(std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    const auto& state = Model<GameStateModel>();
    std::string speaker = Locator::Get<InteractiveFictionConfig>()->NarratorTRN, text;
    if (!state.DialogueHistoryList.empty()) {
        speaker = state.DialogueHistoryList.back().Key;
        text = state.DialogueHistoryList.back().Value;
    }
    std::vector<std::string> tags = scene->CurrentTags();
    std::erase_if(tags, [](const std::string& tag) { return tag.starts_with("speaker"); });
    // A story may begin with choices: then there is no text to show with them.
    if (text.empty()) tags.push_back("dialogue-ui=Hidden");
    co_await Show(speaker, text, tags, scene, token);
}

Task<> DialogueParserService::RaiseDialogueEvent(std::string eventId, Line line, std::string layer,
                                                 std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    try {
        ink::Story& story = *scene->Story();
        ink::List speaker = story.MakeList(SPEAKER_LIST);
        const auto items = story.ItemsOf(SPEAKER_LIST);
        if (std::any_of(items.begin(), items.end(), [&](const auto& item) { return item.Name == line.Speaker; })) {
            speaker.Add(line.Speaker);
            const auto blobs = Locator::Get<IBlobService>();
            const std::string layers = story.Variable("conversationLayerBlobId").ToText();
            if (!layers.empty()) blobs->SetValueOfBlob(layers, layer + ".currentSpeaker", ToBlobValue(speaker));
            const std::string event = blobs->CreateBlob();
            blobs->SetValueOfBlob(event, "emotion", json::value(line.Emotion));
            blobs->SetValueOfBlob(event, "conversationLayer", json::value(layer));
            Locator::Get<IActionRouter>()->Invoke(eventId, InkListenerData{eventId, {event}});
        }
    } catch (const std::exception& error) {
        Debug::LogException("Could not find the Ink List with the name: CHARACTER", CHANNEL, error);
    }
    co_await WaitUntil([functions = sceneFunctionsService_,
                        scene] { return !functions->IsQueueExecuting() && scene->Story()->IsInDefaultFlow(); },
                       token);
}

Task<> DialogueParserService::Show(std::string characterTRN, std::string text, std::vector<std::string> tags,
                                   std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    const auto screens = Locator::Get<IScreenManager>();
    const auto tagData = ParseLineTags(tags);
    const std::string* const choicesUi = tagData.Find("choices-ui");
    if (choicesUi && *choicesUi == "list-selector" && !screens->IsScreenOpened(ScreenId::LIST_CHOICE)) {
        co_await screens->ShowScreen(ScreenId::LIST_CHOICE, token);
    }
    if (token.IsCancelled()) co_return;

    const bool isOutside = LayerOf(tagData) == ConversationLayerId::OUTSIDE;
    auto& conversations = Model<DialogueConversationsModel>();
    DialogueModel& model = isOutside ? conversations.Outside() : conversations.Inside();
    if (isOutside) {
        // A new screen shows at once what is pending, and the game may have been left in the middle of a line.
        model.PendingDialogue = false;
        model.HasToPlaySfx = true;
        co_await ShowFaceOf(characterTRN, token);
    } else if (screens->IsScreenOpened(ScreenId::OUTSIDE_SPEAKER_DIALOGUE)) {
        co_await screens->CloseScreen(ScreenId::OUTSIDE_SPEAKER_DIALOGUE, token);
        ReleaseFace();
    }
    if (token.IsCancelled()) co_return;

    std::vector<SceneChoice> choices = scene->CurrentChoices();
    const bool hasChoices = !choices.empty();
    model.CharacterTRN = characterTRN;
    model.Text = text;
    model.Tags.Overwrite(tagData);
    model.Choices.Overwrite(std::move(choices));
    model.Type = hasChoices ? DialogueType::DialogueWithChoices : DialogueType::Dialogue;
    model.PendingDialogue.ForceValueChange(true);
    if (!scene->IsFallback) AddToHistory(characterTRN, text, tagData);
    OnDialogueReady.Notify();
    co_await WaitUntil([&model] { return !model.PendingDialogue; }, token);
}

Task<> DialogueParserService::ShowFaceOf(std::string characterTRN, CancellationToken token) {
    const auto screens = Locator::Get<IScreenManager>();
    std::string face;
    try {
        const auto photos = Locator::Get<IAvatarScreenshotService>();
        if (const auto avatar = CharacterUtils::GetAvatarOfCharacter(characterTRN)) {
            const std::string outfit = CharacterUtils::GetCharacterCurrentOutfit(characterTRN);
            co_await photos->GetScreenshotTexture(*avatar, CameraType::FaceCloseUp, outfit, token, true);
            face = photos->GetScreenshotTextureTRN(*avatar, CameraType::FaceCloseUp, outfit);
        }
    } catch (const OperationCancelled&) {
        co_return;
    } catch (const std::exception& error) {
        // The line is shown without a face, too.
        Debug::LogException("There is no picture of " + characterTRN, CHANNEL, error);
    }
    if (token.IsCancelled()) co_return;
    if (screens->IsScreenOpened(ScreenId::OUTSIDE_SPEAKER_DIALOGUE)) {
        Model<DialogueConversationsModel>().Outside().HasToPlaySfx = false;
        co_await screens->CloseScreen(ScreenId::OUTSIDE_SPEAKER_DIALOGUE, token);
    }
    if (face != lastAvatarScreenshotTRN_) ReleaseFace();
    if (!face.empty()) {
        lastAvatarScreenshotTRN_ = face;
        Locator::Get<IDependenciesManager>()->MarkDependencyAsPersistent(face, DependenciesConstants::TEXTURE_TYPE);
    }
    if (!token.IsCancelled()) co_await screens->ShowScreen(ScreenId::OUTSIDE_SPEAKER_DIALOGUE, token);
}

void DialogueParserService::ReleaseFace() {
    if (lastAvatarScreenshotTRN_.empty()) return;
    Locator::Get<IDependenciesManager>()->RemovePersistentAsset(std::exchange(lastAvatarScreenshotTRN_, {}));
}

void DialogueParserService::Shutdown() { ReleaseFace(); }

}  // namespace game
