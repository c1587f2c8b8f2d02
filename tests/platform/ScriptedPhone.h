#pragma once

#include <map>
#include <thread>

#include "platform/android/ForeignObject.h"

/** An object of the phone as a test wants it. What it was not given, it does not have. */
class ScriptedObject : public game::ForeignObject {
  public:
    using Method = std::function<game::ForeignValue(std::vector<game::ForeignValue>& arguments)>;

    std::map<std::string, game::ForeignValue> Fields;
    std::map<std::string, Method> Methods;

    game::ForeignValue Call(const std::string& method, std::vector<game::ForeignValue> arguments) override {
        return Methods.at(method)(arguments);
    }
    game::ForeignValue Field(const std::string& name) override { return Fields.at(name); }

    static game::Foreign With(std::map<std::string, game::ForeignValue> fields) {
        const auto object = std::make_shared<ScriptedObject>();
        object->Fields = std::move(fields);
        return object;
    }
    static game::Foreign List(std::vector<game::ForeignValue> elements) {
        const auto list = std::make_shared<ScriptedObject>();
        list->Methods["size"] = [elements](auto&) { return static_cast<int>(elements.size()); };
        list->Methods["get"] = [elements](auto& arguments) { return elements.at(std::get<int>(arguments.at(0))); };
        return list;
    }
    /** What the platform answers when all went well. */
    static game::Foreign Success(game::ForeignValue data) {
        return With({{"error", game::Foreign()}, {"data", std::move(data)}});
    }
    static game::Foreign Failure(int code, const std::string& message) {
        return With({{"error", With({{"code", code}, {"message", message}})}, {"data", game::Foreign()}});
    }
};

/** The phone's side of the games platform: answers on a thread of its own, as the real one does. */
class ScriptedPhone : public game::ForeignWorld {
  public:
    ScriptedPhone() {
        const auto activity = std::make_shared<ScriptedObject>();
        activity->Methods["getApplicationContext"] = [](auto&) { return game::Foreign(); };
        activity_ = activity;
        Sdk->Methods["init"] = [](auto&) { return game::Foreign(); };
        Sdk->Methods["getVtgSdkVersion"] = [](auto&) { return std::string("7.1"); };
        Sdk->Methods["getVtgSymbolicationId"] = [](auto&) { return std::string("s1"); };
        Sdk->Methods["registerVarnetCallback"] = [this](auto& arguments) {
            events_ = std::get<std::shared_ptr<game::ForeignProxy>>(arguments.at(0));
            return game::Foreign();
        };
        Sdk->Methods["getCrashReporterConfig"] = [](auto&) {
            return ScriptedObject::With({{"projectId", std::string("trains")},
                                         {"playerId", std::string("p1")},
                                         {"applicationId", std::string("stations")},
                                         {"applicationVersion", std::string("1.2")},
                                         {"applicationBuildVersion", std::string("34")},
                                         {"deviceModel", std::string("brick")},
                                         {"deviceOSVersion", std::string("9")},
                                         {"applicationIsInForeground", true}});
        };
        Sdk->Methods["registerCrashReporterConfigChangeListener"] = [this](auto& arguments) {
            ConfigChanged = std::get<std::shared_ptr<game::ForeignProxy>>(arguments.at(0));
            return game::Foreign();
        };
    }
    game::Foreign Create(const std::string&) override { return Sdk; }
    game::ForeignValue StaticField(const std::string&, const std::string&) override { return activity_; }

    /** The answer to a method that takes a callback as its last argument. */
    void Answer(const std::string& method, ScriptedObject::Method answer) {
        Sdk->Methods[method] = [answer](auto& arguments) {
            const auto callback = std::get<std::shared_ptr<game::ForeignProxy>>(arguments.back());
            std::thread([callback, result = answer(arguments)] { callback->OnCall("onResult", result); }).join();
            return game::Foreign();
        };
    }
    void Raise(const std::string& event, const std::string& method = "onVtEvent") {
        std::thread([&] { events_->OnCall(method, event); }).join();
    }

    const std::shared_ptr<ScriptedObject> Sdk = std::make_shared<ScriptedObject>();
    std::shared_ptr<game::ForeignProxy> ConfigChanged;

  private:
    game::Foreign activity_;
    std::shared_ptr<game::ForeignProxy> events_;
};
