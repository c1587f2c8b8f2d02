#pragma once

#include <string>

namespace game {

/** Which build this is, for people. Builds write their numbers into CloudBuildManifest.json and BuildNumberSO.json. */
namespace BuildInfoUtils {

/** "v1.4.0 - #512 - (37)"; the middle part only for builds that have a manifest. */
std::string GetComposedVersion();
/** The composed version, and the branch and commit that the build was made of. */
std::string GetBuildInfo();

}  // namespace BuildInfoUtils

}  // namespace game
