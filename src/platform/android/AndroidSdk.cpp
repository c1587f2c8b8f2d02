#include "platform/android/AndroidSdk.h"

#include <boost/beast/core/detail/base64.hpp>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"

namespace game {
namespace {

namespace base64 = boost::beast::detail::base64;

// ---- Reading what the phone hands over. Null is an empty text, 0 or nothing.

template <class T>
T As(const ForeignValue& value) {
    const T* const found = std::get_if<T>(&value);
    return found ? *found : T{};
}
template <class T>
T FieldOf(const Foreign& object, const char* name) {
    return object ? As<T>(object->Field(name)) : T{};
}
std::string TextOf(const Foreign& object) { return object ? As<std::string>(object->Call("toString")) : ""; }

void ForEach(const Foreign& list, const std::function<void(const ForeignValue& element)>& action) {
    const int size = list ? As<int>(list->Call("size")) : 0;
    for (int i = 0; i < size; ++i) action(list->Call("get", {i}));
}
void ForEachEntry(const Foreign& map, const std::function<void(const std::string& key, const Foreign& value)>& action) {
    if (!map) throw std::invalid_argument("The platform's answer is no map");
    const auto iterator = As<Foreign>(As<Foreign>(map->Call("entrySet"))->Call("iterator"));
    while (As<bool>(iterator->Call("hasNext"))) {
        const auto entry = As<Foreign>(iterator->Call("next"));
        action(As<std::string>(entry->Call("getKey")), As<Foreign>(entry->Call("getValue")));
    }
}

std::optional<VarnetError> ErrorOf(const Foreign& result) {
    const auto error = FieldOf<Foreign>(result, "error");
    if (!error) return std::nullopt;
    return VarnetError{FieldOf<int>(error, "code"), FieldOf<std::string>(error, "message")};
}

/** `read` makes the data of what the answer carries, which may be null. */
template <class T>
VarnetResult<T> ResultOf(const Foreign& result, const std::function<T(const ForeignValue& data)>& read) {
    if (const auto error = ErrorOf(result)) return *error;
    if constexpr (std::is_void_v<T>) {
        return {};
    } else {
        return read(result->Field("data"));
    }
}

class AndroidFeature {
  protected:
    explicit AndroidFeature(Foreign sdk) : sdk_(std::move(sdk)) {}

    /** Calls a method that answers later. What cannot be understood of the answer fails the task. */
    template <class T>
    VarnetTask<T> Ask(const char* method, std::vector<ForeignValue> arguments,
                      std::type_identity_t<std::function<T(const ForeignValue& data)>> read = {}) const {
        const TaskSource<VarnetResult<T>> answered;
        arguments.push_back(std::make_shared<ForeignProxy>(
            ForeignProxy{"com.varnet.games.Callback", [answered, read](const std::string&, const ForeignValue& result) {
                             try {
                                 answered.Complete(ResultOf<T>(As<Foreign>(result), read));
                             } catch (...) {
                                 answered.Fail(std::current_exception());
                             }
                         }}));
        sdk_->Call(method, std::move(arguments));
        return answered.Task();
    }

    const Foreign sdk_;
};

// ---- Access

/** {"eventId": ..., "eventMsg": ...}, where the message may be JSON itself. */
struct PlatformEvent {
    std::string eventId, eventMsg;
};
BOOST_DESCRIBE_STRUCT(PlatformEvent, (), (eventId, eventMsg))
struct EventPlayer {
    std::string playerId;
};
BOOST_DESCRIBE_STRUCT(EventPlayer, (), (playerId))
struct AccessChange {
    EventPlayer current, previous;
};
BOOST_DESCRIBE_STRUCT(AccessChange, (), (current, previous))

class AndroidAccessApi : public varnet::AccessApi, AndroidFeature {
  public:
    AndroidAccessApi(std::shared_ptr<ForeignWorld> phone, Foreign sdk)
        : AndroidFeature(std::move(sdk)), phone_(std::move(phone)) {}

    void ShowVarnetAccessButton() override { sdk_->Call("showVarnetAccessButton", {Activity()}); }
    void HideVarnetAccessButton() override { sdk_->Call("hideVarnetAccessButton", {Activity()}); }
    VarnetTask<varnet::PlayerAccessInfo> RequestPlayerAccess() override {
        return Ask<varnet::PlayerAccessInfo>("requestPlayerAccess", {}, [](const ForeignValue& data) {
            return varnet::PlayerAccessInfo{FieldOf<std::string>(As<Foreign>(data), "playerId")};
        });
    }
    VarnetTask<std::string> GetPlayerAuthorizationCode() override {
        return Ask<std::string>("getPlayerAuthorizationCode", {},
                                [](const ForeignValue& data) { return TextOf(As<Foreign>(data)); });
    }

    void OnEvent(const PlatformEvent& event) {
        if (event.eventId == "onVarnetUiVisible") return OnVarnetUIShown.Notify();
        if (event.eventId == "onVarnetUiHidden") return OnVarnetUIHidden.Notify();
        if (event.eventId != "onUserStateChange") return LogWarning("The platform tells of \"" + event.eventId + "\"");
        const auto change = FromJsonText<AccessChange>(event.eventMsg, event.eventId);
        const auto player = [](const EventPlayer& found) -> std::optional<varnet::PlayerAccessInfo> {
            if (found.playerId.empty()) return std::nullopt;
            return varnet::PlayerAccessInfo{found.playerId};
        };
        OnPlayerAccessChanged.Notify({player(change.current), player(change.previous)});
    }

  private:
    ForeignValue Activity() const { return phone_->StaticField("HostActivityProvider", "currentActivity"); }
    const std::shared_ptr<ForeignWorld> phone_;
};

// ---- Profiles

class AndroidProfilesApi : public varnet::ProfilesApi, AndroidFeature {
  public:
    explicit AndroidProfilesApi(Foreign sdk) : AndroidFeature(std::move(sdk)) {}

    VarnetResult<varnet::CurrentProfile> GetCurrentProfile() override {
        return ResultOf<varnet::CurrentProfile>(
            As<Foreign>(sdk_->Call("getCurrentProfile")), [](const ForeignValue& data) {
                const auto profile = As<Foreign>(data);
                if (!profile) throw std::invalid_argument("The platform has no profile");
                const auto text = [&](const char* method) { return As<std::string>(profile->Call(method)); };
                return varnet::CurrentProfile{{text("getPlayerId"), text("getHandle")}, text("getPreferredLanguage")};
            });
    }
    VarnetTask<Profiles> GetProfiles(std::vector<std::string> playerIds) override {
        return Ask<Profiles>("getProfiles", {std::move(playerIds)}, [](const ForeignValue& data) {
            Profiles profiles;
            ForEachEntry(As<Foreign>(data), [&](const std::string& player, const Foreign& entry) {
                const auto profile = FieldOf<Foreign>(entry, "profile");
                if (const auto error = ErrorOf(entry)) {
                    profiles.push_back({player, *error});
                } else if (profile) {
                    profiles.push_back({player, varnet::Profile{FieldOf<std::string>(profile, "playerId"),
                                                                FieldOf<std::string>(profile, "handle")}});
                }
            });
            return profiles;
        });
    }
    VarnetTask<std::string> SetPreferredLanguage(std::string language) override {
        return Ask<std::string>("setPreferredLanguage", {std::move(language)}, &ReadText);
    }
    VarnetTask<std::string> ResetPreferredLanguage() override {
        return Ask<std::string>("resetPreferredLanguage", {}, &ReadText);
    }

  private:
    static std::string ReadText(const ForeignValue& data) { return TextOf(As<Foreign>(data)); }
};

// ---- Blobs, which travel as Base64

std::string Encode(const std::string& bytes) {
    std::string text(base64::encoded_size(bytes.size()), '\0');
    text.resize(base64::encode(text.data(), bytes.data(), bytes.size()));
    return text;
}
Bytes Decode(const std::string& text) {
    std::string bytes(base64::decoded_size(text.size()), '\0');
    const auto [written, read] = base64::decode(bytes.data(), text.data(), text.size());
    if (text.find_first_not_of('=', read) != std::string::npos) throw std::invalid_argument("A blob is no Base64");
    bytes.resize(written);
    return std::make_shared<std::string>(std::move(bytes));
}

Bytes ReadBlob(const Foreign& container) {
    if (!container) return nullptr;
    const auto text = container->Field("base64String");
    return std::holds_alternative<std::string>(text) ? Decode(std::get<std::string>(text)) : nullptr;
}
std::optional<varnet::Conflict> ReadConflict(const ForeignValue& data) {
    const auto conflict = FieldOf<Foreign>(As<Foreign>(data), "conflict");
    if (!conflict) return std::nullopt;
    return varnet::Conflict{ReadBlob(FieldOf<Foreign>(conflict, "local")),
                            ReadBlob(FieldOf<Foreign>(conflict, "remote"))};
}

class AndroidBlobStore : public varnet::BlobStoreApi, AndroidFeature {
  public:
    explicit AndroidBlobStore(Foreign sdk) : AndroidFeature(std::move(sdk)) {}

    VarnetTask<std::vector<std::string>> GetPlayerBlobs() override {
        return Ask<std::vector<std::string>>("getBlobs", {}, [](const ForeignValue& data) {
            std::vector<std::string> names;
            ForEach(As<Foreign>(data), [&](const ForeignValue& name) { names.push_back(As<std::string>(name)); });
            return names;
        });
    }
    VarnetTask<varnet::WritePlayerBlobResult> WritePlayerBlob(std::string name, Bytes blob) override {
        const ForeignValue content = blob ? ForeignValue(Encode(*blob)) : ForeignValue(Foreign());
        return Ask<varnet::WritePlayerBlobResult>("writeBlob", {std::move(name), content}, &ReadWritten);
    }
    VarnetTask<varnet::ReadPlayerBlobResult> ReadPlayerBlob(std::string name) override {
        return Ask<varnet::ReadPlayerBlobResult>("readBlob", {std::move(name)}, [](const ForeignValue& data) {
            varnet::ReadPlayerBlobResult result{nullptr, ReadConflict(data)};
            const auto container = FieldOf<Foreign>(As<Foreign>(data), "blobContainer");
            if (!result.Conflict && !container) throw std::invalid_argument("Failed to parse ReadslotResult");
            if (!result.Conflict) result.Blob = ReadBlob(container);
            return result;
        });
    }
    VarnetTask<varnet::WritePlayerBlobResult> DeletePlayerBlob(std::string name) override {
        return Ask<varnet::WritePlayerBlobResult>("deleteBlob", {std::move(name)}, &ReadWritten);
    }
    VarnetTask<void> ResolveConflict(std::string name, varnet::ConflictResolution resolution) override {
        return Ask<void>("resolveConflict", {std::move(name), static_cast<int>(resolution)});
    }

  private:
    static varnet::WritePlayerBlobResult ReadWritten(const ForeignValue& data) { return {ReadConflict(data)}; }
};

// ---- Telemetry

class AndroidTelemetryApi : public varnet::TelemetryApi, AndroidFeature {
  public:
    explicit AndroidTelemetryApi(Foreign sdk) : AndroidFeature(std::move(sdk)) {}
    void LogEvent(const varnet::InGameEvent& event) override { sdk_->Call("sendCLEvent", {event.Name, event.Body}); }
};

}  // namespace

void ConnectAndroid(VarnetGamesSdk& sdk, std::shared_ptr<ForeignWorld> phone) {
    const Foreign object = phone->Create("com.varnet.plugin.api.VtPluginSdk");
    const auto activity = As<Foreign>(phone->StaticField("HostActivityProvider", "currentActivity"));
    object->Call("init", {activity->Call("getApplicationContext")});

    const auto access = std::make_shared<AndroidAccessApi>(phone, object);
    sdk.AccessApi = access;
    sdk.ProfilesApi = std::make_shared<AndroidProfilesApi>(object);
    sdk.BlobStoreApi = std::make_shared<AndroidBlobStore>(object);
    sdk.TelemetryApi = std::make_shared<AndroidTelemetryApi>(object);
    const auto onEvent = [access](const std::string& method, const ForeignValue& text) {
        if (method != "onVtEvent") return;
        const auto event = FromJsonText<PlatformEvent>(As<std::string>(text), method);
        PostToMainThread([access, event] { access->OnEvent(event); });
    };
    object->Call("registerVarnetCallback",
                 {std::make_shared<ForeignProxy>(ForeignProxy{"com.varnet.plugin.api.VarnetPluginCallback", onEvent})});
    sdk.SdkVersion = As<std::string>(object->Call("getVtgSdkVersion"));
    LogInfo("VarnetGamesSdk initialized, version: " + sdk.SdkVersion);
}

}  // namespace game
