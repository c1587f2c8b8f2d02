#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Loop.h"
#include "engine/draw/Picture.h"

namespace engine {

/**
 * Begins to read assets/textures/NAME on another thread, for a texture that is needed soon: Texture::Load takes it from
 * there. Needs no Display yet.
 */
void ReadTextureAhead(const std::string& name);
/** The same for several, on the pool. Once it has ended, Texture::Load waits for none of them. */
Task<> ReadTexturesAhead(std::vector<std::string> names);

/**
 * Inside the engine: the picture of a texture, waiting for it if it was begun. It comes halved where less than all of
 * it is needed. None when there is no such file.
 */
std::optional<Picture> ReadTextureFile(const std::string& name, const Picture::Needed& needed = {});
/** Reads the texture's file like ReadTextureFile, but on any thread, and without what ReadTextureAhead has begun. */
std::optional<Picture> DecodeTextureFile(const std::string& name, const Picture::Needed& needed = {});

}  // namespace engine
