#pragma once

#include "content/data/DataManager.h"

namespace game {

/** The catalogue's record, or none: without the substitutes that IDataManager::GetByTRN has for missing ones. */
template <IData T>
std::shared_ptr<const T> FindRecord(const std::string& trn) {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto* const record = catalogue->GetByType<T>().Find(trn);
    return record ? *record : nullptr;
}

}  // namespace game
