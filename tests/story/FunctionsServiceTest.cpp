#include <gmock/gmock.h>

#include <ranges>

#include "engine/core/Loop.h"
#include "engine/scene/Engine.h"
#include "framework/models/Store.h"
#include "state/models/GameStateModel.h"
#include "story/functions/SceneFunctionsService.h"

using namespace game;
using testing::ElementsAre;

namespace {

const std::string place = "LocationSetExternal", pan = "CameraPanExternal", zoom = "CameraZoomExternal",
                  shake = "DeviceVibrateExternal", fade = "MusicFadeOutExternal";

/** Functions run for so many frames as their argument says, and leave their name. */
struct FunctionsServiceTest : testing::Test {
    FunctionsServiceTest() {
        Locator::Register<Store, Store>();
        for (const auto& id : {pan, zoom, shake}) {
            Replace(id, [this, id](StoryValues frames, CancellationToken token) {
                return Run(id, frames.empty() ? 0 : frames[0].AsInteger(), token);
            });
        }
        Replace(fade, [](StoryValues, CancellationToken) -> Task<StoryValue> { throw std::runtime_error("silence"); });
        Replace(place, [this](StoryValues, CancellationToken token) {
            functions->InsertFunctionToQueue(zoom, 0, {1});
            functions->InsertFunctionToQueue(pan, 0, {1});
            return Run(place, 0, token);
        });
    }
    ~FunctionsServiceTest() {
        functions->Shutdown();
        Locator::Clear();
        for (const auto& function : replaced | std::views::reverse) SceneFunctions::Register(function);
    }
    void Replace(const std::string& id, std::function<Task<StoryValue>(StoryValues, CancellationToken)> effect) {
        SceneFunction function = *SceneFunctions::Find(id);
        replaced.push_back(function);
        function.Execute = std::move(effect);
        SceneFunctions::Register(function);
    }
    Task<StoryValue> Run(std::string name, int frames, CancellationToken token) {
        if (frames > 0) co_await WaitFrames(frames, token);
        token.ThrowIfCancelled();
        ran.push_back(name);
        co_return StoryValue();
    }
    void Call(const std::vector<std::string>& ids) {
        for (const auto& id : ids) functions->AddFunctionToQueue(id, {1});
    }
    void Frames(int count) {
        while (count-- > 0) engine.RunFrame();
    }
    /** Which of the queued functions are done, as a save of this moment says. */
    std::vector<bool> Done() {
        std::vector<bool> done;
        for (const auto& call : Model<GameStateModel>().CalledFunctions->Queued) done.push_back(call.IsDone);
        return done;
    }

    Engine engine{1.0 / 60};
    std::shared_ptr<SceneFunctionsService> functions = std::make_shared<SceneFunctionsService>();
    std::vector<std::string> ran;
    std::vector<SceneFunction> replaced;
};

}  // namespace

TEST_F(FunctionsServiceTest, RunsWhatIsQueuedOneAfterTheOther) {
    Call({zoom, fade, place});
    functions->NextFunctionIsInstant();
    Call({shake, shake});
    EXPECT_EQ(functions->GetFunctionIndex(shake, {1}), 3);
    functions->ExecuteQueue();
    EXPECT_TRUE(functions->IsQueueExecuting());
    Frames(6);
    EXPECT_THAT(ran, ElementsAre(shake, zoom, place, pan, zoom, shake));
    EXPECT_FALSE(functions->IsQueueExecuting());
}

TEST_F(FunctionsServiceTest, RepeatsOnlyWhatWasCutOff) {
    functions->SetCalledFunctions({});
    Call({place, shake, zoom});
    functions->ExecuteQueue();
    EXPECT_THAT(Done(), ElementsAre(false, false, false)) << "what it put into the queue is part of it";
    Frames(2);
    EXPECT_THAT(Done(), ElementsAre(true, false, false));
    functions->StopQueueExecution();
    Frames(3);
    EXPECT_THAT(Done(), ElementsAre(true, false, false));

    // After a restart, the story calls the same functions again.
    const auto record = *Model<GameStateModel>().CalledFunctions;
    functions = std::make_shared<SceneFunctionsService>();
    Call({pan});
    functions->ExecuteQueue();
    Frames(2);
    EXPECT_THAT(Done(), ElementsAre(true, false, false)) << "the stage comes back before the story begins";
    ran.clear();
    functions->SetCalledFunctions(record);
    Call({place, shake, zoom, pan});
    functions->ExecuteQueue();
    Frames(6);
    EXPECT_THAT(ran, ElementsAre(shake, zoom, pan));
    EXPECT_THAT(Done(), ElementsAre(true, true, true, true));
}

TEST_F(FunctionsServiceTest, RepeatsNothingWhenAnUpdateHasRemovedOrAddedCalls) {
    functions->SetCalledFunctions({.Queued = {{place, true}, {shake, true}, {zoom, true}}});
    Call({shake, pan, zoom});
    functions->ExecuteQueue();
    Frames(6);
    EXPECT_THAT(ran, ElementsAre(pan));
}

TEST_F(FunctionsServiceTest, GivesWhatAnUpdateHasAddedToWhomItNames) {
    const std::string love = "TraitValueSetExternal";
    for (const auto& id : {love, shake}) {
        Replace(id, [this](StoryValues args, CancellationToken) { return Run(args[0].ToText(), 0, {}); });
    }
    const auto families = std::make_shared<const ink::ListFamilies>(std::vector<std::string>{"ENTITY", "TRAIT"},
                                                                    std::vector<ink::ListItem>{{"ENTITY", "mira", 1},
                                                                                               {"ENTITY", "jun", 2},
                                                                                               {"ENTITY", "zola", 3},
                                                                                               {"TRAIT", "love", 1},
                                                                                               {"TRAIT", "nerve", 2}});
    const auto list = [&](uint32_t family, const char* name) {
        ink::List one(families, family);
        one.Add(name);
        return one;
    };
    const auto play = [&](const std::vector<const char*>& people) {
        for (const char* const name : people) {
            const ink::List somebody = list(0, name);
            functions->TriggerFunctionInstantly(love, {somebody, list(1, "love"), 5}).Forget();
            functions->AddFunctionToQueue(shake, {somebody});
        }
        functions->ExecuteQueue();
    };
    functions->SetCalledFunctions({});
    play({"mira", "zola"});
    ran.clear();
    functions = std::make_shared<SceneFunctionsService>();
    functions->SetCalledFunctions(*Model<GameStateModel>().CalledFunctions);
    // Another trait of somebody is another call, too.
    functions->TriggerFunctionInstantly(love, {list(0, "mira"), list(1, "nerve"), 1}).Forget();
    EXPECT_THAT(ran, ElementsAre("mira"));
    ran.clear();
    play({"mira", "jun", "zola"});
    EXPECT_THAT(ran, ElementsAre("jun", "jun"));
}

TEST_F(FunctionsServiceTest, CountsOnceWhenAnUpdateHasPutLinesInFront) {
    const std::string love = "TraitAdjustExternal", size = "ActorGetScaleXExternal";
    for (const auto& id : {love, size}) {
        Replace(id, [this, id](StoryValues, CancellationToken token) { return Run(id, 0, token); });
    }
    const auto step = [&](const std::vector<std::string>& calls) {
        ran.clear();
        for (const auto& id : calls) functions->TriggerFunctionInstantly(id, {}).Forget();
        functions->PassKnot("ride");
    };
    functions->SetCalledFunctions({});
    step({love, size});
    const auto record = *Model<GameStateModel>().CalledFunctions;
    const auto restart = [&] {
        functions->SetCalledFunctions(record);
        step({});
        functions->GoOn("behind a new line");
    };
    restart();
    step({love, size});
    EXPECT_THAT(ran, ElementsAre(size));
    functions->GoOn("further on");
    step({love});
    EXPECT_THAT(ran, ElementsAre(love));

    restart();
    functions->PassKnot("arrival");
    step({love});
    EXPECT_THAT(ran, ElementsAre(love)) << "what another knot counts is something else";
}

TEST_F(FunctionsServiceTest, GivesTheSameAnswersWhenAStepIsRepeated) {
    const std::string size = "ActorGetScaleXExternal";
    int asked = 0;
    Replace(size, [&asked](StoryValues, CancellationToken) -> Task<StoryValue> {
        if (++asked == 1) throw std::runtime_error("nobody");
        co_return static_cast<float>(asked);
    });
    functions->SetCalledFunctions({});
    for (int life = 0; life < 2; ++life) {
        const auto failed = functions->TriggerFunctionInstantly(size, {});
        EXPECT_TRUE(failed.Failed()) << "and the story's own stand-in answers again";
        EXPECT_EQ(functions->TriggerFunctionInstantly(size, {}).Result().ToText(), "2");
        functions = std::make_shared<SceneFunctionsService>();
        functions->SetCalledFunctions(*Model<GameStateModel>().CalledFunctions);
    }
    EXPECT_EQ(asked, 2);
}
