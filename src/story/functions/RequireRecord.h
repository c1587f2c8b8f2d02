#pragma once

#include "content/data/DataManager.h"

namespace game {

/** The record itself, never another one in its place: for what is saved afterwards. Throws when there is none. */
template <IData T>
std::shared_ptr<T> RequireRecord(const std::string& trn) {
    const auto data = Locator::Get<IDataManager>();
    if (!data->ContainsTRN<T>(trn)) throw std::runtime_error("There is nothing with the trn '" + trn + "'.");
    return data->GetByTRN<T>(trn);
}

}  // namespace game
