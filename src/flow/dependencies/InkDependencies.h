#pragma once
#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A place of the story: where it can go from there, and what of the content it needs. */
struct StitchInfo {
    std::vector<std::string> NextStitches;
    /** Entries like {"type": ..., "trn": ..., "scope": ...}; some types have other members. */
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
/** What has to be in memory, by TRN. */
using ContextDependencies = OrderedMap<std::string, ContextDependency>;

/**
 * Whether to find what has to be in memory, or only on the device. An avatar is put together of many pictures, which
 * need no memory once it is made.
 */
enum class DependencyUse { Memory, Download };
/** What the entries of a stitch stand for at the moment: the player may change clothes, or the language. */
ContextDependencies ParseDependencies(const std::vector<json::value>& dependenciesToParse, DependencyUse use);

/**
 * The dependency type under which an asset is filed that somebody has loaded by themselves; empty unless it is a
 * picture or a sound.
 */
std::string ParseToDependencyType(const std::string& assetType);

}  // namespace game
