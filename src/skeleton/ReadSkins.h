#pragma once

#include "skeleton/FileReading.h"

namespace skeleton {

/** Fills the skins of the file's data, once bones, slots and constraints are known. */
void ReadSkins(const JsonValue& skins, FileReading& reading);

}  // namespace skeleton
