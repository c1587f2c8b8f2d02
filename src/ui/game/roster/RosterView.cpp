/*
 * Keeps a row of character portraits in step with the roster in GameSceneModel. RosterView reacts
 * to the model's add, remove and clear events, holds the items by character in items_ and their
 * order in left_ and right_, and lets Arrange rebuild balance, order, width and visibility after a
 * change. Each item loads its own picture and reloads it when the outfit changes or a new
 * screenshot of the avatar is saved. A character who is leaving is gone from items_ at once but
 * stays in the side lists until the hide animation has had its time.
 */
#include "ui/game/roster/RosterView.h"

#include "avatar/photos/IAvatarScreenshotService.h"
#include "content/data/DataManager.h"
#include "engine/core/Until.h"
#include "engine/motion/Tween.h"
#include "framework/ScreenOrientation.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "state/flow/GameSceneModel.h"
#include "state/models/UserModel.h"
#include "story/functions/FunctionTable.h"
#include "story/functions/ISceneFunctionsService.h"
#include "ui/game/common/CharacterPicture.h"

namespace game {

REGISTER_COMPONENT(CharacterRosterItem)
REGISTER_COMPONENT(RosterView)

// ---- CharacterRosterItem

void CharacterRosterItem::Setup(const std::string& characterTRN, const std::string& outfitName) {
    characterTRN_ = characterTRN;
    outfitName_ = outfitName;
    characterImage->SetEnabled(false);
    connections_ += Locator::Get<ISceneFunctionsService>()->OnQueueFunctionExecuted.Subscribe(
        [this](const std::string& id, const StoryValues& arguments) {
            // The id is tested first, so the arguments are read just for functions that set an
            // outfit.
            if (!id.starts_with("CharacterOutfitSet") || ReadTrn(arguments.at(0), "character") != characterTRN_) return;
            const std::string outfit = CharacterUtils::GetCharacterCurrentOutfit(characterTRN_);
            // Stores the new outfit and compares the old one: putting on the same outfit again
            // changes nothing, a different one loads a new picture and plays the entrance.
            if (std::exchange(outfitName_, outfit) == outfit) return;
            isEntering_ = true;
            Refresh();
        });
    // Their looks may have changed, and this picture with them.
    connections_ += Locator::Get<IAvatarScreenshotService>()->OnScreenshotSaved.Subscribe(
        [this](const AvatarScreenshot& screenshot) {
            // An item whose image is still disabled is passed over; there is no picture on it to
            // replace.
            const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(characterTRN_);
            if (character && character->AvatarTRN == screenshot.AvatarTRN && characterImage->IsEnabled()) Refresh();
        });
    Refresh();
}

void CharacterRosterItem::Refresh() {
    // Cancels the load before it, so that of two quick changes the later one decides the picture.
    latest_.Cancel();
    latest_ = CancellationSource::Linked(Lifetime());
    Object().Name = "Roster_Item-" + characterTRN_ + " " + outfitName_;
    Refresh(latest_.Token()).Forget();
}

Task<> CharacterRosterItem::Refresh(CancellationToken token) {
    const auto loading = LoadCharacterPicture(characterTRN_, cameraType, token, outfitName_);
    characterImage->Sprite = co_await Until(loading, token);
    characterImage->SetEnabled(static_cast<bool>(*characterImage->Sprite));
    kept_.Keep(GetCharacterPictureTRN(characterTRN_, cameraType, outfitName_));
    if (!*characterImage->Sprite)
        Debug::LogError("Cannot set the roster character image. The texture is null.", "GameScreen");
    // Clears the flag while reading it, so the entrance plays once and a reload for a new
    // screenshot doesn't repeat it.
    if (std::exchange(isEntering_, false)) TriggerShowAnimation();
    // Faces from far away don't show what they feel.
    if (cameraType != CameraType::MediumCloseUp) co_return;
    const auto loadingHappy = LoadEmotePicture(characterTRN_, "happy", token, outfitName_);
    const Ref<Sprite> happy = co_await Until(loadingHappy, token);
    // Without a happy picture the neutral one set above stays.
    if (!happy) co_return;
    characterImage->Sprite = happy;
    kept_.Keep(GetEmotePictureTRN(characterTRN_, "happy", outfitName_));
}

void CharacterRosterItem::TriggerShowAnimation() { Tweens::Restart("RosterItemShow", &characterImage->Object()); }
void CharacterRosterItem::TriggerHideAnimation() { Tweens::Restart("RosterItemHide", &characterImage->Object()); }

// ---- RosterView

void RosterView::OnCreate() {
    rosterParent->SetActive(false);
    GameSceneModel& model = Model<GameSceneModel>();
    connections_ += model.OnAddRosterCharacter.Subscribe(
        [this](const std::string& character, const std::string& outfit) { Add(character, outfit); });
    connections_ +=
        model.OnRemoveRosterCharacter.Subscribe([this](const std::string& character) { Remove(character).Forget(); });
    connections_ += model.OnClearRosterCharacters.Subscribe([this] {
        // Goes through a copy, because Remove takes entries out of items_ while the loop runs.
        for (const auto& [character, item] : OrderedMap(items_)) Remove(character).Forget();
    });
    connections_ += OnTurn([this] { Arrange(); });
    connections_ += model.ForceHideRoster.Subscribe([this](bool) { Arrange(); });
    // Characters who joined before this view existed sent their event to nobody here, so they are
    // taken from the model's list.
    for (const auto& [character, outfit] : model.RosterCharacters) Add(character, outfit);
}

void RosterView::Add(const std::string& characterTRN, const std::string& outfitName) {
    // Who is only heard has no face to show.
    if (items_.Contains(characterTRN) || !CharacterUtils::GetAvatarOfCharacter(characterTRN)) return;
    auto* const item = Instantiate<CharacterRosterItem>(characterItemTemplate, &characterContainer->Object());
    items_.Set(characterTRN, item);
    item->Setup(characterTRN, outfitName);
    // Newcomers go to the outer end of the shorter side, and to the right when both are equal.
    // Without the player, A, B, C and D added in turn give the left side D B and the right side A
    // C.
    if (left_.size() < right_.size()) {
        left_.insert(left_.begin(), characterTRN);
    } else {
        right_.push_back(characterTRN);
    }
    Arrange();
}

Task<> RosterView::Remove(std::string characterTRN) {
    const Ref<CharacterRosterItem>* const found = items_.Find(characterTRN);
    if (!found) co_return;
    // Copied before the entry is removed, since found points into items_.
    const Ref<CharacterRosterItem> item = *found;
    items_.Remove(characterTRN);
    item->TriggerHideAnimation();
    co_await Until(WaitDelay(0.5), Lifetime());
    item->Object().Destroy();
    // Somebody who came back during the wait has a new entry in these lists as well. Erasing drops
    // both, so the line below puts them in again.
    std::erase(left_, characterTRN);
    std::erase(right_, characterTRN);
    // They may have come back meanwhile.
    if (items_.Contains(characterTRN)) right_.push_back(characterTRN);
    Arrange();
}

void RosterView::Arrange() {
    // At the end of the scene the items are destroyed first, and then the drama meter changes its model.
    if (std::any_of(items_.begin(), items_.end(), [](const auto& entry) { return !entry.second; })) return;
    const std::string player = Model<UserModel>().PlayerCharacter->TRN;
    // The player, if present, stands first on the left, whichever side Add chose.
    if (items_.Contains(player)) {
        std::erase(left_, player);
        std::erase(right_, player);
        left_.insert(left_.begin(), player);
    }
    // Moves one neighbour across the middle, which leaves the order of the row as it is. With P as
    // the player, P D B and A C become P D and B A C. A player alone stays on the left, and the
    // right side may be longer by one.
    if (left_.size() > right_.size() && left_.size() > 1) {
        right_.insert(right_.begin(), left_.back());
        left_.pop_back();
    } else if (right_.size() > left_.size() + 1) {
        left_.push_back(right_.front());
        right_.erase(right_.begin());
    }

    // Shared by both calls of put, so the right side goes on counting where the left one ended.
    int place = 0;
    // Items shrink when the row gets full: with an itemWidth of 200 and a maxWidth of 900, four
    // keep 200 and five get 180. The lower limit of 1 avoids dividing by zero in an empty roster.
    const float width = std::min(itemWidth, maxWidth / std::max<size_t>(items_.Count(), 1));
    const auto put = [&](const std::vector<std::string>& characters, float scale) {
        for (const std::string& character : characters) {
            // Characters who are leaving are still listed but no longer found; they take no place
            // number.
            const auto* const item = items_.Find(character);
            if (!item) continue;
            (*item)->Object().SetSiblingIndex(place++);
            (*item)->characterImage->Object().SetLocalScale({scale, 1});
            if (auto* const size = (*item)->Object().Get<LayoutItem>())
                size->PreferredSize = Vec2(width, size->PreferredSize->Y);
        }
    };
    put(left_, 1);
    // The negative scale mirrors the images on the right side.
    put(right_, -1);

    const bool isActive = !items_.IsEmpty() && !Model<GameSceneModel>().ForceHideRoster;
    // Goes on just when the visibility changes, so arranging a roster that stays visible doesn't
    // replay its animation.
    if (isActive == std::exchange(isActive_, isActive)) return;
    toggling_.Cancel();
    toggling_ = CancellationSource::Linked(Lifetime());
    Toggle(isActive, toggling_.Token()).Forget();
}

Task<> RosterView::Toggle(bool isActive, CancellationToken token) {
    // Showing activates the parent before the animation, hiding deactivates it 0.3 s after the
    // animation starts. Arrange cancels the former token first, since a hide may still be waiting
    // when the roster is shown again.
    if (isActive) rosterParent->SetActive(true);
    Tweens::Restart(isActive ? "RosterShow" : "RosterHide", rosterParent);
    if (isActive) co_return;
    co_await Until(WaitDelay(0.3, token), token);
    rosterParent->SetActive(false);
}

}  // namespace game
