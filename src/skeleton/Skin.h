#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "skeleton/Attachment.h"

namespace skeleton {

/**
 * Says which attachment a slot shows under a key, and which bones and constraints exist only while the skin is worn.
 * Skins of a skeleton file are shared and stay as they are; a skin of one's own can be changed at any time. A skeleton
 * that wears it shows changed attachments when its slots are set up again, and changed bones and constraints after
 * Skeleton::UpdateActive(). A skin fits the skeleton data that it was made for only.
 */
class Skin {
  public:
    struct Entry {
        std::string Key;
        std::shared_ptr<const skeleton::Attachment> Attachment;
    };

    explicit Skin(std::string name = {}) : Name(std::move(name)) {}

    std::string Name;
    /** Indices into the skeleton data's lists. */
    std::vector<int> Bones, Constraints;

    /** None when the skin has nothing under the key. The reference holds until the skin is changed. */
    const std::shared_ptr<const Attachment>& Find(int slot, std::string_view key) const;
    /** Replaces what was there. */
    void Set(int slot, std::string_view key, std::shared_ptr<const Attachment> attachment);
    void Remove(int slot, std::string_view key);
    /** Takes over all that the other skin has, its attachments replacing those of the same slot and key. */
    void Merge(const Skin& other);

    /** In the order in which they came. */
    std::span<const Entry> Entries(int slot) const;
    int SlotCount() const { return static_cast<int>(slots_.size()); }

  private:
    const Entry* FindEntry(int slot, std::string_view key) const;

    std::vector<std::vector<Entry>> slots_;
};

}  // namespace skeleton
