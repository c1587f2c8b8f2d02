#pragma once

#include "engine/core/Cancellation.h"
#include "framework/models/Subscribable.h"

namespace game {

/** A warning is a decision that cannot be undone. */
enum class ModalType { Notification = 0, Decision = 1, Loading = 2, Warning = 3 };
BOOST_DESCRIBE_ENUM(ModalType, Notification, Decision, Loading, Warning)

/** What the dialog says, in the player's language, and what its buttons do. There is one, for the whole process. */
struct ModalModel {
    using Callback = std::function<void()>;

    /** Announced for each request, after everything else is in place. */
    SubscribableValue<ModalType> Type{ModalType::Notification};
    SubscribableValue<std::string> TitleText, DescriptionText, ConfirmButtonText, PositiveButtonText,
        NegativeButtonText;
    /** Read when a button is pressed. The positive one also confirms. */
    SubscribableValue<Callback> OnPositiveButtonCallback, OnNegativeButtonCallback, OnBackgroundButtonCallback;
    /** Renewed when those who asked are gone: an answer that was just given is void then. */
    CancellationSource Asking;

    /** Empties everything but the type. */
    void Reset() {
        for (auto* const text :
             {&TitleText, &DescriptionText, &ConfirmButtonText, &PositiveButtonText, &NegativeButtonText}) {
            *text = "";
        }
        for (auto* const callback :
             {&OnPositiveButtonCallback, &OnNegativeButtonCallback, &OnBackgroundButtonCallback}) {
            *callback = nullptr;
        }
    }
};

}  // namespace game
