/*
 * Reads the game's scene file, keeps only the stage's modules and runs the result inside Cast, so
 * that tests, benchmarks and tools can work with real people, places, camera and actors. Raise
 * builds the scene, waits for its Context to start and then fetches the services; Strike undoes
 * this and must come before another Raise. Save and Restore carry the state of the stage over such
 * a rebuild as JSON text. The pointers to the services are public and change with each Raise, so
 * callers should reach them through the Theatre rather than keep their own.
 */
#pragma once

#include "../avatar/Cast.h"
#include "content/data/GameManifest.h"
#include "engine/scene/Builder.h"
#include "stage/actors/ActorsManager.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/SceneCharactersManager.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/models/GameStateModel.h"

/** The stage of the game's own scene, with the season's people and places and without a story. */
class Theatre : public Cast {
  public:
    explicit Theatre(int width = 720, int height = 1280, double clockStep = 1.0 / 60)
        : Cast(width, height, clockStep, {"GameManifest", "Audio"}) {
        using namespace game;
        Eye->SetEnabled(false);
        Raise();
    }
    ~Theatre() { Strike(); }

    /** Builds the scene anew, as after a restart. */
    void Raise() {
        using namespace game;
        Build();
        /* Init has to be finished before the lines below, which take the services from the
           Locator. People is the exception: it is made here by hand, on a node of the new scene
           and with no position configs. */
        Wait(context_->Init());
        People =
            std::make_shared<SceneCharactersManager>(scene_->Find("Stage/Cast/People"), std::vector<PositionConfig>());
        Places = Locator::Get<ILocationControllersManager>();
        View = Locator::Get<ICameraService>();
        Props = Locator::Get<ActorsManager>();
    }
    /* Needs a raised stage, since it goes through People and leaves it null. The destructor
       strikes too, so a caller that strikes by hand must raise again before the Theatre goes.
       Places, View and Props still point to the old services until then. */
    void Strike() {
        /* People was built on a node of the scene, so it is shut down while that node still
           exists. */
        People->Shutdown();
        People = nullptr;
        Leave();
    }
    /** Begins to build the scene, which is left after so many frames. */
    void RaiseInVain(int frames) {
        /* This replaces scene_ and context_ but not People, so the call belongs between a Strike
           and the next Raise. */
        Build();
        /* Nobody waits for Init: with few enough frames, Leave shuts the Context down while it is
           still starting. */
        context_->Init().Forget();
        Run(frames);
        Leave();
    }

    /** All that a saved game keeps of the stage. */
    struct State {
        std::string Place;
        game::Vec2 Camera;
        game::CameraAim Aim;
        float Zoom = 0;
        game::ActorStates Props;
        std::vector<game::DisplayedCharacterData> People;
        game::OrderedMap<std::string, std::string> Positions, Animations;
        game::OrderedMap<std::string, bool> Facing;
    };
    std::string Save() {
        const auto view = View->GetFinalView();
        /* State is filled by position, so these values must stand in the order of its fields. */
        return game::ToJson(State{Places->CurrentLocationController()->Location()->TRN, view.Position, View->GetAim(),
                                  view.Size, Props->GetActorsState(), People->GetCurrentDisplayedCharacters(),
                                  People->GetLastKnownPositionsForCharacters(), Avatars->GetAllAvatarAnimations(),
                                  People->GetLastCharactersFacingDirections()});
    }
    void Restore(const std::string& saved) {
        const auto state = game::FromJsonText<State>(saved, "The stage");
        Props->SetActorsState(state.Props);
        /* The place is waited for before the camera is set, so whatever the change does to the
           view cannot outlast the saved values. */
        Wait(Places->SetLocationController(state.Place, {}));
        View->SetCameraSize(state.Zoom);
        View->SetPosition(state.Camera.X, state.Camera.Y);
        View->SetAim(state.Aim);
        Avatars->SetAvatarAnimations(state.Animations);
        People->SetLastKnownPositionsForCharacters(state.Positions);
        People->SetLastCharactersFacingDirections(state.Facing);
        /* The people are shown last, when their animations, positions and directions have already
           been handed back. */
        Wait(People->SetDisplayedCharacters(state.People, {}, true));
    }

    static std::string Who(const std::string& name) { return "trn:game:1:data:character:" + name; }
    static std::string Where(const std::string& name) { return "trn:game:1:data:location:" + name; }

    std::shared_ptr<game::SceneCharactersManager> People;
    std::shared_ptr<game::ILocationControllersManager> Places;
    std::shared_ptr<game::ICameraService> View;
    std::shared_ptr<game::ActorsManager> Props;

  private:
    void Build() {
        using namespace game;
        /* The file is read and cut down again for each build, so nothing that an earlier run did
           to its objects can reach the new scene. */
        scene_ = Instantiate(Assets::Add(std::make_unique<Template>(ReadScene())));
        context_ = scene_->Find("Context")->Get<Context>();
    }
    void Leave() {
        /* The Context is itself a component in the scene, so it is shut down before the scene is
           destroyed. The two frames give work put off by the destruction its turn before anything
           else is built. */
        context_->Shutdown();
        scene_->Destroy();
        Run(2);
    }
    /** The game's scene with all objects under one root, and of its modules only the stage's. */
    static game::json::value ReadScene() {
        using namespace game;
        const auto file = GetDirectories().Assets / "scenes/Game.json";
        std::string text = *ReadFile(file);
        /* The objects move under a new root, so paths from the top no longer fit: "/Stage/Cast"
           becomes "../../Stage/Cast", which from a child of Context leads up to that root. The 8
           characters replaced include the opening quote, and as the new text has none directly
           before "/Stage/", the loop comes to an end. */
        for (size_t at; (at = text.find("\"/Stage/")) != text.npos;) text.replace(at, 8, "\"../../Stage/");
        json::value scene = ParseJson(text, file.string());
        const auto isOurs = [](const json::value& name) {
            static constexpr std::string_view ours[] = {"Locations", "Actors", "Effects", "CameraService"};
            return std::find(std::begin(ours), std::end(ours), std::string_view(name.as_string())) != std::end(ours);
        };
        /* Used for two kinds of list: child objects, named by their "name", and modules, which are
           plain strings. The order of what is kept does not change, and a list may end up empty. */
        const auto keepOurs = [&](json::array& all, auto nameOf) {
            json::array kept;
            for (const auto& one : all) {
                if (isOurs(nameOf(one))) kept.push_back(one);
            }
            all = kept;
        };
        for (auto& object : scene.at("objects").as_array()) {
            /* Objects other than Context stay whole. */
            if (object.at("name") != "Context") continue;
            keepOurs(object.at("children").as_array(), [](const json::value& child) { return child.at("name"); });
            auto& context = object.at("components").at("Context").as_object();
            context["registerOnLocator"] = false;
            for (auto& stage : context.at("initializationStages").as_array()) {
                keepOurs(stage.at("modules").as_array(), [](const json::value& name) { return name; });
            }
        }
        return PrepareNode({{"name", "Game"}, {"children", scene.at("objects")}});
    }

    game::Ref<game::SceneObject> scene_;
    game::Ref<game::Context> context_;
};
/* A field that is missing from this list is left out of the saved text, so a new one goes into
   State, Save, Restore and here. */
BOOST_DESCRIBE_STRUCT(Theatre::State, (), (Place, Camera, Aim, Zoom, Props, People, Positions, Animations, Facing))
