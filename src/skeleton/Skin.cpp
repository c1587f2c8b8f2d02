#include "skeleton/Skin.h"

#include <algorithm>

namespace skeleton {

namespace {

void AddMissing(std::vector<int>& list, const std::vector<int>& more) {
    for (const int item : more) {
        if (std::ranges::find(list, item) == list.end()) list.push_back(item);
    }
}

}  // namespace

std::span<const Skin::Entry> Skin::Entries(int slot) const {
    if (slot < 0 || slot >= SlotCount()) return {};
    return slots_[slot];
}

const Skin::Entry* Skin::FindEntry(int slot, std::string_view key) const {
    for (const Entry& entry : Entries(slot)) {
        if (entry.Key == key) return &entry;
    }
    return nullptr;
}

const std::shared_ptr<const Attachment>& Skin::Find(int slot, std::string_view key) const {
    static const std::shared_ptr<const skeleton::Attachment> NONE;
    const Entry* entry = FindEntry(slot, key);
    return entry ? entry->Attachment : NONE;
}

void Skin::Set(int slot, std::string_view key, std::shared_ptr<const skeleton::Attachment> attachment) {
    if (slot < 0) return;
    if (slot >= SlotCount()) slots_.resize(slot + 1);
    if (const Entry* entry = FindEntry(slot, key)) {
        slots_[slot][entry - slots_[slot].data()].Attachment = std::move(attachment);
    } else {
        slots_[slot].push_back({std::string(key), std::move(attachment)});
    }
}

void Skin::Remove(int slot, std::string_view key) {
    if (slot < SlotCount() && slot >= 0) std::erase_if(slots_[slot], [&](const Entry& e) { return e.Key == key; });
}

void Skin::Merge(const Skin& other) {
    for (int slot = 0; slot < other.SlotCount(); ++slot) {
        for (const Entry& entry : other.Entries(slot)) Set(slot, entry.Key, entry.Attachment);
    }
    AddMissing(Bones, other.Bones);
    AddMissing(Constraints, other.Constraints);
}

}  // namespace skeleton
