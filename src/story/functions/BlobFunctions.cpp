#include "content/assets/IAssetManager.h"
#include "engine/core/Format.h"
#include "framework/Debug.h"
#include "story/blobs/IBlobService.h"
#include "story/functions/FunctionTable.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

namespace {

IBlobService& Blobs() { return *Locator::Get<IBlobService>(); }

const ArgumentName ID{"id", "The id argument is null or empty."};
const ArgumentName PATH{"path", "The path argument is null or empty."};

/** The list's one item as a blob keeps it, {"CHARACTER.Robin": 4}. Throws when it is something else. */
ink::List ReadList(const json::value& value) {
    if (value.is_null()) throw std::runtime_error("The blob returned null for the key");
    if (!value.is_object() || value.get_object().empty())
        throw std::runtime_error("The stored value is not an object with a first element");
    const std::string name = value.get_object().begin()->key();
    const size_t point = name.find('.');
    if (point == std::string::npos || name.find('.', point + 1) != std::string::npos)
        throw std::runtime_error("The name '" + name + "' is not made of a list and an item");
    const auto scene = Locator::Get<RuntimeSceneService>()->CurrentRuntimeScene();
    if (!scene) throw std::runtime_error("No story is running");
    ink::List list = scene->Story()->MakeList(name.substr(0, point));
    list.Add(name.substr(point + 1));
    return list;
}

const FunctionTable TABLE{
    Repeatable(Instant("BlobCreateExternal", {}, [] { return Blobs().CreateBlob(); })),
    Repeatable(Instant(
        "BlobDeleteExternal", {{"id", "The BlobDeleteSceneFunction requires argument 1 to be non-empty string."}},
        [](std::string id) { return Blobs().DeleteBlob(id); }, "The BlobDeleteSceneFunction requires 1 argument.")),
    Repeatable(InstantWithoutValue("BlobSetExternal", {ID, PATH, "value"},
                                   [](std::string id, std::string path, StoryValue value) {
                                       Blobs().SetValueOfBlob(id, path, ToBlobValue(value));
                                   })),
    Repeatable(Instant("BlobGetStringExternal",
                       {ID, PATH, {"defaultValue", "The defaultValue argument is null or empty."}},
                       [](std::string id, std::string path, std::optional<std::string> defaultValue) {
                           return Blobs().LoadValueOfBlob<std::string>(id, path, defaultValue.value_or(""));
                       })),
    Repeatable(Instant("BlobGetIntExternal", {ID, PATH, "defaultValue"},
                       [](std::string id, std::string path, std::optional<int> defaultValue) {
                           return Blobs().LoadValueOfBlob<int>(id, path, defaultValue.value_or(0));
                       })),
    Repeatable(Instant("BlobGetFloatExternal",
                       {ID, PATH, {"defaultValue", "The defaultValue argument is not a float."}},
                       [](std::string id, std::string path, std::optional<float> defaultValue) {
                           return Blobs().LoadValueOfBlob<float>(id, path, defaultValue.value_or(0));
                       })),
    Repeatable(Instant("BlobGetBoolExternal", {ID, PATH, "defaultValue"},
                       [](std::string id, std::string path, std::optional<bool> defaultValue) {
                           return Blobs().LoadValueOfBlob<bool>(id, path, defaultValue.value_or(false));
                       })),
    Repeatable(Instant("BlobGetInkListValueExternal", {ID, PATH, "defaultValue"},
                       [](std::string id, std::string path, std::optional<StoryValue> defaultValue) {
                           try {
                               return StoryValue(ReadList(Blobs().LoadValueOfBlob<json::value>(id, path)));
                           } catch (const std::exception& error) {
                               Debug::LogError(Format("[BlobGetInkListValueSceneFunction] {0}. blobId: {1}, path: {2}.",
                                                      error.what(), id, path),
                                               "SceneFunctions");
                               return defaultValue.value_or(StoryValue());
                           }
                       })),
    Repeatable(Instant("BlobCountKeysExternal", {ID, PATH},
                       [](std::string id, std::string path) { return Blobs().GetBlobKeysCount(id, path); })),
    Repeatable(Instant(
        "BlobGetKeyExternal", {ID, PATH, "index"},
        [](std::string id, std::string path, int index) { return Blobs().GetBlobKey(id, path, index).value_or(""); })),
    Repeatable(Instant("BlobGetStringFromListByIndexExternal", {ID, PATH, "index"},
                       [](std::string id, std::string path, int index) -> std::string {
                           if (index < 0) throw std::invalid_argument("The index argument is negative.");
                           try {
                               return Blobs().BlobGetListEntry<std::string>(id, path, index);
                           } catch (const std::exception& error) {
                               Debug::LogError(
                                   std::string("Failed to get string from list blob by index. Error: ") + error.what(),
                                   "SceneFunctions");
                               return "NULL_DATA";
                           }
                       })),
    Repeatable(
        Queued("BlobLoadFileExternal",
               {{"id", "The ID argument is null or empty."}, {"filePath", "The filePath argument is null or empty."}},
               [](std::string id, std::string filePath, CancellationToken token) {
                   const std::string trn = Locator::Get<IAssetManager>()->GetAssetDataTRNByPath(filePath);
                   return Blobs().LoadBlobFile(std::move(id), trn, std::move(token));
               })),
};

}  // namespace

}  // namespace game
