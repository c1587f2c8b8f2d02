#include "state/database/IDbService.h"
#include "story/blobs/IBlobService.h"
#include "story/functions/FunctionTable.h"

namespace game {

namespace {

IDbService& Db() { return *Locator::Get<IDbService>(); }

const ArgumentName KEY{"key", "The key argument is null or empty."};

const FunctionTable TABLE{
    Instant("DbExistsExternal", {KEY}, [](std::string key) { return Db().Exists(key); }),
    Instant("DbLoadIntExternal", {KEY, "defaultValue"},
            [](std::string key, std::optional<int> defaultValue) { return Db().Load(key, defaultValue.value_or(0)); }),
    Instant(
        "DbLoadBoolExternal", {KEY, "defaultValue"},
        [](std::string key, std::optional<bool> defaultValue) { return Db().Load(key, defaultValue.value_or(false)); }),
    Instant(
        "DbLoadFloatExternal", {KEY, {"defaultValue", "The defaultValue argument is not a float."}},
        [](std::string key, std::optional<float> defaultValue) { return Db().Load(key, defaultValue.value_or(0)); }),
    Instant("DbLoadStringExternal", {KEY, {"defaultValue", "The defaultValue argument is null or empty."}},
            [](std::string key, std::optional<std::string> defaultValue) {
                return Db().Load(key, defaultValue.value_or(""));
            }),
    InstantWithoutValue("DbSaveExternal", {KEY, {"value", "The value argument is null or empty."}},
                        [](std::string key, std::string value) { Db().Save(key, value); }),
    InstantWithoutValue("DbSaveBlobExternal", {KEY, {"blob id", "The blob id argument is null or empty."}},
                        [](std::string key, std::string blobId) {
                            const json::object* const blob = Locator::Get<IBlobService>()->GetBlob(blobId);
                            if (!blob) throw std::runtime_error("Could not find a blob with the id '" + blobId + "'.");
                            Db().Save(key, ToJson(json::value(*blob), JsonStyle::Indented));
                        }),
    Repeatable(InstantWithoutValue("DbLoadBlobExternal", {KEY},
                                   [](std::string key) {
                                       if (!Db().Exists(key))
                                           throw std::runtime_error("Could not find the dbKey " + key + ".");
                                       const auto value = ParseJson(Db().Load<std::string>(key), key);
                                       Locator::Get<IBlobService>()->AddOrUpdateBlob(key, value.as_object());
                                   })),
};

}  // namespace

}  // namespace game
