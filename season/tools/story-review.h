#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ink/Program.h"

/**
 * What compiles and is still not what the writer meant, found by what variables can hold and what can be reached:
 * questions that nobody can answer, and comparisons that never hold. The stories are those of one show, the first one
 * first. One list for each story.
 */
std::vector<std::vector<ink::Problem>> ReviewStories(const std::vector<std::shared_ptr<const ink::Program>>& stories);
