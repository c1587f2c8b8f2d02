#pragma once

#include <string>

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game::varnet {

/** What the platform's testers set for a session. */
class SessionApi {
  public:
    virtual ~SessionApi() = default;
    /** The default where nothing is set. */
    template <class T>
    T GetContext(const std::string& /* name */, T defaultValue) {
        return defaultValue;
    }
};

/** For tests of the platform itself. */
class DevelopmentApi {
  public:
    virtual ~DevelopmentApi() = default;
    virtual OrderedMap<std::string, std::string> GetTestParams() { return {}; }
    virtual void DoTestLogin(const std::string& /* email */, const std::string& /* password */) {}
    virtual std::string GetHttpLog() { return ""; }
    virtual void PublishToEventSink(const std::string& /* name */, const std::string& /* data */) {}
};

}  // namespace game::varnet
