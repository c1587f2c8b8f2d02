#include "devtools/menu/OptionList.h"

namespace game {

REGISTER_COMPONENT(OptionList)
REGISTER_COMPONENT(LongDropdown)

void LongDropdown::Choose() {
    auto* const list = Object().GetInParents<OptionList>();
    if (list && IsUsable()) list->Open(*this);
}

void OptionList::OnCreate() {
    connections_ += closeButton->Clicked.Subscribe([this] { Close(); });
    connections_ += scroll->Scrolled.Subscribe([this](Vec2) { ShowRows(); });
}

void OptionList::Open(Dropdown& dropdown) {
    dropdown_ = &dropdown;
    panel->SetActive(true);
    Layout::RebuildChanged();
    const float window = Element::On(scroll->Object())->Height();
    // A quick finger moves the list by more than a row in a frame.
    while (rows_.empty() || static_cast<float>(rows_.size()) * rowHeight_ < window + 2 * rowHeight_) {
        SceneObject* const made = Instantiate(row, &scroll->Content->Object());
        const int place = static_cast<int>(rows_.size());
        rows_.push_back({made->Get<Button>(), made->GetInChildren<Label>()});
        rowHeight_ = Element::On(*made)->Height();
        connections_ += rows_.back().Button->Clicked.Subscribe([this, place] { Choose(rows_[place].Index); });
    }
    const int count = static_cast<int>(dropdown.Options->size());
    const float height = static_cast<float>(count) * rowHeight_;
    scroll->Content->Size = {scroll->Content->Size->X, height};
    // Scrolls so that the chosen option is in the middle.
    const float above = (static_cast<float>(*dropdown.Value) + 0.5f) * rowHeight_ - window / 2;
    const float range = scroll->Range().Y;
    scroll->SetNormalizedPosition({0, range > 0 ? 1 - std::clamp(above / range, 0.0f, 1.0f) : 1});
    for (auto& each : rows_) each.Index = -1;
    ShowRows();
    if (count > 0) rows_[*dropdown.Value % rows_.size()].Button->Select();
}

void OptionList::Close() {
    panel->SetActive(false);
    if (dropdown_) dropdown_->Select();
    dropdown_ = {};
}

void OptionList::ShowRows() {
    if (!dropdown_) return;
    const auto& options = *dropdown_->Options;
    const int count = static_cast<int>(options.size()), room = static_cast<int>(rows_.size());
    const float hidden = scroll->Range().Y * (1 - scroll->NormalizedPosition().Y);
    const int first = std::clamp(static_cast<int>(hidden / rowHeight_) - 1, 0, std::max(0, count - room));
    for (int index = first; index < first + room; ++index) {
        Row& each = rows_[index % room];
        if (each.Index == index) continue;
        each.Index = index;
        each.Button->Object().SetActive(index < count);
        if (index >= count) continue;
        Element::On(each.Button->Object())->Position = {0, -static_cast<float>(index) * rowHeight_};
        each.Label->Text = options[index];
        each.Label->Bold = index == *dropdown_->Value;
    }
}

void OptionList::Choose(int index) {
    const Ref<Dropdown> dropdown = dropdown_;
    Close();
    if (dropdown) dropdown->Value = index;
}

}  // namespace game
