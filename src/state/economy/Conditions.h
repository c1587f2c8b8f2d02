#pragma once

#include "state/database/IDbService.h"
#include "state/economy/Rewards.h"

namespace game {

struct ConditionConstants {
    static constexpr auto GREATER_THAN_OR_EQUAL = ">=", LESS_THAN_OR_EQUAL = "<=", GREATER_THAN = ">", LESS_THAN = "<",
                          EQUAL = "==";
};

/**
 * How much of the condition holds for the database's text: 1 when it is met, otherwise less, for numbers in proportion.
 * A text that is not of the target's kind, and an operator that does not fit it, are logged and count as 0.
 */
float GetConditionProgress(const Condition& condition, const std::string& currentValue);

class RuntimeCondition : public std::enable_shared_from_this<RuntimeCondition> {
  public:
    RuntimeCondition(const Condition& data, std::shared_ptr<IDbService> dbService,
                     std::function<void()> onConditionCompleted);

    const Condition Data;

    /** Looks at the database for the first time; may complete at once. */
    void Init() { Refresh(); }
    float Progress() const { return progress_; }
    bool IsCompleted() const { return isCompleted_; }

  private:
    void Refresh();

    const std::shared_ptr<IDbService> dbService_;
    const std::function<void()> onConditionCompleted_;
    float progress_ = 0;
    bool isCompleted_ = false;
    Connection listening_;
};

}  // namespace game
