#pragma once

#include "avatar/model/FindRecord.h"
#include "avatar/model/Paint.h"

namespace game {

/**
 * What a list of tags asks for. Some tags stand for a body type, and are a question of their own: an element needs one
 * of the included tags of each kind, if there are any, and none of the excluded ones. Excluded body types mean nothing.
 */
class TagFilter {
  public:
    TagFilter(const Texts& includeTags, const Texts& excludeTags);

    bool Passes(const Texts& tags) const;
    template <class Element>
    requires requires(const Element& element) { element.Tags; }
    bool Passes(const Element& element) const { return Passes(element.Tags); }

  private:
    Texts included_, includedBodies_, excluded_;
};

struct TaggableExtensions {
    template <class Element>
    static bool PassTagValidation(const Element& element, const Texts& includeTags, const Texts& excludeTags) {
        return TagFilter(includeTags, excludeTags).Passes(element);
    }
    template <class Element>
    static OrderedMap<std::string, std::shared_ptr<Element>> FilterByTags(
        const OrderedMap<std::string, std::shared_ptr<Element>>& dictionaryToFilter, const Texts& includeTags,
        const Texts& excludeTags) {
        const TagFilter filter(includeTags, excludeTags);
        OrderedMap<std::string, std::shared_ptr<Element>> passed;
        for (const auto& [trn, element] : dictionaryToFilter) {
            if (filter.Passes(*element)) passed.Set(trn, element);
        }
        return passed;
    }
};

/** Whether the list holds the text. */
bool Contains(const Texts& texts, std::string_view text);
bool ShareOne(const Texts& a, const Texts& b);

}  // namespace game
