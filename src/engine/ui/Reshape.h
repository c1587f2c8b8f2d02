#pragma once

#include "engine/scene/Template.h"

namespace engine {

/**
 * Gives a living copy of a template the form of another one, as if it had been made of that: a screen that is turned.
 * Only what differs between the two changes, so texts, choices, what is scrolled and what runs stay as they are, and no
 * hook of what stays runs again. Copies on it follow where one template names the other's counterpart.
 *
 * What one of the two sets, the other has to set as well; std::invalid_argument names what is missing.
 */
void Reshape(SceneObject& copy, const Ref<Template>& into);

}  // namespace engine
