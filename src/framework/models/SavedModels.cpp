#include "framework/models/SavedModels.h"

#include <algorithm>

namespace game {
namespace {

std::vector<std::unique_ptr<SavedModel>>& Models() {
    static std::vector<std::unique_ptr<SavedModel>> models;
    return models;
}

}  // namespace

const std::vector<std::unique_ptr<SavedModel>>& SavedModel::All() { return Models(); }

bool SavedModel::Register(std::unique_ptr<SavedModel> model) {
    auto& models = Models();
    const auto place = std::find_if(models.begin(), models.end(),
                                    [&](const auto& other) { return other->FileName > model->FileName; });
    models.insert(place, std::move(model));
    return true;
}

}  // namespace game
