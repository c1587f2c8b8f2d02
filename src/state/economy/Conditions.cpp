/*
 * Works out how far a condition holds for a database text, and watches that text.
 * GetConditionProgress chooses the comparison by the JSON type of the target and parses the text
 * as the same type. RuntimeCondition calls it from Init and after each save of its key, and runs
 * its callback once, when progress first reaches 1.
 */
#include "state/economy/Conditions.h"

#include <cmath>

#include "framework/Debug.h"

namespace game {
namespace {

constexpr auto CHANNEL = "Conditions";
using Constants = ConditionConstants;

// Throws on a text of the wrong kind, so that GetConditionProgress handles this in one place for
// all types.
template <class Value>
Value ParseAs(const std::string& text) {
    Value value{};
    if (!IDbService::Parse(text, value)) throw std::invalid_argument("\"" + text + "\" is not of the target's kind");
    return value;
}

template <class Number>
float CompareNumbers(Number current, Number target, const std::string& comparison) {
    const bool wantsMore = comparison == Constants::GREATER_THAN || comparison == Constants::GREATER_THAN_OR_EQUAL;
    const bool wantsLess = comparison == Constants::LESS_THAN || comparison == Constants::LESS_THAN_OR_EQUAL;
    // Equality knows no partial progress: 9 against a target of 10 gives 0.
    if (comparison == Constants::EQUAL) return current == target;
    if (!wantsMore && !wantsLess) {
        Debug::LogError("Invalid comparison operator: " + comparison, CHANNEL);
        return 0;
    }
    const bool orEqual = comparison == Constants::GREATER_THAN_OR_EQUAL || comparison == Constants::LESS_THAN_OR_EQUAL;
    if (wantsMore ? current > target : current < target) return 1;
    if (orEqual && current == target) return 1;
    // 3 for ">= 10" gives 3 / 10 = 0.3, and 40 for "<= 10" gives 10 / 40 = 0.25.
    const float part = wantsMore ? static_cast<float>(current) / static_cast<float>(target)
                                 : static_cast<float>(target) / static_cast<float>(current);
    // The condition is not met here, so the result has to stay below 1: 5 for "> 5" gives 5 / 5,
    // which would otherwise count as met. Negative parts become 0, and so does a division by zero.
    return std::isfinite(part) ? std::clamp(part, 0.0f, std::nextafter(1.0f, 0.0f)) : 0;
}

template <class Value>
float CompareEquality(const Value& current, const Value& target, const std::string& comparison) {
    if (comparison == Constants::EQUAL) return current == target;
    Debug::LogError("The comparison operator '" + comparison + "' only works with numbers", CHANNEL);
    return 0;
}

}  // namespace

float GetConditionProgress(const Condition& condition, const std::string& currentValue) {
    const auto& target = condition.Target;
    const auto& comparison = condition.ComparisonOperator;
    try {
        // A whole target needs a whole text: "2.5" against 2 fails to parse and counts as 0.
        if (target.is_int64()) return CompareNumbers(ParseAs<int64_t>(currentValue), target.get_int64(), comparison);
        if (target.is_double()) {
            return CompareNumbers(ParseAs<float>(currentValue), static_cast<float>(target.get_double()), comparison);
        }
        if (target.is_string()) {
            return CompareEquality(currentValue, std::string(target.get_string()), comparison);
        }
        if (target.is_bool()) return CompareEquality(ParseAs<bool>(currentValue), target.get_bool(), comparison);
    } catch (const std::invalid_argument& error) {
        Debug::LogWarning("CRITICAL Warning: error occurred when trying to get progress for runtime condition",
                          "ActorSystem");
        Debug::LogWarning(std::string("Exception: ") + error.what(), "ActorSystem");
        return 0;
    }
    Debug::LogError("Invalid target data type: " + ToJson(target) + ". Expected: long/double/bool/string", CHANNEL);
    return 0;
}

RuntimeCondition::RuntimeCondition(const Condition& data, std::shared_ptr<IDbService> dbService,
                                   std::function<void()> onConditionCompleted)
    : Data(data), dbService_(std::move(dbService)), onConditionCompleted_(std::move(onConditionCompleted)) {
    // The key is compared exactly; in a regular expression its dots would match any character.
    // Only later saves arrive here, so Init has to look at the value already stored.
    listening_ = dbService_->RegisterListener([this](const std::string& key, const auto&, const auto&) {
        if (key == Data.ValueKey) Refresh();
    });
}

void RuntimeCondition::Refresh() {
    // An absent key leaves the progress as it was and spares the warning Load would log.
    if (!dbService_->Exists(Data.ValueKey)) return;
    progress_ = GetConditionProgress(Data, dbService_->Load<std::string>(Data.ValueKey));
    // Progress follows the value even after completion and may fall again, but the condition stays
    // completed and the callback does not run twice.
    if (progress_ < 1 || isCompleted_) return;
    // Set before the callback, which asks every condition of the achievement, this one included,
    // whether it is completed.
    isCompleted_ = true;
    // The callback may lead to the owner clearing its conditions. This reference keeps the object
    // alive until the callback has returned, and requires that a shared_ptr owns it.
    const auto self = shared_from_this();
    onConditionCompleted_();
}

}  // namespace game
