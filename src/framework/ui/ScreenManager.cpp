#include "framework/ui/ScreenManager.h"

#include <algorithm>

#include "engine/core/Format.h"

namespace game {

void ScreenManager::Init(std::shared_ptr<IScreenHandler> handler, Ref<Canvas> parentCanvas) {
    if (!handler) throw std::runtime_error("The provider reference is null");
    if (!parentCanvas) throw std::runtime_error("The parent canvas reference is null");
    handler_ = std::move(handler);
    parentCanvas_ = parentCanvas;
}

Task<> ScreenManager::ShowScreen(std::string id, CancellationToken token) {
    return ShowScreen(std::move(id), parentCanvas_ ? &parentCanvas_->Object() : nullptr, token);
}

Task<> ScreenManager::ShowScreen(std::string id, Ref<SceneObject> parent, CancellationToken token) {
    if (id.empty()) throw std::runtime_error("Cannot Show screen. Provided screen id is null");
    if (!parent) throw std::runtime_error("Parent is null. Cannot show screen");
    if (!handler_) throw std::runtime_error("ScreenProvider is null. Cannot show screen");
    if (IsScreenOpened(id)) {
        Debug::LogWarning(Format("Unable to show screen of id '{0}' because is already active", id),
                          DebugChannels::INIT);
        co_return;
    }
    const Ref<IScreen> screen = handler_->GetScreen(id, *parent);
    if (!screen) {
        throw std::runtime_error(Format("Unable to show screen of id '{0}' because the provider returned null", id));
    }
    Add(id, screen);
    const Task<> showing = screen->Show(token);
    co_await showing.End();
    // A screen that was closed before it had appeared ends its own task, not the task of who asked for it.
    if (screen) showing.Result();
    OnScreenShown.Notify(id);
}

Task<> ScreenManager::CloseScreen(std::string id, CancellationToken token) {
    const Place& leaving = FindOpened(id);
    screens_[&leaving - screens_.data()].IsLeaving = true;
    const Ref<IScreen> screen = leaving.Screen;
    if (screen) co_await screen->Close(token);
    // Another close may have been faster, and the id may stand for a new screen by now.
    const Place* const place = Find(id);
    if (place && place->Screen == screen) Dispose(id);
}

void ScreenManager::CloseScreenImmediately(const std::string& id) {
    FindOpened(id);
    Dispose(id);
}

Task<> ScreenManager::CloseAndShowScreen(std::string id, CancellationToken token) {
    if (!activeScreens_.empty()) co_await CloseScreen(activeScreens_.back(), token);
    if (!token.IsCancelled()) co_await ShowScreen(id, token);
}

bool ScreenManager::IsScreenOpened(const std::string& id) const {
    // A screen may have gone with the object on which it stood.
    const Place* const place = Find(id);
    return place && place->Screen;
}

std::vector<std::string> ScreenManager::OpenedScreens() const {
    std::vector<std::string> screens;
    std::ranges::copy_if(activeScreens_, std::back_inserter(screens), [this](auto& id) { return IsScreenOpened(id); });
    return screens;
}

bool ScreenManager::IsScreenLeaving(const std::string& id) const {
    const Place* const place = Find(id);
    return place && place->IsLeaving;
}

Task<> ScreenManager::Clear(CancellationToken token) {
    const std::vector<Place> snapshot = screens_;
    for (auto place = snapshot.rbegin(); place != snapshot.rend(); ++place) {
        // The close of one screen may have closed another.
        if (!Find(place->Id)) continue;
        co_await CloseScreen(place->Id, token);
        if (token.IsCancelled()) co_return;
    }
}

const ScreenManager::Place* ScreenManager::Find(const std::string& id) const {
    const auto found = std::find_if(screens_.begin(), screens_.end(), [&](auto& place) { return place.Id == id; });
    return id.empty() || found == screens_.end() ? nullptr : &*found;
}

const ScreenManager::Place& ScreenManager::FindOpened(const std::string& id) const {
    if (id.empty()) throw std::runtime_error("Cannot close screen. Provided screen id is null");
    if (const Place* const place = Find(id)) return *place;
    throw std::runtime_error("Trying to close a closed screen");
}

void ScreenManager::Add(const std::string& id, Ref<IScreen> screen) {
    Remove(id);
    if (freePlaces_.empty()) {
        freePlaces_.push_back(screens_.size());
        screens_.emplace_back();
    }
    screens_[freePlaces_.back()] = {id, screen, false};
    freePlaces_.pop_back();
    activeScreens_.push_back(id);
}

void ScreenManager::Remove(const std::string& id) {
    const Place* const place = Find(id);
    if (!place) return;
    const size_t index = place - screens_.data();
    screens_[index] = {};
    freePlaces_.push_back(index);
    std::erase(activeScreens_, id);
}

void ScreenManager::Dispose(const std::string& id) {
    handler_->DisposeScreen(id);
    Remove(id);
}

}  // namespace game
