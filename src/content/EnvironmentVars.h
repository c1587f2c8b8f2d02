#pragma once

#include "framework/services/Modules.h"

namespace game {

/** What can be given to the game from outside when it starts. */
struct EnvironmentVars {
    static constexpr auto GLOBAL_SCENE_VAR_KEY = "sceneFile", LANGUAGE_VAR_KEY = "language",
                          VARNET_AUTO_PLAY_VAR_KEY = "VRNT_AUTOPLAY_MODE", ORIENTATION_VAR_KEY = "orientation",
                          AUTOMATION_CONFIG_VAR_KEY = "automationConfig";
};

class IEnvironmentVarSource {
  public:
    virtual ~IEnvironmentVarSource() = default;
    /** Empty when it knows nothing of the key. */
    virtual std::string GetText(const std::string& key) const = 0;
};

/** The query of a web page's address, as it is when this is made. Names are compared in any case. */
class WebEnvironmentVarsSource : public IEnvironmentVarSource {
  public:
    explicit WebEnvironmentVarsSource(std::string_view address);
    std::string GetText(const std::string& key) const override;

  private:
    OrderedMap<std::string, std::string> queryString_;
};

/** Without sources, as everywhere but on a web page, every answer is the default. */
class EnvironmentVarsService {
  public:
    /** False when it is there already. */
    bool AddSource(std::shared_ptr<IEnvironmentVarSource> source);

    /** From the first source that has it: a text, a bool ("true" or "false") or an enumeration (name or number). */
    template <class T>
    T GetVar(const std::string& key, T defaultValue) const {
        for (const auto& source : sources_) {
            const std::string text = source->GetText(key);
            if (text.empty()) continue;
            if (const auto value = ConvertTo<T>(text)) return *value;
            LogFailure(key);
        }
        return defaultValue;
    }

  private:
    template <class T>
    static std::optional<T> ConvertTo(const std::string& text) {
        if constexpr (std::is_enum_v<T>) {
            return EnumFromName<T>(text);
        } else if constexpr (std::is_same_v<T, bool>) {
            return ParseBool(text);
        } else {
            return text;
        }
    }
    static std::optional<bool> ParseBool(const std::string& text);
    static void LogFailure(const std::string& key);

    std::vector<std::shared_ptr<IEnvironmentVarSource>> sources_;
};

class EnvironmentVarsServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
};

}  // namespace game
