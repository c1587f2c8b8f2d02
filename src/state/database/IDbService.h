#pragma once

#include "engine/core/Event.h"
#include "engine/core/Format.h"
#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game {

/**
 * Small facts by key, in the content's initial state with the player's own over it: what is owned, what was achieved,
 * and whatever a story wants to remember. All values are texts. Kept at every save point.
 */
class IDbService {
  public:
    using State = OrderedMap<std::string, std::string>;
    /** `oldValue` is empty for a new key. */
    using DbValueUpdatedEvent =
        std::function<void(const std::string& key, const std::string& oldValue, const std::string& newValue)>;

    virtual ~IDbService() = default;
    /** Raised by SetDbState: whoever keeps a value has to read it again. */
    Event<> OnStateReplaced;

    virtual void ClearAllListeners() = 0;
    /** Hears of every Save, also of the same value; may save itself. */
    [[nodiscard]] virtual Connection RegisterListener(DbValueUpdatedEvent callback) = 0;
    /** Hears only of keys in which the regular expression is found. */
    [[nodiscard]] virtual Connection RegisterListenerWithFilter(const std::string& regexPattern,
                                                                DbValueUpdatedEvent callback) = 0;
    /** The keys in which the regular expression is found, in their order. */
    virtual std::vector<std::string> FilterKeys(const std::string& pattern) const = 0;

    /** This, Delete and Clear call no listener. */
    virtual void SetDbState(State state) = 0;
    virtual const State& GetDbState() const = 0;
    virtual bool Exists(const std::string& key) const = 0;
    virtual void Save(const std::string& key, const std::string& value) = 0;
    virtual void Delete(const std::string& key) = 0;
    virtual void Clear() = 0;

    /** A bool, int, float or std::string. The default when the key is absent or its value is of another kind. */
    template <class T>
    T Load(const std::string& key, T defaultValue = {}) const {
        const std::string* const text = Find(key);
        if (!text) {
            LogMissing(key, ToText(defaultValue));
            return defaultValue;
        }
        T value{};
        if (Parse(*text, value)) return value;
        LogMismatch(key, *text, ToText(defaultValue));
        return defaultValue;
    }

    /** Whether the text stands for a value of this kind. "true" and "false" in any case. */
    static bool Parse(const std::string& text, bool& value);
    static bool Parse(const std::string& text, int& value);
    static bool Parse(const std::string& text, int64_t& value);
    static bool Parse(const std::string& text, float& value);
    static bool Parse(const std::string& text, std::string& value);

  protected:
    /** None when the key is absent. */
    virtual const std::string* Find(const std::string& key) const = 0;

  private:
    static void LogMissing(const std::string& key, const std::string& defaultValue);
    static void LogMismatch(const std::string& key, const std::string& text, const std::string& defaultValue);
};

/** The content's initial state, in the locator: `Locator::Get<InitialDb>()`. */
struct InitialDb {
    IDbService::State State;
};

}  // namespace game
