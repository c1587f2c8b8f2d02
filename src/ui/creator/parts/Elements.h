#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/model/AvatarElement.h"

/** What all kinds of elements have in common. */
namespace game {

const std::string& TrnOf(const AvatarElement& element);
/** In the player's language. */
std::string NameOf(const AvatarElement& element);
/** Whether the element's tile shows the player's own avatar in it. */
bool HasLivePicture(const AvatarElement& element);
/** -1 when absent. */
int IndexOf(const std::vector<AvatarElement>& elements, const std::string& trn);
/** The first that the avatar is seen in, or is; -1 when there is none. */
int IndexOfWorn(const std::vector<AvatarElement>& elements, const Avatar& avatar);

template <class Record>
std::vector<AvatarElement> ElementsOf(const OrderedMap<std::string, std::shared_ptr<Record>>& records) {
    std::vector<AvatarElement> elements;
    for (const auto& [trn, record] : records) elements.emplace_back(std::shared_ptr<const Record>(record));
    return elements;
}

}  // namespace game
