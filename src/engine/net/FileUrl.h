#pragma once

#include "engine/net/Http.h"

namespace engine {

bool IsFileUrl(std::string_view url);

/**
 * Reads the file that stands behind a file:// address, on this thread. What follows the scheme may be a path as it is
 * or one with %20 and the like, a query behind it.
 */
HttpResponse AnswerFromFile(const HttpRequest& request);

}  // namespace engine
