#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace ink {

struct ListItem {
    std::string Family;
    std::string Name;
    int Number = 0;

    std::string FullName() const { return Family + "." + Name; }
};

// The LIST lines of a story: families of numbered items.
//
// Items are known by their place in printing order (number, then name of the family), so that a sorted row of places is
// a list value ready to print, its first item the smallest and its last the largest.
class ListFamilies {
  public:
    struct Family {
        std::string Name;
        std::vector<uint32_t> Items;  // in the order of the LIST line
    };

    // Takes every item of a story, each family's in the order of its LIST line. Of two with one name the first counts.
    ListFamilies(std::vector<std::string> families, std::vector<ListItem> items);

    const ListItem& Item(uint32_t item) const { return items_[item]; }
    const Family& At(uint32_t family) const { return families_[family]; }
    uint32_t FamilyOf(uint32_t item) const { return familyOfItem_[item]; }

    std::optional<uint32_t> FindFamily(std::string_view name) const;
    std::optional<uint32_t> FindItem(uint32_t family, std::string_view name) const;
    std::optional<uint32_t> FindNumber(uint32_t family, int number) const;

  private:
    std::vector<Family> families_;
    std::vector<ListItem> items_;
    std::vector<uint32_t> familyOfItem_;
    std::unordered_map<std::string, uint32_t> familiesByName_;
    std::unordered_map<std::string, uint32_t> itemsByName_;  // full names
    std::map<std::pair<uint32_t, int>, uint32_t> itemsByNumber_;
};

// A set of items, possibly of several families. It knows the families of its items; an empty one remembers those that
// it was made with.
class List {
  public:
    using Families = std::shared_ptr<const ListFamilies>;

    List() = default;
    // An empty value of one family.
    List(Families families, uint32_t family) : families_(std::move(families)), known_{family} {}

    bool IsEmpty() const { return items_.empty(); }
    size_t Count() const { return items_.size(); }
    // In printing order.
    std::vector<ListItem> Items() const;
    std::string ToText() const;

    // Adds an item of a family that this value knows; throws Error when there is none of that name.
    void Add(std::string_view name);
    void AddItem(uint32_t item);

    // All of `other` is here, and `other` is not empty.
    bool Contains(const List& other) const;
    bool operator==(const List& other) const;

    friend List operator+(const List& a, const List& b);
    friend List operator-(const List& a, const List& b);
    friend List operator&(const List& a, const List& b);

    // Every item moved by `steps` numbers in its family; those without such a neighbour vanish.
    List Moved(int steps) const;
    List Smallest() const;
    List Largest() const;
    List Only(size_t position) const;
    List Range(int from, int to) const;
    // Every item of every family that this value knows.
    List All() const;

    // Numbers of the smallest and the largest item; the list must not be empty.
    int SmallestNumber() const { return families_->Item(items_.front()).Number; }
    int LargestNumber() const { return families_->Item(items_.back()).Number; }

    const Families& Definitions() const { return families_; }
    std::vector<uint32_t> KnownFamilies() const;
    // Makes an empty value remember these families too.
    void Remember(const Families& families, const std::vector<uint32_t>& known);

  private:
    List WithItems(std::vector<uint32_t> items) const;

    Families families_;
    std::vector<uint32_t> items_;  // sorted
    std::vector<uint32_t> known_;  // sorted; read only while there are no items
};

}  // namespace ink
