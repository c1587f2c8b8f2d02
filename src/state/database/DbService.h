/*
 * Declares the database service, which works on a map it does not own, and the component that sets
 * it up. Save raises the event for single keys, while SetDbState raises only OnStateReplaced.
 */
#pragma once

#include "framework/services/Modules.h"
#include "state/database/IDbService.h"

namespace game {

class DbService : public IDbService {
  public:
    /** The service keeps its values in `database`. */
    explicit DbService(State& database) : database_(database) {}

    // A fresh event drops the subscriptions to single keys. Those to OnStateReplaced stay.
    void ClearAllListeners() override { onDbValueUpdated_ = {}; }
    Connection RegisterListener(DbValueUpdatedEvent callback) override {
        return onDbValueUpdated_.Subscribe(std::move(callback));
    }
    Connection RegisterListenerWithFilter(const std::string& regexPattern, DbValueUpdatedEvent callback) override;
    std::vector<std::string> FilterKeys(const std::string& pattern) const override;

    void SetDbState(State state) override;
    const State& GetDbState() const override { return database_; }
    bool Exists(const std::string& key) const override { return database_.Contains(key); }
    void Save(const std::string& key, const std::string& value) override;
    void Delete(const std::string& key) override { database_.Remove(key); }
    void Clear() override { database_.Clear(); }

  protected:
    // Points into the map, so the result must not be kept across a change.
    const std::string* Find(const std::string& key) const override { return database_.Find(key); }

  private:
    // A reference, not a copy: the map has to outlive the service.
    State& database_;
    Event<const std::string&, const std::string&, const std::string&> onDbValueUpdated_;
};

/** Puts the content's initial state below the player's own, which is loaded already. */
class DbServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
