#include "devtools/menu/StoryJump.h"

#include <boost/algorithm/string/predicate.hpp>

#include "stage/actors/ActorsManager.h"
#include "stage/entities/Relationships.h"
#include "story/playing/SeasonStory.h"

namespace game {

REGISTER_COMPONENT(StoryJump)

static constexpr auto KNOT_SELECTOR_DEFAULT_TEXT = "Filter by Knot", STITCH_SELECTOR_DEFAULT_TEXT = "All Stitches";

/** To be asked each time, because the menu outlives scenes. */
static std::shared_ptr<RuntimeSceneService> RunningStory() {
    const auto story = Locator::Find<RuntimeSceneService>();
    return story && story->CurrentRuntimeScene() ? story : nullptr;
}

/** Removes the props of the place that the story leaves: it may bring the same ones where it goes. */
static void ClearAwayProps() {
    const auto actors = Locator::Get<ActorsManager>();
    for (const auto& [uid, state] : actors->GetActorsState()) {
        if (state.CreatedWithTemplate) actors->DestroyActor(uid);
    }
}

void StoryJump::OnCreate() {
    connections_ += knotsDropdown->ValueChanged.Subscribe([this](int) { PopulateStitchDropdown(); });
    connections_ += stitchFilter->Changed.Subscribe([this](auto&) { PopulateStitchDropdown(); });
    connections_ += goToKnotButton->Clicked.Subscribe([this] {
        const auto& options = *stitchesDropdown->Options;
        const auto chosen = static_cast<size_t>(*stitchesDropdown->Value);
        const auto story = RunningStory();
        if (!story || chosen >= options.size() || options[chosen] == STITCH_SELECTOR_DEFAULT_TEXT) return;
        ClearAwayProps();
        const auto season = seasons_.find(options[chosen]);
        season == seasons_.end() ? story->GoToKnot(options[chosen]) : story->GoToSeason(season->second);
    });
    connections_ +=
        Locator::Get<RelationshipService>()->OnPointsChanged.Subscribe([](const Character& character, float points) {
            // Stories know the points of "character:mira" as love_mira.
            const std::string variable = "love_" + character.TRN.substr(character.TRN.rfind(':') + 1);
            const auto running = RunningStory();
            ink::Story* const story = running ? running->CurrentRuntimeScene()->Story() : nullptr;
            if (story && story->HasVariable(variable)) story->SetVariable(variable, points);
        });
    SetKnots({});
    Follow();
}

void StoryJump::Follow() {
    const auto story = RunningStory();
    const auto scene = story ? story->CurrentRuntimeScene() : nullptr;
    const bool isShown = knotsDropdown->Interactable;
    if (scene_.lock() == scene && isShown == (scene != nullptr)) return;
    scene_ = scene;
    std::vector<std::string> knots;
    seasons_.clear();
    if (scene) {
        for (const auto& trn : SeasonStory::OthersThan(*scene)) {
            // "data:season:2" is "Season 2".
            const std::string name = "Season " + trn.substr(trn.rfind(':') + 1);
            seasons_.emplace(name, trn);
            knots.push_back(name);
        }
        const auto& own = scene->KnotsAndStitchNames();
        knots.insert(knots.end(), own.begin(), own.end());
    }
    SetKnots(knots);
}

void StoryJump::SetKnots(const std::vector<std::string>& knots) {
    stitchNames_.clear();
    std::vector<std::string> options;
    if (!knots.empty()) options.push_back(KNOT_SELECTOR_DEFAULT_TEXT);
    for (const auto& name : knots) {
        (name.find('.') == std::string::npos ? options : stitchNames_).push_back(name);
    }
    knotsDropdown->Options = options;
    knotsDropdown->SetQuietly(0);
    for (Selectable* const control : std::initializer_list<Selectable*>{knotsDropdown.Get(), stitchesDropdown.Get(),
                                                                        stitchFilter.Get(), goToKnotButton.Get()}) {
        control->Interactable = !knots.empty();
    }
    PopulateStitchDropdown();
}

void StoryJump::PopulateStitchDropdown() {
    const auto& knots = *knotsDropdown->Options;
    std::vector<std::string> options;
    if (!knots.empty()) {
        const std::string& knot = knots[*knotsDropdown->Value];
        const bool isAll = knot == KNOT_SELECTOR_DEFAULT_TEXT;
        options.push_back(isAll ? STITCH_SELECTOR_DEFAULT_TEXT : knot);
        for (const auto& name : stitchNames_) {
            if ((isAll || name.starts_with(knot)) && boost::icontains(name, *stitchFilter->Text)) {
                options.push_back(name);
            }
        }
    }
    stitchesDropdown->Options = std::move(options);
    stitchesDropdown->SetQuietly(0);
}

}  // namespace game
