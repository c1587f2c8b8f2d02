#pragma once

#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/** What the platform answers when something does not work. */
struct VarnetError {
    enum Code {
        Ok = 0,
        Internal = -1,
        PlatformNotInitialized = -2,
        PlayerNotSelected = -3,
        InterruptedByPlayerSwitch = -4,
        DiskAccess = -5,
        Timeout = -6,
        Network = -7,
        ServiceUnavailable = -8,
        NotSupported = -9,
        BlobNameNotFound = -1001
    };

    int code = Internal;
    std::string message;

    /** "ErrorCommonTimeout: It took too long". Codes without a name give "UnknownErrorCode (-12)". */
    std::string ToText() const;
    static std::string NameOf(int code);
};

/** Data, or an error: the platform's calls never throw. */
template <class T>
struct VarnetResult {
    VarnetResult(T data) : Data(std::move(data)) {}
    VarnetResult(VarnetError error) : Error(std::move(error)) {}

    T Data{};
    std::optional<VarnetError> Error;
};
template <>
struct VarnetResult<void> {
    VarnetResult() = default;
    VarnetResult(VarnetError error) : Error(std::move(error)) {}

    std::optional<VarnetError> Error;
};
template <class T>
using VarnetTask = Task<VarnetResult<T>>;

}  // namespace game
