#include "state/IDbService.h"
#include "story/IBlobService.h"
#include "story/functions/FunctionTable.h"

namespace game {

namespace {

IDbService& Db() { return *Locator::Get<IDbService>(); }

const ArgumentName kKey{"key", "The key argument is null or empty."};

const FunctionTable kTable{
    Instant("DbExistsExternal", {kKey}, [](std::string key) { return Db().Exists(key); }),
    Instant("DbLoadIntExternal", {kKey, "defaultValue"},
            [](std::string key, std::optional<int> defaultValue) { return Db().Load(key, defaultValue.value_or(0)); }),
    Instant(
        "DbLoadBoolExternal", {kKey, "defaultValue"},
        [](std::string key, std::optional<bool> defaultValue) { return Db().Load(key, defaultValue.value_or(false)); }),
    Instant(
        "DbLoadFloatExternal", {kKey, {"defaultValue", "The defaultValue argument is not a float."}},
        [](std::string key, std::optional<float> defaultValue) { return Db().Load(key, defaultValue.value_or(0)); }),
    Instant("DbLoadStringExternal", {kKey, {"defaultValue", "The defaultValue argument is null or empty."}},
            [](std::string key, std::optional<std::string> defaultValue) {
                return Db().Load(key, defaultValue.value_or(""));
            }),
    InstantWithoutValue("DbSaveExternal", {kKey, {"value", "The value argument is null or empty."}},
                        [](std::string key, std::string value) { Db().Save(key, value); }),
    InstantWithoutValue("DbSaveBlobExternal", {kKey, {"blob id", "The blob id argument is null or empty."}},
                        [](std::string key, std::string blobId) {
                            const json::object* const blob = Locator::Get<IBlobService>()->GetBlob(blobId);
                            if (!blob) throw std::runtime_error("Could not find a blob with the id '" + blobId + "'.");
                            Db().Save(key, ToJson(json::value(*blob), JsonStyle::Indented));
                        }),
    Repeatable(InstantWithoutValue("DbLoadBlobExternal", {kKey},
                                   [](std::string key) {
                                       if (!Db().Exists(key))
                                           throw std::runtime_error("Could not find the dbKey " + key + ".");
                                       const auto value = ParseJson(Db().Load<std::string>(key), key);
                                       Locator::Get<IBlobService>()->AddOrUpdateBlob(key, value.as_object());
                                   })),
};

}  // namespace

}  // namespace game
