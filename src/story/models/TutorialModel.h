#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** One page, in the player's language. */
struct TutorialData {
    std::string Title, Message, ImageTRN;
    /** Where there is no ImageTRN: the text of this key names the picture. */
    std::string ImageKey;
};
BOOST_DESCRIBE_STRUCT(TutorialData, (), (Title, Message, ImageTRN, ImageKey))

/**
 * The pages that the screen "Tutorial" has to show. Whoever has something to explain appends pages, then opens the
 * screen if it is not open; it also takes pages that come while it is open. It empties the list when the player has
 * seen the last page, and when it is destroyed; so does the end of a chapter's scene.
 */
struct TutorialModel {
    SubscribableList<TutorialData> TutorialDataList;

    void Reset() { TutorialDataList.Clear(); }
};

/** The tutorials that can be seen again, as the content holds them. */
struct TutorialPageDefinition {
    std::string TitleLocKey, MessageLocKey, ImageTRN, ImageKey;
};
BOOST_DESCRIBE_STRUCT(TutorialPageDefinition, (), (TitleLocKey, MessageLocKey, ImageTRN, ImageKey))

struct TutorialDefinition {
    std::string NameLocKey;
    std::vector<TutorialPageDefinition> Pages;
};
BOOST_DESCRIBE_STRUCT(TutorialDefinition, (), (NameLocKey, Pages))

}  // namespace game
