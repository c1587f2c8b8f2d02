/*
 * Gives an avatar a random look within what an offer allows. RandomizeAvatar first tries a seed, a
 * prepared look that PickSeed chooses and the offer's filters trim; without a fresh one, Mix rolls
 * slot by slot and leaves alone what SlotsToKeep names. RandomizeNotCompatibleSlots replaces only
 * pieces that do not fit the body, and sets them aside so that a later call can bring them back.
 * The used seeds and the last body type outlive a call, which keeps looks from repeating too soon.
 * GetSortedAvatarElements stands apart and only orders elements.
 */
#include "avatar/AvatarRandomizer.h"

#include <algorithm>

#include "avatar/IAvatarElementStateService.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/Paints.h"
#include "engine/core/Random.h"

namespace game {

namespace {

constexpr auto CHANNEL = "AvatarEquipment";
/** One look of so many may have what seldom comes together. */
constexpr size_t SELDOM = 12;

// Both ends belong to the range: a count of 5 gives 0 to 4. The count must not be zero, so callers
// check for empty lists first.
int PickIndex(size_t count) { return Random::Between(0, static_cast<int>(count) - 1); }

/** One of the paints that pass the filter; empty when none does. */
std::string PickPaint(const Texts& paints, const std::string& painter, const TagFilter& filter) {
    if (painter.empty()) return {};
    Texts fitting;
    for (const auto& [trn, paint] : PaintUtils::GetPaintsFromTRN(paints, painter)) {
        if (filter.Passes(paint.Tags())) fitting.push_back(trn);
    }
    return fitting.empty() ? std::string() : fitting[PickIndex(fitting.size())];
}

Texts Joined(Texts a, const Texts& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

Texts Shuffled(Texts texts) {
    // Swaps from the back: with 4 texts, places 3, 2 and 1 each trade with a random place at or
    // before them, so any order can come up.
    for (size_t i = texts.size(); i > 1; --i) std::swap(texts[i - 1], texts[PickIndex(i)]);
    return texts;
}

}  // namespace

// ---- Looks that were prepared

std::pair<const AvatarSeed*, bool> AvatarRandomizer::PickSeed(const std::string& bodyTypeTRN,
                                                              const Texts& includeSeeds) {
    const std::vector<AvatarSeed>* seeds = nullptr;
    for (const auto& id : includeSeeds) {
        const auto* const lists = config_->DynamicSeeds.Find(id);
        if (!lists) {
            Debug::LogWarning("Failed to get seeds for id " + id, CHANNEL);
            continue;
        }
        // The first list that names the body type wins, across all ids; after that, further ids
        // can only cause a warning. The body type's own seeds serve when no id gave a list.
        for (const auto& list : *lists) {
            if (!seeds && Contains(list.BodyTypes, bodyTypeTRN)) seeds = &list.Seeds;
        }
        if (!seeds) Debug::LogWarning("Failed to get a seed for body type " + bodyTypeTRN + " with id " + id, CHANNEL);
    }
    if (!seeds) seeds = config_->SeedsPerBodyType.Find(bodyTypeTRN);
    // Used seeds are remembered by index, which means nothing in another body's list, so a new
    // body type empties them. The exchange stores the new type and returns the old one for the
    // comparison.
    if (std::exchange(lastBodyTypeTRN_, bodyTypeTRN) != bodyTypeTRN) config_->SeedsUsed.clear();
    if (!seeds || seeds->empty()) return {};

    const auto states = Locator::Get<IAvatarElementStateService>();
    const auto isForSale = [&states](const auto& worn) {
        const auto piece = FindRecord<Equipment>(worn.second.EquipmentTRN);
        return piece && states->GetStateOfAvatarElement(*piece) == AvatarElementState::Purchasable;
    };
    std::vector<int>& used = config_->SeedsUsed;
    std::vector<int> free, unused;
    for (int i = 0; i < static_cast<int>(seeds->size()); ++i) {
        // One piece still to be bought rules out the whole seed.
        if (std::ranges::any_of((*seeds)[i].Equipments, isForSale)) continue;
        free.push_back(i);
        if (std::ranges::find(used, i) == used.end()) unused.push_back(i);
    }
    if (free.empty()) return {};
    if (unused.empty()) {
        // In chaos mode a used seed is returned with false, which makes RandomizeAvatar mix the
        // slots on top of it.
        if (config_->EnableChaosMode) return {&(*seeds)[free[PickIndex(free.size())]], false};
        // Otherwise a new round begins: with 3 free seeds, three calls give three different looks,
        // and the fourth may give any of them.
        used.clear();
        unused = free;
    }
    used.push_back(unused[PickIndex(unused.size())]);
    return {&(*seeds)[used.back()], true};
}

Task<> AvatarRandomizer::RandomizeAvatar(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer, RandomizeGarmentMode mode,
                                         CancellationToken token) {
    const auto body = avatar->BodyType();
    AvatarExtensions::RemoveInvalidSlots(body->TRN, avatar->Data().Equipments);
    // Who offers only hair wants nobody to leave as somebody else.
    const bool isBodyOffered = TagFilter(offer.IncludeEquipmentTags, offer.ExcludeEquipmentTags).Passes(*body);
    // Seeds that the offer names count even if its filter rejects the body; the body type's own
    // seeds do not.
    const bool hasSeeds =
        (isBodyOffered && config_->SeedsPerBodyType.Contains(body->TRN)) || !offer.IncludeSeeds.empty();
    const bool mayUseSeeds = hasSeeds && mode != RandomizeGarmentMode::OnlyNonGarments && !offer.IsInAvatarEditorMode;
    // What replaces the prepared looks changes as much as they do.
    if (mayUseSeeds) mode = RandomizeGarmentMode::All;
    const auto [seed, isNew] =
        mayUseSeeds ? PickSeed(body->TRN, offer.IncludeSeeds) : std::pair<const AvatarSeed*, bool>();
    if (seed) {
        // A copy, because the trimming below must not alter the seed in the configuration.
        AvatarSeed look = *seed;
        for (const auto& slot : config_->EquipmentSlotsToExclude) look.Equipments.Remove(slot);
        const ElementFilters filters = FiltersFor(offer, *body);
        // Walks a second copy, as entries are removed from the look on the way. The slot is judged
        // rather than the seed's piece: it is dropped when the offer has nothing for it.
        for (const auto& [trn, worn] : Equipments(look.Equipments)) {
            const auto slot = FindRecord<EquipmentSlot>(trn);
            if (slot && filters.EquipmentsFor(*slot, offer.AvailableEquipments, *body).IsEmpty())
                look.Equipments.Remove(trn);
        }
        const TagFilter offered(filters.IncludeTags, filters.ExcludeTags);
        const auto skin = FindRecord<TexturesFloatParametersPaint>(look.SkinColorTRN);
        if (skin && !offered.Passes(*skin)) look.SkinColorTRN.clear();
        for (const auto& [type, painter] : avatar->Data().ActivePainters) {
            const auto paint = FindRecord<FloatParametersPaint>(painter.PaintTRN);
            // If the offer does not cover the paint worn now, the present painter takes the place
            // of the seed's and so stays as it is.
            if (paint && !offered.Passes(*paint)) look.ActivePainters.Set(type, painter);
        }
        const Task<> dressing = avatar->EquipAvatarSeed(look, token);
        // A new seed is the finished look and is waited for; after a used one, Mix follows at
        // once.
        if (isNew) co_await dressing;
    }
    // A used look is only mixed anew: what the dice leave alone, such as its hat, stays.
    if (!isNew) co_await Mix(avatar, offer, SlotsToKeep(avatar->Data(), *body, mode), token);
    if (!token.IsCancelled()) OnRandomize.Notify();
}

// ---- Piece by piece

Texts AvatarRandomizer::SlotsToKeep(const Avatar& avatar, const BodyType& body, RandomizeGarmentMode mode) const {
    Texts kept;
    for (const auto& trn : body.EquipmentSlotsTRN) {
        const auto slot = FindRecord<EquipmentSlot>(trn);
        if (!slot) {
            Debug::LogWarning("Failed to get equipment slot with trn " + trn, CHANNEL);
            continue;
        }
        const auto* const worn = avatar.Equipments.Find(trn);
        const auto piece = worn ? FindRecord<Equipment>(worn->EquipmentTRN) : nullptr;
        const auto& set = avatar.CurrentEquipmentSet;
        const bool holdsSets = !slot->EquipmentSetsTRN.empty();
        // A slot that holds sets is judged by the tags of the set worn now, any other slot by
        // those of its piece.
        const Texts tags = holdsSets ? (set ? set->Tags : Texts()) : piece ? piece->Tags : Texts();
        // A slot that holds sets never counts as empty. OnlyNonGarments leaves empty slots bare,
        // whereas OnlyGarments may fill an empty garment slot.
        const bool isEmpty = !holdsSets && (!worn || worn->EquipmentTRN.empty());
        const bool isOther = mode == RandomizeGarmentMode::OnlyGarments      ? !slot->IsGarmentSlot
                             : mode == RandomizeGarmentMode::OnlyNonGarments ? slot->IsGarmentSlot || isEmpty
                                                                             : false;
        // A piece with the default tag pins its slot, even if the slot may be randomized.
        if (isOther || !slot->IsRandomizable || (!isEmpty && Contains(tags, config_->TagForDefaultEquipment))) {
            kept.push_back(trn);
        }
    }
    return kept;
}

ElementFilters AvatarRandomizer::FiltersFor(const Offer& offer, const BodyType& body) const {
    // Exclusions add up from the offer, the configuration and the body; inclusions come from the
    // offer alone.
    return {offer.IncludeEquipmentTags,
            Joined(Joined(offer.ExcludeEquipmentTags, config_->TagsToExclude), body.ExcludeBodyTypeTags), true};
}

Task<> AvatarRandomizer::Mix(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer, Texts slotsToKeep,
                             CancellationToken token) {
    const auto body = avatar->BodyType();
    const ElementFilters filters = FiltersFor(offer, *body);
    const TagFilter paintFilter(filters.IncludeTags, filters.ExcludeTags);

    Equipments look;
    // Gives the first tag of the piece that is listed as seldom together, or an empty text if it
    // has none or there is no piece.
    const auto seldomTag = [&config = *config_](const std::shared_ptr<const Equipment>& piece) {
        for (const auto& tag : piece ? piece->Tags : Texts()) {
            if (Contains(config.SeldomTogether, tag)) return tag;
        }
        return std::string();
    };
    std::string met;  // the tag that keeps the others away
    for (const auto& [slot, worn] : avatar->Data().Equipments) {
        // Kept slots are read before anything is chosen, so a seldom tag on what stays already
        // limits the new pieces.
        if (met.empty() && Contains(slotsToKeep, slot)) met = seldomTag(FindRecord<Equipment>(worn.EquipmentTRN));
    }
    // Rolled once for the whole look, not for each piece: true for index 0 out of 0 to 11.
    const bool mayMeet = PickIndex(SELDOM) == 0;
    OrderedMap<std::string, std::shared_ptr<EquipmentSet>> sets;
    // Each choice narrows the later ones, through the seldom tag and the slots it must not clear;
    // a fixed order would favour the same slots every time.
    for (const auto& trn : Shuffled(body->EquipmentSlotsTRN)) {
        const auto slot = FindRecord<EquipmentSlot>(trn);
        if (!slot || Contains(slotsToKeep, trn)) continue;
        if (!slot->EquipmentSetsTRN.empty()) {
            // Sets are only collected here; one of them is put on at the end, after the single
            // pieces.
            sets = filters.SetsFor(*slot, offer.AvailableEquipments);
            continue;
        }
        std::vector<std::shared_ptr<const Equipment>> pieces;
        for (const auto& [piece, record] : filters.EquipmentsFor(*slot, offer.AvailableEquipments, *body)) {
            const std::string tag = seldomTag(record);
            // Once tag A is met, a piece with seldom tag B is left out, while pieces with A or
            // without such a tag remain.
            if (mayMeet || met.empty() || tag.empty() || tag == met) pieces.push_back(record);
        }
        // A piece must not take off what was chosen already.
        if (pieces.empty() || ShareOne(slot->EquipmentSlotsTRNToUnequip, slotsToKeep)) continue;
        const auto& piece = pieces[PickIndex(pieces.size())];
        look.Set(trn, {piece->TRN, PickPaint(slot->SlotPaintsTRN, slot->Painter, paintFilter)});
        if (met.empty()) met = seldomTag(piece);
        // From here on the slot counts as kept, so a later slot that would clear it is passed
        // over.
        slotsToKeep.push_back(trn);
    }
    Avatar& data = avatar->Data();
    const auto states = Locator::Get<IAvatarElementStateService>();
    const std::string skin = PickPaint(body->SkinPaintsTRN, body->Painter, paintFilter);
    if (!skin.empty()) {
        data.SkinColorTRN = skin;
        // Some skins bring colours of their own for hair or brows.
        if (const auto paint = FindRecord<TexturesFloatParametersPaint>(skin)) {
            for (const auto& [slot, colour] : paint->OverrideEquipmentSlotPaint) {
                // Both are recoloured, since a slot that keeps its piece is missing from the new
                // look.
                for (Equipments* const worn : {&look, &data.Equipments}) {
                    if (EquipmentData* const piece = worn->Find(slot)) piece->PaintTRN = colour;
                }
            }
        }
    }
    for (auto& [type, painter] : data.ActivePainters) {
        const auto current = FindRecord<FloatParametersPaint>(painter.PaintTRN);
        // A painter with a default paint stays as it is, and default paints are not offered to the
        // others either.
        if (!current || Contains(current->Tags, config_->TagForDefaultEquipment)) continue;
        Texts others;
        for (const auto& [trn, paint] : Locator::Get<IDataManager>()->GetByType<FloatParametersPaint>()) {
            if (paint->PainterType == current->PainterType && !Contains(paint->Tags, config_->TagForDefaultEquipment) &&
                paintFilter.Passes(*paint) &&
                states->GetStateOfAvatarElement(*paint) != AvatarElementState::Purchasable) {
                others.push_back(trn);
            }
        }
        // The present paint can be among the candidates, so a roll may leave the colour unchanged.
        if (!others.empty()) painter.PaintTRN = others[PickIndex(others.size())];
    }
    // Skin and painters may have changed even if no piece did, so the colours are then refreshed
    // on their own.
    co_await (look.IsEmpty() ? avatar->RefreshBodyColors(token) : avatar->EquipCollection(look, token));
    if (token.IsCancelled() || sets.IsEmpty()) co_return;
    co_await avatar->EquipSet(sets.EntryAt(PickIndex(sets.Count())).second, token);
}

Task<> AvatarRandomizer::RandomizeNotCompatibleSlots(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer,
                                                     Equipments equipments, CancellationToken token) {
    const auto body = avatar->BodyType();
    // An empty piece or an unknown slot counts as fitting, so neither is replaced below.
    const auto fits = [&](const std::string& slotTRN, const std::string& pieceTRN) {
        const auto slot = FindRecord<EquipmentSlot>(slotTRN);
        return pieceTRN.empty() || !slot || AvatarExtensions::Fits(*slot, {pieceTRN, {}}, *body);
    };
    for (const auto& slot : config_->EquipmentSlotsToExclude) equipments.Remove(slot);

    Equipments changed;
    auto& setAside = avatar->Data().UnequippedEquipments;
    // Runs backwards because entries are erased on the way: taking out index 2 leaves 1 and 0 in
    // place.
    for (size_t i = setAside.size(); i-- > 0;) {
        // A copy, not a reference: its parts are still needed after the entry is erased.
        const auto [slotTRN, pieceTRN, paintTRN, substitute] = setAside[i];
        if (!substitute) continue;
        const EquipmentData* const worn = equipments.Find(slotTRN);
        // Otherwise the player has chosen something else since.
        const bool isReplaced = (worn ? worn->EquipmentTRN : std::string()) == *substitute;
        // While the substitute is worn, the old piece waits until it fits and then returns. If
        // something else is worn, the entry is dropped.
        if (isReplaced && !fits(slotTRN, pieceTRN)) continue;
        setAside.erase(setAside.begin() + i);
        if (!isReplaced) continue;
        changed.Set(slotTRN, {pieceTRN, paintTRN});
        equipments.Set(slotTRN, {pieceTRN, paintTRN});
        // Whatever the returning piece excludes leaves this local list, so the loop below does not
        // look for replacements for it.
        for (const auto& other : ExcludedBy(slotTRN)) equipments.Remove(other);
    }

    const ElementFilters filters = FiltersFor(offer, *body);
    const auto pick = [&](const std::string& slotTRN) {
        const auto slot = FindRecord<EquipmentSlot>(slotTRN);
        if (!slot || !Contains(body->EquipmentSlotsTRN, slotTRN)) return std::string();
        const auto pieces = filters.EquipmentsFor(*slot, offer.AvailableEquipments, *body);
        // The first, so that the body's tile shows the same.
        if (!pieces.IsEmpty()) return pieces.EntryAt(0).first;
        const auto standIn = AvatarExtensions::GetStandIn(*slot, *body);
        return standIn ? standIn->TRN : std::string();
    };
    for (const auto& [slotTRN, worn] : equipments) {
        if (fits(slotTRN, worn.EquipmentTRN)) continue;
        const std::string other = pick(slotTRN);
        // The substitute is noted with the old piece, so that a later call can tell whether it is
        // still worn. An empty one stands for a slot left bare, which matches a slot without an
        // entry.
        setAside.push_back({slotTRN, worn.EquipmentTRN, worn.PaintTRN, other});
        // Removed here because a slot without a substitute gets no entry in the changes and would
        // keep the unfitting piece.
        avatar->Data().Equipments.Remove(slotTRN);
        if (!other.empty()) {
            changed.Set(slotTRN, {other, worn.PaintTRN});
            continue;
        }
        // A body for which there are no dresses wears a top and trousers.
        for (const auto& instead : ExcludedBy(slotTRN)) changed.Set(instead, {pick(instead), {}});
    }
    co_await (changed.IsEmpty() ? avatar->RefreshBodyColors(token) : avatar->EquipCollection(changed, token));
    if (!token.IsCancelled()) OnRandomize.Notify();
}

// ---- Order

std::vector<AvatarElement> AvatarRandomizer::GetSortedAvatarElements(std::vector<AvatarElement> elements,
                                                                     const BodyType* body) const {
    const auto states = Locator::Get<IAvatarElementStateService>();
    const auto rankOf = [&](const AvatarElement& element) {
        const AvatarElementState state = states->GetStateOfAvatarElement(element);
        const Texts& tags = std::visit([](const auto& record) -> const Texts& { return record->Tags; }, element);
        const bool isNormal = state == AvatarElementState::Normal;
        // Arrays compare from the front, and false comes before true. Normal default elements
        // lead, then normal ones with the body's tag, then other normal ones (1, 1, 0, 0),
        // purchased ones (1, 1, 1, 0) and purchasable ones (1, 1, 1, 1).
        return std::array{!(isNormal && Contains(tags, config_->TagForDefaultEquipment)),
                          !(isNormal && body && Contains(tags, body->BodyTypeTag)), !isNormal,
                          state == AvatarElementState::Purchasable};
    };
    // The sort is stable, so elements of equal rank keep the order in which they came.
    std::stable_sort(elements.begin(), elements.end(),
                     [&](const auto& a, const auto& b) { return rankOf(a) < rankOf(b); });
    return elements;
}

}  // namespace game
