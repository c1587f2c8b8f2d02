#pragma once
#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A place of the story: where it can go from there, and what of the content it needs. */
struct StitchInfo {
    std::vector<std::string> NextStitches;
    /** Each {"type": ..., "trn": ..., "scope": ...}, or as its type asks for. */
    std::vector<json::value> Dependencies;
};
BOOST_DESCRIBE_STRUCT(StitchInfo, (), (NextStitches, Dependencies))

/** The whole story, by stitch; it begins with the first. In the locator. */
struct InkDependencies {
    OrderedMap<std::string, StitchInfo> StitchesInfo;
};
BOOST_DESCRIBE_STRUCT(InkDependencies, (), (StitchesInfo))

/** Something that has to be in memory: an asset, or an avatar. */
struct ContextDependency {
    std::string Type, Scope;
};
/** By TRN. */
using ContextDependencies = OrderedMap<std::string, ContextDependency>;

/**
 * Avatars are put together of many pictures, which have to be on the device, but need no memory once the avatar is
 * made.
 */
enum class DependencyUse { Memory, Download };
/** What the entries of a stitch stand for at the moment: the player may change clothes, or the language. */
ContextDependencies ParseDependencies(const std::vector<json::value>& dependenciesToParse, DependencyUse use);

/** How content that somebody has loaded without asking is filed; empty for what is no picture and no sound. */
std::string ParseToDependencyType(const std::string& assetType);

}  // namespace game
