#pragma once

#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "framework/Game.h"

/** What the game needs of the phone's own world, whose objects it knows by the names of their methods and fields. */
namespace game {

class ForeignObject;
struct ForeignProxy;
/** Null stands for the phone's null. */
using Foreign = std::shared_ptr<ForeignObject>;
using ForeignValue =
    std::variant<Foreign, bool, int, int64_t, std::string, std::vector<std::string>, std::shared_ptr<ForeignProxy>>;

/** An object of ours that implements an interface there. It is called on any thread. */
struct ForeignProxy {
    std::string Interface;
    std::function<void(const std::string& method, const ForeignValue& argument)> OnCall;
};

/** Whatever cannot be done there throws. */
class ForeignObject {
  public:
    virtual ~ForeignObject() = default;
    virtual ForeignValue Call(const std::string& method, std::vector<ForeignValue> arguments = {}) = 0;
    virtual ForeignValue Field(const std::string& name) = 0;
};

class ForeignWorld {
  public:
    virtual ~ForeignWorld() = default;
    virtual Foreign Create(const std::string& className) = 0;
    virtual ForeignValue StaticField(const std::string& className, const std::string& name) = 0;

    /** The phone that the game runs on, from before its start on. None on other devices. */
    static std::shared_ptr<ForeignWorld>& Phone() {
        static std::shared_ptr<ForeignWorld> phone;
        return phone;
    }
};

}  // namespace game
