#include "ui/menu/home/HomePeople.h"

#include "engine/ui/Image.h"
#include "framework/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/LoveLeaderboard.h"
#include "state/models/UserModel.h"

namespace game {

REGISTER_COMPONENT(HomePeople)

void HomePeople::OnCreate() {
    const auto& user = Model<UserModel>();
    if (!user.HasPlayerAvatarBeenCreated) {
        middle->Object().Need<Image>().Color = Color(0.12f, 0.09f, 0.24f, 1);
        return middle->Show(user.PartnerCharacter->TRN).Forget();
    }
    middle->Show(user.PlayerCharacter->TRN).Forget();
    left->Show(user.PartnerCharacter->TRN).Forget();
    right->Show(Admirer()).Forget();
}

std::string HomePeople::Admirer() {
    std::vector<std::string> known;
    for (const auto& character : CharacterUtils::GetCharactersWithBio()) {
        if (!CharacterUtils::IsDynamicPlayer(character->TRN) && CharacterUtils::IsKnownByPlayer(character->TRN))
            known.push_back(character->TRN);
    }
    if (known.empty()) return {};
    const auto ranked = LoveLeaderboardUtils::GetOrderedCharacterLovePoints(known);
    return ranked.empty() ? known.front() : ranked.front().CharacterTRN;
}

}  // namespace game
