#pragma once

#include "avatar/model/Paint.h"

namespace game {

/** How a paint is applied, and by that which kind of record it is. */
struct PainterIds {
    static constexpr auto DUMMY = "dummy-painter", TEXTURE = "texture-painter",
                          FLOAT_PARAMETERS = "float-parameter-painter",
                          TEXTURES_FLOAT_PARAMETERS = "texture-float-parameter-painter";
};

struct PaintUtils {
    /** The record of the kind that this painter takes. None, with a warning in the log, when there is none. */
    static Paint GetPaintFromTRN(const std::string& paintTRN, std::string_view painter);
    /** The paints by TRN, without those that are missing. */
    static OrderedMap<std::string, Paint> GetPaintsFromTRN(const Texts& paintsTRN, std::string_view painter);
};

}  // namespace game
