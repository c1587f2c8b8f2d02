#include "story/playing/RuntimeSceneService.h"

#include <set>

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "content/records/Scene.h"
#include "engine/core/Time.h"
#include "framework/IsBlank.h"
#include "framework/models/Store.h"
#include "stage/characters/CharacterUtils.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/IGameSceneService.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/UserModel.h"
#include "story/blobs/IBlobService.h"
#include "story/playing/DialogueParserService.h"
#include "story/playing/IInkListenerService.h"
#include "story/playing/InkUtils.h"
#include "story/playing/SeasonStory.h"

namespace game {
namespace {

constexpr auto CHANNEL = "SceneSystems";
constexpr auto SPEAKER_LIST = "CHARACTER";
constexpr auto LAYERS_VARIABLE = "conversationLayerBlobId";
/** Seconds after which the player may leave, although the line is not ready. */
constexpr double PATIENCE = 10;
/** So many steps in which nobody speaks or is asked are a circle without an end. */
constexpr int LONGEST_SILENCE = 1000;

ink::List CharacterOf(ink::Story& story, const std::string& name) {
    ink::List list = story.MakeList(SPEAKER_LIST);
    list.Add(name);
    return list;
}

/** Lets the player leave when a line waits too long for a function or a listener. */
Task<> LosePatience(SubscribableValue<bool>& isBusy, CancellationToken token) {
    double start = Time::Now();
    co_await WaitUntil(
        [&isBusy, &start] {
            if (!isBusy) start = Time::Now();
            if (Time::Now() - start > PATIENCE) isBusy = false;
            return false;
        },
        token);
}

/** Logs the failure of a call that the story does not wait for. */
Task<> TellFailure(Task<StoryValue> call, std::string id, std::string place) {
    try {
        co_await call;
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        Debug::LogException("The function " + id + " failed" + place, CHANNEL, error);
    }
}

/** The knot that the story is in, also while it is in a function or a tunnel. */
std::string KnotOf(const ink::Story& story) {
    const auto positions = story.CallStack();
    const auto position = positions.empty() ? story.Previous() : positions.back();
    return position ? position->Knot : "";
}

/** Ids of blobs as they stand in a text. */
std::set<std::string> GuidsIn(std::string_view text) {
    constexpr size_t length = 36;
    std::set<std::string> guids;
    for (size_t dash = text.find('-'); dash != text.npos; dash = text.find('-', dash + 1)) {
        if (dash < 8 || dash - 8 + length > text.size()) continue;
        const std::string_view guid = text.substr(dash - 8, length);
        if (guid[13] == '-' && guid[18] == '-' && guid[23] == '-') guids.emplace(guid);
    }
    return guids;
}

/** Blobs that the story's state leads to. Each line makes some, which nobody can find later. */
OrderedMap<std::string, json::value> ReachableBlobs(const OrderedMap<std::string, json::value>& all,
                                                    std::string_view state) {
    std::set<std::string> reachable = GuidsIn(state);
    for (const auto& [id, blob] : all) {
        if (GuidsIn(id).empty()) reachable.insert(id);
    }
    std::vector<std::string> open(reachable.begin(), reachable.end());
    while (!open.empty()) {
        const json::value* const blob = all.Find(open.back());
        open.pop_back();
        if (!blob) continue;
        for (const std::string& id : GuidsIn(ToJson(*blob))) {
            if (reachable.insert(id).second) open.push_back(id);
        }
    }
    OrderedMap<std::string, json::value> blobs;
    for (const auto& [id, blob] : all) {
        if (reachable.contains(id)) blobs.Set(id, blob);
    }
    return blobs;
}

}  // namespace

std::shared_ptr<RuntimeSceneService> RuntimeSceneService::Create(std::shared_ptr<ISceneFunctionsService> functions,
                                                                 const std::vector<std::string>& knotsAndStitches) {
    const auto runtime = std::make_shared<RuntimeSceneService>(functions, knotsAndStitches);
    runtime->dialogueParserService_ = std::make_shared<DialogueParserService>(runtime, std::move(functions));
    Locator::Register(runtime->dialogueParserService_);
    return runtime;
}

void RuntimeSceneService::Shutdown() {
    StopScene();
    if (!dialogueParserService_) return;
    Locator::Unregister<IDialogueParserService>();
    std::exchange(dialogueParserService_, nullptr)->Shutdown();
}

// ---- Starting and stopping

void RuntimeSceneService::StartScene(std::shared_ptr<RuntimeScene> scene) {
    const bool goesOn = calledFunctionCheck_;
    StopScene();
    Debug::Log("Starting ink scene", CHANNEL);
    currentRuntimeScene_ = scene;
    const CancellationToken token = cancellationTokenSource_.Renew();
    LosePatience(IsBusy, token).Forget();
    Play(std::move(scene), goesOn, token).Forget();
}

Task<> RuntimeSceneService::Play(std::shared_ptr<RuntimeScene> scene, bool goesOn, CancellationToken token) {
    std::string problem;
    try {
        Prepare(*scene->Story());
        RecallFunctions(*scene, goesOn);
        co_await ContinueScene(scene, token);
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        problem = error.what();
    }
    if (problem.empty() || token.IsCancelled()) co_return;
    Debug::LogError("The story cannot go on. " + problem, CHANNEL);
    if (scene->IsFallback) co_return;
    // The player learns of it; what is saved stays as it was before this line.
    if (const auto game = IGameSceneService::Running()) game->Abandon();
    Locator::Get<IInkListenerService>()->RemoveAllListeners();
    const auto fallback = InkUtils::CreateFallbackInkScene(problem);
    Locator::Get<GameSceneConfig>()->Scene = fallback;
    StartScene(fallback);
}

void RuntimeSceneService::Prepare(ink::Story& story) {
    inkHelper_.Initialize(&story, "GetTRN");
    SetVariables(story);
    story.Observe("", [this, &story](const std::string& name, const ink::Value&) {
        const auto& names = Locator::Get<InteractiveFictionConfig>()->InkCharacterLocVariables;
        if (const std::string* const target = names.Find(name)) SetNameOf(story, name, *target);
        OnInkVariableUpdated.Notify(name);
    });
    BindFunctions(story);
}

void RuntimeSceneService::StopScene() {
    calledFunctionCheck_ = false;
    if (!currentRuntimeScene_) return;
    Debug::Log("Stopping ink scene", CHANNEL);
    cancellationTokenSource_.Cancel();
    dialogueReady_.Disconnect();
    sceneFunctionsService_->StopQueueExecution();
    inkHelper_.Shutdown();
    currentStitch_.clear();
    choices_.clear();
    sceneStarted_ = false;
    currentRuntimeScene_ = nullptr;
    IsBusy = false;
}

// ---- The lines

Task<> RuntimeSceneService::ContinueScene(std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    int silence = 0;
    for (bool isStarting = true; !token.IsCancelled(); isStarting = false) {
        ink::Story& story = *scene->Story();
        // The player has seen something since the last step, or has not.
        silence = IsBusy ? silence + 1 : 0;
        if (silence > LONGEST_SILENCE)
            throw std::runtime_error("It goes round without a word" + InkUtils::Where(story));
        IsBusy = true;
        sceneStarted_ = true;
        // A listener may still be running beside the story.
        co_await WaitUntil([&story] { return story.IsInDefaultFlow(); }, token);
        if (token.IsCancelled()) co_return;
        isStateStored_ = false;
        // Before anything is saved: the player is to come back to the last line, which an update may have mended.
        if (story.LacksChoices()) throw std::runtime_error("No answer is left to choose" + InkUtils::Where(story));
        if (!isStarting && (!IsBlank(scene->CurrentText()) || !choices_.empty())) {
            if (!scene->IsFallback) OnContinueScene.Notify(*scene);
            if (token.IsCancelled()) co_return;
            if (!isStateStored_ && !scene->IsFallback) sceneFunctionsService_->SetCalledFunctions({});
            choices_.clear();
        }
        dialogueReady_ = dialogueParserService_->OnDialogueReady.Subscribe([this, isSaved = !scene->IsFallback] {
            dialogueReady_.Disconnect();
            IsBusy = false;
            if (isSaved) OnDialogueReady.Notify();
        });
        if (!story.CanContinue()) {
            if (scene->CurrentChoices().empty()) {
                const auto next = co_await SeasonStory::GetNext(scene, token);
                if (token.IsCancelled()) co_return;
                if (next && next->IsFallback) throw std::runtime_error("The next season cannot be read");
                if (next) {
                    // The player's step goes on in the next season's story, so its recorded functions are kept.
                    Locator::Get<GameSceneConfig>()->Scene = currentRuntimeScene_ = scene = next;
                    Prepare(*next->Story());
                    continue;
                }
                StopScene();
                // When an update goes on behind the last line, it is said once more: a story that has ended stays
                // there.
                if (isStateStored_) Model<GameStateModel>().StepBack();
                OnCompleteScene.Notify();
                co_return;
            }
            co_await dialogueParserService_->OfferChoices(scene, token);
            // A screen that closed without an answer is asked again, but not for ever in one frame.
            co_await WaitFrame(token);
            continue;
        }

        Continue(story);
        for (const auto& warning : story.Warnings()) Debug::LogWarning(warning, "Ink");
        if (token.IsCancelled()) co_return;
        PassKnot(story);
        if (std::string stitch = FindStitch(story); stitch != currentStitch_) {
            currentStitch_ = std::move(stitch);
            OnCurrentStitchChanged.Notify(currentStitch_);
        }
        co_await RunQueue(token);
        if (token.IsCancelled()) co_return;
        const auto previous = story.Previous(), current = story.Current();
        scene->PreviousPath = previous ? previous->Path : "";
        if (!scene->IsFallback) Model<GameStateModel>().CurrentPathString = current ? current->Path : "";
        co_await dialogueParserService_->ParseNextDialogue(scene, token);
    }
}

void RuntimeSceneService::Continue(ink::Story& story) {
    isContinuing_ = true;
    try {
        story.Continue();
    } catch (...) {
        isContinuing_ = false;
        throw;
    }
    isContinuing_ = false;
}

Task<> RuntimeSceneService::RunQueue(CancellationToken token) {
    sceneFunctionsService_->ExecuteQueue();
    co_await WaitUntil(
        [functions = sceneFunctionsService_, scene = currentRuntimeScene_] {
            return !functions->IsQueueExecuting() && scene->Story()->IsInDefaultFlow();
        },
        token);
}

std::string RuntimeSceneService::FindStitch(const ink::Story& story) const {
    if (!story.IsInDefaultFlow()) return currentStitch_;
    const auto nameOf = [this](const ink::Position& position) {
        const std::string name = position.Stitch.empty() ? position.Knot : position.Knot + "." + position.Stitch;
        return knotsAndStitches_.contains(name) ? name : "";
    };
    if (!story.CanContinue()) {
        const auto previous = story.Previous();
        return previous ? nameOf(*previous) : "";
    }
    for (const auto& position : story.CallStack()) {
        if (std::string name = nameOf(position); !name.empty()) return name;
    }
    return "";
}

void RuntimeSceneService::SelectChoice(int choiceIndex, bool isListCloseChoice) {
    if (!currentRuntimeScene_) throw std::runtime_error("There is nothing to choose: no story is running");
    // A second tap comes too late: it must not count as another choice.
    const int count = static_cast<int>(currentRuntimeScene_->CurrentChoices().size());
    if (choiceIndex < 0 || choiceIndex >= count) {
        throw std::out_of_range("There is no choice " + std::to_string(choiceIndex));
    }
    choices_.push_back(isListCloseChoice ? -choiceIndex : choiceIndex);
    OnSelectChoice.Notify(choiceIndex);
    currentRuntimeScene_->Story()->Choose(choiceIndex);
}

void RuntimeSceneService::GoToKnot(const std::string& knot) {
    if (currentRuntimeScene_) currentRuntimeScene_->Story()->GoTo(knot);
    LeaveLine();
}

void RuntimeSceneService::GoToSeason(const std::string& seasonTRN) {
    if (!currentRuntimeScene_) return;
    Model<ProgressModel>().CurrentSeasonTrn = seasonTRN;
    currentRuntimeScene_->Story()->End();
    LeaveLine();
}

void RuntimeSceneService::LeaveLine() {
    auto& model = Model<DialogueConversationsModel>().Inside();
    model.PendingDialogue = false;
    model.Choices.Clear();
}

Task<> RuntimeSceneService::ExecuteFlow(std::string knotName, CancellationToken cancellationToken, bool resetCallstack,
                                        std::vector<ink::Value> arguments) {
    const auto scene = currentRuntimeScene_;
    if (!scene) throw std::runtime_error("No story is running");
    // A function that the story has just called may be what raised the event.
    co_await WaitUntil([this] { return !isContinuing_; }, cancellationToken);
    if (cancellationToken.IsCancelled() || scene != currentRuntimeScene_) co_return;
    const int flow = ++lastFlow_;
    std::exception_ptr problem;
    try {
        scene->SwitchFlow(knotName, resetCallstack, arguments);
        if (scene->CanContinue()) Continue(*scene->Story());
        sceneFunctionsService_->ExecuteQueue();
        co_await WaitUntil([functions = sceneFunctionsService_] { return !functions->IsQueueExecuting(); },
                           cancellationToken);
    } catch (...) {
        problem = std::current_exception();
    }
    // Only the latest flow switches back to the story, however it ends.
    if (flow == lastFlow_ && scene == currentRuntimeScene_ && !scene->Story()->IsInDefaultFlow()) {
        scene->Story()->SwitchToDefaultFlow();
        scene->Story()->RemoveFlow(knotName);
    }
    if (problem) std::rethrow_exception(problem);
}

// ---- Functions

void RuntimeSceneService::BindFunctions(ink::Story& story) {
    const auto functions = sceneFunctionsService_;
    const auto bind = [this, &story](const SceneFunction& function, auto call) {
        const auto run = [this, &story, call](const StoryValues& arguments) {
            PassKnot(story);
            return call(arguments);
        };
        const auto effect = function.IsCounted ? ink::Story::Effect::Adds : ink::Story::Effect::Any;
        story.Bind(function.Id, function.Parameters, run, effect);
    };
    for (const SceneFunction* const function : SceneFunctions::All()) {
        const std::string& id = function->Id;
        switch (function->When) {
            case SceneFunction::Mode::Queued:
                bind(*function, [functions, id, &story](const StoryValues& arguments) {
                    functions->AddFunctionToQueue(id, arguments, InkUtils::Where(story));
                    return StoryValue();
                });
                break;
            case SceneFunction::Mode::InstantWithoutValue:
                bind(*function, [functions, id, &story](const StoryValues& arguments) {
                    const std::string place = InkUtils::Where(story);
                    TellFailure(functions->TriggerFunctionInstantly(id, arguments, place), id, place).Forget();
                    return StoryValue();
                });
                break;
            case SceneFunction::Mode::Instant:
                bind(*function, [functions, id, &story](const StoryValues& arguments) {
                    const auto task = functions->TriggerFunctionInstantly(id, arguments, InkUtils::Where(story));
                    try {
                        return StoryValue(task.Result());
                    } catch (const std::exception& error) {
                        // The ink function of the same name, the writer's substitute, answers, so that the player can
                        // go on.
                        Debug::LogException("The function " + id + " failed" + InkUtils::Where(story), CHANNEL, error);
                        return story.HasFunction(id) ? story.Call(id, arguments) : StoryValue();
                    }
                });
                break;
        }
    }
    story.Bind("TriggerNextFunctionInstantExternal", {}, [functions](const StoryValues&) {
        functions->NextFunctionIsInstant();
        return StoryValue();
    });
}

void RuntimeSceneService::RecallFunctions(const RuntimeScene& scene, bool goesOn) {
    if (scene.IsFallback) return;
    const bool isSaved = Locator::Get<GameSceneConfig>()->GameSceneType() != GameSceneType::OneShotNoSave;
    // The calls of a scene that is not saved belong to no state of the story.
    CalledFunctions called;
    if (isSaved) called.StoryState = scene.StartState.empty() ? CalledFunctions::FingerprintOf("") : scene.StartState;
    const auto& saved = Model<GameStateModel>().CalledFunctions;
    if (isSaved && goesOn && saved && saved->StoryState == called.StoryState) called = *saved;
    // That of the last line.
    if (called.EndsWithKnots) {
        const std::string last = KnotOf(*scene.Story());
        std::erase(called.Knots, last);
        called.Knots.push_back(last);
    }
    dialogueParserService_->IsLineRestored = !called.Queued.empty() && !called.EndsWithKnots;
    sceneFunctionsService_->SetCalledFunctions(std::move(called));
}

void RuntimeSceneService::PassKnot(const ink::Story& story) {
    // Listeners run beside the story.
    if (story.IsInDefaultFlow()) sceneFunctionsService_->PassKnot(KnotOf(story));
}

// ---- State

void RuntimeSceneService::StoreState(GameStateModel& model) {
    if (!currentRuntimeScene_ || currentRuntimeScene_->IsFallback) return;
    std::string state = currentRuntimeScene_->CurrentState();
    const std::string fingerprint = CalledFunctions::FingerprintOf(state);
    auto blobs = ReachableBlobs(Locator::Get<IBlobService>()->GetAllBlobs(), state);
    model.GoOn(std::move(state));
    model.SelectedChoices.insert(model.SelectedChoices.end(), choices_.begin(), choices_.end());
    choices_.clear();
    model.Blobs = std::move(blobs);
    sceneFunctionsService_->GoOn(fingerprint);
    model.StorySeasonTRN = SeasonStory::SeasonOf(*currentRuntimeScene_);
    isStateStored_ = true;
}

void RuntimeSceneService::ResetSceneState(RuntimeScene& scene) {
    try {
        scene.Story()->Reset();
        scene.StartState.clear();
    } catch (const std::exception& error) {
        throw std::runtime_error(std::string("Failed to reset scene. Exception: ") + error.what());
    }
}

bool RuntimeSceneService::ConciliateSceneState(RuntimeScene& scene, const std::string& jsonState) {
    if (scene.IsFallback) return false;
    if (!jsonState.empty()) {
        try {
            scene.Story()->Load(jsonState, Model<GameStateModel>().HasEnded);
            scene.StartState = CalledFunctions::FingerprintOf(jsonState);
            Locator::Get<IBlobService>()->SetAllBlobs(Model<GameStateModel>().Blobs);
            return true;
        } catch (const std::exception& error) {
            Debug::LogException("Failed to conciliate scene state", CHANNEL, error);
        }
    }
    const auto& called = Model<GameStateModel>().CalledFunctions;
    return called && called->BelongTo("") && !called->Queued.empty();
}

// ---- Variables

std::optional<ink::Value> RuntimeSceneService::GetVariable(const std::string& name) const {
    if (currentRuntimeScene_ && currentRuntimeScene_->Story()->HasVariable(name)) {
        return currentRuntimeScene_->Story()->Variable(name);
    }
    Debug::LogError("There is no ink variable of name '" + name + "' registered", CHANNEL);
    return std::nullopt;
}

void RuntimeSceneService::SetVariables(ink::Story& story) {
    const auto& user = Model<UserModel>();
    const Character &player = *user.PlayerCharacter, &partner = *user.PartnerCharacter;
    const std::pair<const char*, std::string> values[] = {
        {"playerName", InkUtils::PlainText(CharacterUtils::GetLocalizedName(player))},
        {"playerJob", player.OccupationLocKey},
        {"playerUltimatumValue", player.UltimatumLocKey},
        {"playerPronounObj", player.ObjectPronoun},
        {"playerPronounSubj", player.SubjectPronoun},
        {"partnerPronounObj", partner.ObjectPronoun},
        {"partnerPronounSubj", partner.SubjectPronoun},
    };
    for (const auto& [name, value] : values) {
        if (!IsBlank(value) && story.HasVariable(name)) story.SetVariable(name, value);
    }
    SetupConversationLayerBlob(story);
    for (const auto& [base, target] : Locator::Get<InteractiveFictionConfig>()->InkCharacterLocVariables) {
        SetNameOf(story, base, target);
    }
}

void RuntimeSceneService::SetNameOf(ink::Story& story, const std::string& base, const std::string& target) {
    // Single scenes have few of the season's variables.
    if (!story.HasVariable(base) || !story.HasVariable(target)) return;
    try {
        const std::string trn = inkHelper_.GetTRN(SPEAKER_LIST, story.Variable(base).ToText());
        const auto character = Locator::Get<IDataManager>()->GetByTRN<Character>(trn);
        if (!character) throw std::runtime_error("There is no such character");
        story.SetVariable(target, InkUtils::PlainText(CharacterUtils::GetLocalizedName(*character)));
    } catch (const std::exception& error) {
        Debug::LogException("Could not set up ink character loc variable: " + target + ". Base variable: " + base,
                            CHANNEL, error);
    }
}

void RuntimeSceneService::SetupConversationLayerBlob(ink::Story& story) {
    const auto blobs = Locator::Get<IBlobService>();
    if (const std::string id = story.Variable(LAYERS_VARIABLE).ToText(); !id.empty() && blobs->Exists(id)) return;
    std::string speaker;
    const auto& displayed = Model<GameStateModel>().DisplayedCharacters;
    // The fallback story does not know the season's people.
    if (!displayed.empty() && !currentRuntimeScene_->IsFallback) {
        speaker = inkHelper_.GetListValueFromTRN(SPEAKER_LIST, displayed.front().CharacterTRN);
    }
    const json::value nobody = ToBlobValue(CharacterOf(story, "Default"));
    const json::value current = speaker.empty() ? nobody : ToBlobValue(CharacterOf(story, speaker));
    const std::string id = blobs->CreateBlob();
    for (const std::string layer : {ConversationLayerId::INSIDE, ConversationLayerId::OUTSIDE}) {
        blobs->SetValueOfBlob(id, layer + ".lastSpeaker", current);
        blobs->SetValueOfBlob(id, layer + ".currentSpeaker", current);
        blobs->SetValueOfBlob(id, layer + ".secondLastSpeaker", nobody);
    }
    story.SetVariable(LAYERS_VARIABLE, id);
}

std::string RuntimeSceneService::GetTRNFromInkHelper(const ink::ListItem& inkListItem) {
    return GetTRNFromInkHelper(inkListItem.Family, inkListItem.Name);
}
std::string RuntimeSceneService::GetTRNFromInkHelper(const std::string& inkListName, const std::string& inkListValue) {
    return currentRuntimeScene_ ? inkHelper_.GetTRN(inkListName, inkListValue) : "";
}

}  // namespace game
