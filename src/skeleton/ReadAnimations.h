#pragma once

#include "skeleton/FileReading.h"

namespace skeleton {

/** Fills the animations of the file's data, once all the rest is known. */
void ReadAnimations(const JsonValue& animations, FileReading& reading);

}  // namespace skeleton
