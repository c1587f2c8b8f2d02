/*
 * Turns the events fed by windows and scripts into a state that stays the same for a whole frame.
 * Feed only queues; in the Input phase, ReadDevices takes over the queue and updates the shared
 * `state`, which the queries then read.
 */
#include "engine/input/Input.h"

#include <bitset>
#include <set>

#include "engine/core/Ambience.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

using Kind = InputEvent::Kind;

// Down, Touches, Pads and Pointer last from frame to frame, while Events, WentDown and PadWentDown
// are started afresh by ReadDevices.
struct State {
    std::vector<InputEvent> Coming, Events;
    std::bitset<static_cast<size_t>(Key::Count)> Down, WentDown;
    std::set<int> PadWentDown, Touches;
    std::vector<std::string> Pads;
    Vec2 Pointer;
    bool KeysAreKept = false;
} state;

void ReadDevices() {
    state.Events = std::exchange(state.Coming, {});
    state.WentDown.reset();
    state.PadWentDown.clear();
    if (!state.Events.empty()) Ambience::Touch();
    // Order matters: a key pressed and released within one frame ends up in WentDown but not in
    // Down, so a short tap still counts.
    for (const InputEvent& event : state.Events) {
        const auto key = static_cast<size_t>(event.Key);
        switch (event.What) {
            case Kind::PointerDown:
                state.Touches.insert(event.Id);
                break;
            case Kind::PointerUp:
            case Kind::PointerCancel:
                state.Touches.erase(event.Id);
                break;
            case Kind::KeyDown:
                // A repeat keeps the key down but is no new press.
                if (!event.Repeats) state.WentDown.set(key);
                state.Down.set(key);
                break;
            case Kind::KeyUp:
                state.Down.reset(key);
                break;
            case Kind::PadDown:
                state.PadWentDown.insert(event.Button);
                break;
            case Kind::PadAdded:
                // Ids are indices: if the first controller has Id 2, there are three entries, two
                // of them empty.
                if (event.Id >= static_cast<int>(state.Pads.size())) state.Pads.resize(event.Id + 1);
                state.Pads[event.Id] = event.Text;
                break;
            case Kind::PadRemoved:
                // Cleared rather than erased, so that the others keep their places.
                if (event.Id < static_cast<int>(state.Pads.size())) state.Pads[event.Id].clear();
                break;
            default:
                break;
        }
        // Relies on the pointer kinds coming first in the enum. Other fingers and the wheel do not
        // move the pointer.
        if (event.What <= Kind::PointerCancel && event.Id == 0) state.Pointer = event.Position;
    }
}
const FrameStep step(FramePhase::Input, ReadDevices);

}  // namespace

void Input::Feed(InputEvent event) { state.Coming.push_back(std::move(event)); }
const std::vector<InputEvent>& Input::Events() { return state.Events; }
// Keys are still tracked while a text field has them, and only hidden here.
bool Input::WentDown(Key key) { return !state.KeysAreKept && state.WentDown[static_cast<size_t>(key)]; }
bool Input::IsDown(Key key) { return !state.KeysAreKept && state.Down[static_cast<size_t>(key)]; }
bool Input::PadWentDown(int button) { return state.PadWentDown.contains(button); }
const std::vector<std::string>& Input::Pads() { return state.Pads; }
Vec2 Input::PointerPosition() { return state.Pointer; }
bool Input::IsPointerDown() { return state.Touches.contains(0); }
int Input::TouchCount() { return static_cast<int>(state.Touches.size()); }
void Input::KeepKeys(bool kept) {
    // The keys of this frame were still meant for the text field.
    if (state.KeysAreKept && !kept) state.WentDown.reset();
    state.KeysAreKept = kept;
}
bool Input::KeysAreKept() { return state.KeysAreKept; }
// Drops queued events and controller names as well.
void Input::Reset() { state = {}; }

}  // namespace engine
