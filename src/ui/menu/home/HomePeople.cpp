#include "ui/menu/home/HomePeople.h"

#include "engine/core/Screen.h"
#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Element.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "stage/characters/LoveLeaderboard.h"
#include "state/database/IDbService.h"
#include "state/models/UserModel.h"

namespace game {

REGISTER_COMPONENT(HomePeople)

void HomePeople::OnCreate() {
    const auto& user = Model<UserModel>();
    if (!user.HasPlayerAvatarBeenCreated) {
        middle->Emote.clear();
        return Bring(middle, strangerTRN, question).Forget();
    }
    const std::string& partner = user.PartnerCharacter->TRN;
    Bring(middle, user.PlayerCharacter->TRN).Forget();
    Bring(left, CharacterUtils::IsKnownByPlayer(partner) ? partner : strangerTRN).Forget();
    Bring(right, Admirer()).Forget();
}

void HomePeople::OnStart() {
    Fit();
    resizing_ = Screen::Changed().Subscribe([this] { Fit(); });
}

void HomePeople::Fit() {
    const float scale = std::clamp(Element::On(Object())->ParentElement()->Height() / 1280, 1.0f, 1.2f);
    Object().SetLocalScale({scale, scale});
}

Task<> HomePeople::Bring(Ref<CharacterPicture> person, std::string characterTRN, Ref<SceneObject> sign) {
    co_await person->Show(std::move(characterTRN));
    if (!person) co_return;
    if (sign) sign->SetActive(true);
    for (TweenPlayer* const motion : person->Object().GetAll<TweenPlayer>()) {
        if (!motion->AutoPlay) motion->Play();
    }
}

std::string HomePeople::Admirer() const {
    std::vector<std::string> known;
    const std::string& partner = Model<UserModel>().PartnerCharacter->TRN;
    for (const auto& character : CharacterUtils::GetCharactersWithBio()) {
        const bool isThird = !CharacterUtils::IsPlayer(character->TRN) && character->TRN != partner;
        if (isThird && character->HasAvatar() && CharacterUtils::IsKnownByPlayer(character->TRN))
            known.push_back(character->TRN);
    }
    const auto companion = std::ranges::find(known, Locator::Get<IDbService>()->Load<std::string>(companionKey));
    if (companion != known.end()) return *companion;
    const auto heartbeat = [](const std::string& trn) {
        return LoveLeaderboardUtils::GetCharacterLovePoints(trn).NewLovePoints;
    };
    const auto fastest = std::ranges::max_element(known, {}, heartbeat);
    return fastest == known.end() ? std::string() : *fastest;
}

}  // namespace game
