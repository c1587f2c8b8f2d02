#include "framework/TextCase.h"
#include "stage/actors/ActorsManager.h"
#include "story/functions/FunctionTable.h"
#include "story/functions/ISceneFunctionsService.h"

namespace game {

namespace {

ActorsManager& Actors() { return *Locator::Get<ActorsManager>(); }

IActor& Find(const std::string& uid) {
    const auto actor = Actors().GetActor(uid);
    if (!actor) throw std::runtime_error("Could not find the actor with the uid " + uid + ".");
    return *actor;
}

bool Exists(std::string uid) {
    bool exists = Actors().ActorExists(uid);
    Locator::Get<ISceneFunctionsService>()->ForEachWaiting([&](const std::string& id, const StoryValues& args) {
        if (args.empty() || !EqualsIgnoringCase(args[0].ToText(), uid)) return;
        if (id == "ActorCreateExternal") exists = true;
        if (id == "ActorDestroyExternal") exists = false;
    });
    return exists;
}

const FunctionTable TABLE{
    Queued("ActorCreateExternal", {"uid", "template id"},
           [](std::string uid, std::string templateId) { Actors().CreateActor(uid, templateId); }),
    Queued("ActorDestroyExternal", {"uid"}, [](std::string uid) { Actors().DestroyActor(uid); }),
    Queued("ActorSetActiveExternal", {"uid", "isActive"},
           [](std::string uid, bool isActive) { Find(uid).SetActive(isActive); }),
    Queued("ActorSetVisibleExternal", {"uid", "isVisible"},
           [](std::string uid, bool isVisible, CancellationToken token) {
               return Find(uid).SetVisible(isVisible, std::move(token));
           }),
    Queued("ActorSignalExternal", {"uid", "key", "data"},
           [](std::string uid, std::string key, std::string data, CancellationToken token) {
               return Find(uid).ProcessSignal(std::move(key), std::move(data), std::move(token));
           }),
    Queued("ActorSetParentExternal", {"uid", "parent uid"},
           [](std::string uid, std::string parentUid) {
               IActor& actor = Find(uid);
               actor.SetParent(Find(parentUid));
           }),
    Queued("ActorSetPositionToExternal", {"uid", "target uid"},
           [](std::string uid, std::string targetUid) {
               IActor& actor = Find(uid);
               actor.SetPositionTo(Find(targetUid));
           }),
    Queued("ActorSetPositionExternal", {"uid", "x", "y", "z"},
           [](std::string uid, float x, float y, float z) {
               Find(uid).SetPosition({x, y, z});
           }),
    Queued("ActorSetRelativePositionExternal", {"uid", "x", "y", "z"},
           [](std::string uid, float x, float y, float z) {
               Find(uid).SetRelativePosition({x, y, z});
           }),
    Queued("ActorSetScaleExternal", {"uid", "x", "y", "z"},
           [](std::string uid, float x, float y, float z) {
               Find(uid).SetScale({x, y, z});
           }),

    Instant("ActorCreateRandomExternal", {"template id"},
            [](std::string templateId) {
                const auto actor = Actors().CreateActorRandom(templateId);
                return actor ? actor->UID() : std::string("none");
            }),
    Instant("ActorAllSetActiveExternal", {"isActive"}, [](bool isActive) { Actors().SetAllActorsActive(isActive); }),
    Instant("ActorExistsExternal", {"uid"}, Exists),
    Instant(
        "ActorGetActiveExternal", {"uid"}, [](std::string uid) { return Find(uid).GetActive(); },
        "uid argument is missing."),
    Instant(
        "ActorGetVisibleExternal", {"uid"}, [](std::string uid) { return Find(uid).GetVisible(); },
        "uid argument is missing."),
    Instant("ActorGetParentExternal", {"uid"},
            [](std::string uid) {
                const auto parent = Find(uid).GetParent();
                return parent ? parent->UID() : std::string("none");
            }),
    Instant("ActorGetPositionXExternal", {"uid"}, [](std::string uid) { return Find(uid).GetPosition().X; }),
    Instant("ActorGetPositionYExternal", {"uid"}, [](std::string uid) { return Find(uid).GetPosition().Y; }),
    Instant("ActorGetPositionZExternal", {"uid"}, [](std::string uid) { return Find(uid).GetPosition().Z; }),
    Instant("ActorGetRelativePositionXExternal", {"uid"},
            [](std::string uid) { return Find(uid).GetRelativePosition().X; }),
    Instant("ActorGetRelativePositionYExternal", {"uid"},
            [](std::string uid) { return Find(uid).GetRelativePosition().Y; }),
    Instant("ActorGetRelativePositionZExternal", {"uid"},
            [](std::string uid) { return Find(uid).GetRelativePosition().Z; }),
    Instant("ActorGetScaleXExternal", {"uid"}, [](std::string uid) { return Find(uid).GetScale().X; }),
    Instant("ActorGetScaleYExternal", {"uid"}, [](std::string uid) { return Find(uid).GetScale().Y; }),
    Instant("ActorGetScaleZExternal", {"uid"}, [](std::string uid) { return Find(uid).GetScale().Z; }),
};

}  // namespace

}  // namespace game
