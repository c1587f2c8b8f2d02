#pragma once

#include "engine/core/Task.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"
#include "framework/Game.h"

namespace game {

/**
 * The picture of a place a little out of focus and darker, with a lamp in the middle, so that people stand out from it.
 * The asset manager keeps it, under SoftTRN(); the sharp picture, sixteen times as large, leaves when nobody else needs
 * it. None when it is cancelled.
 */
Task<Ref<Texture>> SoftPicture(std::string pictureTRN, CancellationToken token, bool isLazy = true);
std::string SoftTRN(const std::string& pictureTRN);

/** The picture as it was drawn, for as long as somebody holds it: give it back with LetGo. None when it cannot be had.
 */
Task<Ref<Texture>> SharpPicture(std::string pictureTRN, CancellationToken token);
/** Unloads the picture as soon as nobody needs it. */
Task<> LetGo(std::string pictureTRN);
/** The same for the content's picture on an image that disappears soon and is seldom seen. */
void LetGo(const Ref<Image>& image);

}  // namespace game
