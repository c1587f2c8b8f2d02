#pragma once

#include <exception>
#include <string>

#include "framework/Game.h"

namespace game::varnet {

/** What a report of an unexpected end tells, for those who are to find its reason. Any thread. */
class CrashReportingApi {
  public:
    virtual ~CrashReportingApi() = default;
    /** Notes what has just happened, for a report that may follow. */
    virtual void LeaveBreadcrumb(const std::string& /* breadcrumb */) {}
    /** Reports an error after which the game goes on, or ends in order. */
    virtual void LogHandledException(const std::exception&) {}
    virtual void AddAttribute(const std::string& /* key */, const std::string& /* value */) {}
};

}  // namespace game::varnet
