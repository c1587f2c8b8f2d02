#include "FolderCloud.h"

#include <cstdlib>

using namespace game;

/** CLOUD=FOLDER */
static const bool isUsed = [] {
    const char* const folder = std::getenv("CLOUD");
    if (folder) VarnetGamesSdk::Instance().BlobStoreApi = std::make_shared<FolderCloud>(folder);
    return folder != nullptr;
}();
