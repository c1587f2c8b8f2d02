#include "stage/entities/RelationshipAdjuster.h"

#include "engine/device/Preferences.h"
#include "framework/Debug.h"
#include "framework/ParseInteger.h"
#include "stage/characters/CharacterUtils.h"

namespace game {

REGISTER_COMPONENT(RelationshipAdjuster)

static constexpr auto LAST_SELECTED_INDEX_PLAYER_PREFS_KEY = "orlund.debug.relationshipadjuster.lastselectedindex";
static constexpr int STEPS[] = {-1, -50, 1, 50};

void RelationshipAdjuster::OnCreate() {
    for (size_t i = 0; i < stepButtons.size() && i < std::size(STEPS); ++i) {
        const int step = STEPS[i];
        for (auto* const label : stepButtons[i]->Object().GetAllInChildren<Label>(true)) {
            label->Text = (step > 0 ? "+" : "") + std::to_string(step);
        }
        connections_ += stepButtons[i]->Clicked.Subscribe([this, step] {
            const auto character = Selected();
            if (!character) return;
            Locator::Get<RelationshipService>()->AddRelationshipPoints(*character, step);
            ShowPoints();
        });
    }
    connections_ += setValueButton->Clicked.Subscribe([this] { SetPoints(); });
    connections_ += clearButton->Clicked.Subscribe([this] {
        const auto character = Selected();
        if (!character) return;
        Locator::Get<RelationshipService>()->ClearRelationshipPoints(*character);
        ShowPoints();
    });
    connections_ += charactersDropdown->ValueChanged.Subscribe([this](int index) {
        Preferences::Get().Set(LAST_SELECTED_INDEX_PLAYER_PREFS_KEY, index);
        ShowPoints();
    });
}

void RelationshipAdjuster::Show() {
    characters_.clear();
    std::vector<std::string> names;
    for (const auto& character : Locator::Get<RelationshipService>()->GetCharactersWithRelationshipTrait()) {
        const std::string name = CharacterUtils::GetLocalizedName(*character);
        if (name.empty()) continue;
        names.push_back(name);
        characters_.push_back(character);
    }
    const int last = Preferences::Get().Integer(LAST_SELECTED_INDEX_PLAYER_PREFS_KEY);
    const bool isThere = last >= 0 && last < static_cast<int>(names.size());
    charactersDropdown->Options = names;
    charactersDropdown->SetQuietly(isThere ? last : 0);
    ShowPoints();
}

std::shared_ptr<Character> RelationshipAdjuster::Selected() const {
    const auto index = static_cast<size_t>(*charactersDropdown->Value);
    return index < characters_.size() ? characters_[index] : nullptr;
}

void RelationshipAdjuster::SetPoints() {
    const auto points = ParseInteger(*pointsInput->Text);
    if (!points) return LogError("Points entered is not valid integer: " + *pointsInput->Text);
    const auto character = Selected();
    if (!character) return;
    Locator::Get<RelationshipService>()->SetRelationshipPoints(*character, *points);
    ShowPoints();
}

void RelationshipAdjuster::ShowPoints() const {
    if (!currentPointsText) return LogWarning("No current points text reference assigned");
    const auto character = Selected();
    const auto points =
        character ? Locator::Get<RelationshipService>()->GetRelationshipPoints(*character) : std::nullopt;
    if (!points) {
        currentPointsText->Text = "error";
        return;
    }
    char text[64];
    currentPointsText->Text =
        std::string(text, std::to_chars(text, std::end(text), *points, std::chars_format::fixed, 2).ptr);
}

}  // namespace game
