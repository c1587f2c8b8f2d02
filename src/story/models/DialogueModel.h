#pragma once

#include "framework/models/Subscribable.h"
#include "stage/characters/ISceneCharactersManager.h"

namespace game {

/** Something that the player can say or do. */
struct SceneChoice {
    /** What RuntimeSceneService::SelectChoice takes: its place among the choices of the line. */
    int Index = 0;
    std::string Text;
    /** As the story has them, "key=value". */
    std::vector<std::string> Tags;

    bool operator==(const SceneChoice&) const = default;
};

enum class DialogueType { None = 0, Dialogue = 1, DialogueWithChoices = 2 };
BOOST_DESCRIBE_ENUM(DialogueType, None, Dialogue, DialogueWithChoices)

/** Where a line is spoken. */
struct ConversationLayerId {
    /** Among the people on stage. */
    static constexpr auto INSIDE = "inside";
    /** From elsewhere, as on the radio. */
    static constexpr auto OUTSIDE = "outside";
};

/**
 * The line that the story shows right now. It is complete when `PendingDialogue` tells its subscribers that it is true,
 * which it does for every line, also when it was true already. The story goes on when a screen sets it to false.
 */
struct DialogueModel {
    /** Without the speaker's name and feeling. */
    SubscribableValue<std::string> Text;
    SubscribableDictionary<std::string, std::string> Tags;
    SubscribableList<SceneChoice> Choices;
    SubscribableValue<DialogueType> Type;
    SubscribableValue<bool> PendingDialogue;
    /** Where the speaker stands; none when they are not on stage. Only set in the inside layer. */
    std::shared_ptr<game::PositionData> PositionData;
    /** The story wants this layer's screen gone. Only Reset makes it false again. */
    SubscribableValue<bool> ForceHideUIElements;
    SubscribableValue<std::string> CharacterTRN;
    /** The screen of the outside layer opens with its sound. */
    bool HasToPlaySfx = false;

    void Reset();
};

/** The current lines of both layers, by ConversationLayerId. */
struct DialogueConversationsModel {
    OrderedMap<std::string, std::shared_ptr<DialogueModel>> Conversations = {
        {ConversationLayerId::INSIDE, std::make_shared<DialogueModel>()},
        {ConversationLayerId::OUTSIDE, std::make_shared<DialogueModel>()}};

    DialogueModel& Inside() { return *Conversations.At(ConversationLayerId::INSIDE); }
    DialogueModel& Outside() { return *Conversations.At(ConversationLayerId::OUTSIDE); }
};

}  // namespace game
