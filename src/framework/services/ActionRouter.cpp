/*
 * Delivers named actions to callbacks that are held weakly: the returned connection owns the
 * callback, and dropping it ends the subscription. A back press becomes such an action when no
 * button takes it first. The router is looked up in Init, so presses before that raise nothing.
 */
#include "framework/services/ActionRouter.h"

#include <algorithm>
#include <array>

#include "engine/input/Input.h"
#include "engine/ui/Selectable.h"

namespace game {

REGISTER_COMPONENT(ActionRouterInitializer)
REGISTER_COMPONENT(BackEventInitializer)

Connection ActionRouter::Subscribe(const std::string& actionId, Subscriber subscriber) {
    auto& subscribers = groups_[actionId];
    std::erase_if(subscribers, [](const auto& other) { return other.expired(); });
    auto kept = std::make_shared<Subscriber>(std::move(subscriber));
    subscribers.push_back(kept);
    return Connection(std::move(kept));
}

bool ActionRouter::IsActionSubscribed(const std::string& actionId) const { return groups_.Contains(actionId); }

void ActionRouter::Invoke(const std::string& actionId, const std::any& actionObject) {
    const auto* const group = groups_.Find(actionId);
    if (!group) return;
    // A subscriber may subscribe to the same action, which changes the group, so the loop walks a
    // copy. Its pointers are still weak: lock() skips who left meanwhile and keeps the running
    // callback alive.
    const auto subscribers = *group;
    for (auto i = subscribers.rbegin(); i != subscribers.rend(); ++i) {
        if (const auto subscriber = i->lock()) (*subscriber)(actionObject);
    }
}

void BackEventInitializer::Init() {
    LogLifeCycle(*this, "Init");
    actionRouter_ = Locator::Get<IActionRouter>();
}

void BackEventInitializer::OnUpdate() {
    constexpr int secondButton = 1;
    // GoBack() acts, so it stands last and runs only after a press.
    if ((!Input::WentDown(Key::Escape) && !Input::PadWentDown(secondButton)) || Button::GoBack()) return;
    static constexpr std::array haveBackKey{Platform::Android, Platform::WebGLPlayer, Platform::LinuxPlayer};
    const bool hasBackKey = std::count(haveBackKey.begin(), haveBackKey.end(), Device().Platform) > 0;
    if (actionRouter_ && hasBackKey) actionRouter_->Invoke("BackEvent");
}

}  // namespace game
