#include "story/playing/InkHelper.h"

#include "framework/Debug.h"

namespace game {

namespace {
constexpr auto CHANNEL = "Ink";
}

void InkHelper::Initialize(ink::Story* story, std::string getTRNFunctionName) {
    story_ = story;
    getTRNFunctionName_ = std::move(getTRNFunctionName);
    inkListToTRN_.Clear();
}

std::string InkHelper::GetTRN(const std::string& inkListName, const std::string& inkListValue) {
    if (inkListName.empty()) return Debug::LogError("The ink list name is null or empty", CHANNEL), "";
    if (inkListValue.empty()) return Debug::LogError("The ink list value is null or empty", CHANNEL), "";
    const std::string key = inkListName + "." + inkListValue;
    if (const std::string* const trn = inkListToTRN_.Find(key)) return *trn;
    try {
        if (!story_) throw std::runtime_error("No story is running");
        ink::List item = story_->MakeList(inkListName);
        item.Add(inkListValue);
        const ink::Value trn = story_->Call(getTRNFunctionName_, {std::move(item)});
        if (trn.Is(ink::Value::Type::Nothing)) throw std::runtime_error("The story does not know it");
        inkListToTRN_.Set(key, trn.ToText());
        return trn.ToText();
    } catch (const std::exception& error) {
        Debug::LogException("Could not get the TRN for '" + key + "' from Ink Helper", CHANNEL, error);
        return "";
    }
}

std::string InkHelper::GetListValueFromTRN(const std::string& inkListName, const std::string& trn) {
    if (trn.empty()) return Debug::LogError("The trn is null or empty", CHANNEL), "";
    if (story_ && story_->HasList(inkListName)) {
        for (const auto& item : story_->ItemsOf(inkListName)) {
            if (GetTRN(item) == trn) return item.Name;
        }
    }
    Debug::LogError("The list definition was not found", CHANNEL);
    return "";
}

}  // namespace game
