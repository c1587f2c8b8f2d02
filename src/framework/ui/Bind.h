#pragma once

#include "engine/core/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/models/Subscribable.h"

/**
 * Widgets that follow an observable, from now on and until the connection ends:
 *
 *     connections_ += Bind(nameText, model.Name);
 *     connections_ += Bind(coinsText, model.Coins, [](int coins) { return Format(ToLocalized("Coins"), coins); });
 *     connections_ += Bind(badge, model.IsNew);
 *     connections_ += Bind(musicToggle, settings.IsMusicOn);
 *
 * A picture follows a TRN: see ContentPicture.h.
 */
namespace game {

/** `text` makes the label's text of the value. */
template <class T, class MakeText>
[[nodiscard]] Connection Bind(const Ref<Label>& label, SubscribableValue<T>& value, MakeText text) {
    *label;
    return value.SubscribeAndInvoke([label, text = std::move(text)](const T& current) {
        if (label) label->Text = text(current);
    });
}
template <class T>
[[nodiscard]] Connection Bind(const Ref<Label>& label, SubscribableValue<T>& value) {
    return Bind(label, value, [](const T& current) { return Format("{0}", current); });
}

/** Keeps the object active while the value is true. */
[[nodiscard]] inline Connection Bind(const Ref<SceneObject>& object, SubscribableValue<bool>& value) {
    *object;
    return value.SubscribeAndInvoke([object](bool isThere) {
        if (object) object->SetActive(isThere);
    });
}

/** The toggle shows the value, and sets it when the player turns it on or off. */
[[nodiscard]] inline Connection Bind(const Ref<Toggle>& toggle, SubscribableValue<bool>& value) {
    const auto both = std::make_shared<std::pair<Connection, Connection>>();
    both->first = toggle->ValueChanged.Subscribe([&value](bool isOn) { value = isOn; });
    both->second = value.SubscribeAndInvoke([toggle](bool isOn) {
        if (toggle) toggle->SetQuietly(isOn);
    });
    return Connection(both);
}

}  // namespace game
