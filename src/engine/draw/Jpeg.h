#pragma once

#include "engine/draw/Picture.h"

namespace engine {

/** Inside the engine. PictureError with the reason, without the picture's name. */
Picture DecodeJpeg(std::string_view file);

}  // namespace engine
