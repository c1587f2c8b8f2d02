#include "stage/actors/Actor.h"

#include "framework/Debug.h"

namespace game {
namespace {

constexpr auto ACTOR_SYSTEM = "ActorSystem";

/** Waits on a running object for the registry, since the actor's own may be switched off. */
class DelayedActorRegister : public Component {
  public:
    Ref<Actor> ActorToRegister;

    void OnFixedUpdate() override {
        if (!Locator::Find<ActorsManager>()) return;
        if (ActorToRegister) ActorToRegister->Initialize();
        Destroy();
    }
};
BOOST_DESCRIBE_STRUCT(DelayedActorRegister, (Component), ())
REGISTER_COMPONENT(DelayedActorRegister)

}  // namespace

// Created after the handlers of its signals, since a restored state replays signals at once.
REGISTER_COMPONENT(Actor, 100)

void Actor::OnCreate() {
    SetActive(!startInactive);
    if (!delayRegistration) return Initialize();
    if (auto* const parent = Object().Parent()) {
        parent->Add<DelayedActorRegister>()->ActorToRegister = this;
    } else {
        Debug::LogError("The actor '" + Object().Name + "' cannot be registered later without a parent object",
                        ACTOR_SYSTEM);
    }
}

void Actor::Initialize() {
    manager_ = Locator::Get<ActorsManager>();
    signals_.Init(Object());
    if (!manager_->ActorExists(id)) manager_->RegisterActor(*this);
}

void Actor::OnDestroy() {
    cancellationSource_.Cancel();
    if (manager_) manager_->UnregisterActor(*this);
}

void Actor::SetUID(const std::string& uid) {
    Debug::Log("Set Actor new uid '" + uid + "'. Previous: " + id, ACTOR_SYSTEM);
    id = uid;
}

void Actor::SetTemplateId(const std::string& templateId) {
    templateId_ = templateId;
    Debug::Log("Set template id '" + templateId + "' for Actor '" + id + "'", ACTOR_SYSTEM);
}

void Actor::ApplyState(const ActorState& state) {
    const auto token = cancellationSource_.Renew();
    Debug::Log("Apply state to actor '" + id + "'", ACTOR_SYSTEM);
    templateId_ = state.TemplateId;
    SetActive(state.IsActive);
    if (auto* const visibility = Visibility()) visibility->SetVisible(state.IsVisible, token).Forget();
    // A parent that comes later in the same save is set by ActorsManager::SetActorsState.
    if (manager_ && manager_->ActorExists(state.ParentUID)) SetParent(state.ParentUID);
    // Older saves do not say it.
    if (state.IsMoved.value_or(parentId == ActorParentId::Default)) {
        SetRelativePosition(state.RelativePosition.ToVector3());
        SetScale(state.Scale.ToVector3());
    }
    signals_.Replay(state.SignalHandlersData, token).Forget();
}

ActorState Actor::GetState() const {
    const auto* const visibility = Visibility();
    return {.TemplateId = templateId_,
            .CreatedWithTemplate = !templateId_.empty(),
            .IsVisible = !visibility || visibility->GetVisible(),
            .IsActive = isActive_,
            .ParentUID = parent_ ? parent_->UID() : "",
            .Position = GetPosition(),
            .RelativePosition = GetRelativePosition(),
            .Scale = GetScale(),
            .IsMoved = isMoved_,
            .SignalHandlersData = signals_.GetStates()};
}

void Actor::SetActive(bool isActive) {
    isActive_ = isActive;
    Object().SetActive(isActive);
}

IActorVisibility* Actor::Visibility() const { return Object().Get<IActorVisibility>(); }

Task<> Actor::SetVisible(bool isVisible, CancellationToken cancellationToken) {
    if (auto* const visibility = Visibility()) return visibility->SetVisible(isVisible, cancellationToken);
    Debug::LogError("The actor '" + id + "' doesn't have the SetVisible functionality", ACTOR_SYSTEM);
    return {};
}

bool Actor::GetVisible() const {
    if (const auto* const visibility = Visibility()) return visibility->GetVisible();
    Debug::LogError("The actor '" + id + "' doesn't have the SetVisible functionality", ACTOR_SYSTEM);
    return false;
}

Task<> Actor::ProcessSignal(std::string key, std::string data, CancellationToken cancellationToken) {
    return signals_.Process(key, data, cancellationToken);
}

void Actor::Destroy() {
    Debug::Log("Destroy actor '" + id + "'", ACTOR_SYSTEM);
    Object().Destroy();
}

void Actor::SetParent(IActor& actor) {
    Debug::Log("Set parent '" + actor.UID() + "' to actor '" + id + "'", ACTOR_SYSTEM);
    Object().SetParent(&actor.GetSceneNode(), KeepPlace::Local);
    parent_ = &actor;
}

void Actor::SetParent(const std::string& uid) {
    if (uid.empty()) return;
    if (const auto actor = manager_ ? manager_->GetActor(uid) : Ref<IActor>()) return SetParent(*actor);
    Debug::LogError("Could not find the actor with the uid '" + uid + "'", ACTOR_SYSTEM);
}

}  // namespace game
