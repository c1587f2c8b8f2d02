#pragma once

#include <unordered_map>

#include "avatar/model/Avatar.h"

namespace game {

/**
 * What can be worn together, on an avatar's record: a piece takes the place of others, which come back when it goes,
 * painted as they were, and some slots are never left empty. An emptied slot keeps its entry and its paint. A paint
 * that was chosen for a slot stays when another piece is tried; until then, each comes in its own colour, or else in
 * the first that is offered there. Underwear does not come back. Pieces that the catalogue lacks are worn like others.
 */
class Wardrobe {
  public:
    explicit Wardrobe(Avatar& avatar) : avatar_(avatar) {}

    /** Nothing happens when the piece is worn already, or the catalogue lacks its slot. */
    void PutOn(const Equipment& piece);
    /** Puts the pieces on together, with their paints and the body's own skin. Emptied slots lose their entries. */
    void PutOn(Equipments equipments);
    /** Removes entries of empty slots, whose colours are remembered, and what does not fit this avatar. */
    void TidyUp() { TidyUp(avatar_.Equipments); }
    void TakeOff(const std::string& slotTRN);
    void TakeOffGarments(const Texts& slotExceptions);
    /** Puts the outfit on, and takes off the garments that are no part of it. */
    void ChangeInto(const Equipments& outfit);
    /** Empty for nothing. */
    const std::string& WornIn(const std::string& slotTRN) const;

  private:
    void PutOn(const std::string& slotTRN, const std::string& pieceTRN);
    void TidyUp(Equipments& equipments);
    void Set(const std::string& slotTRN, const std::string& pieceTRN);
    void BringBack(const Texts& freedSlots, Texts blockedSlots);
    void FillRequired(const std::string& slotTRN);

    Avatar& avatar_;
    /** What was last worn in each slot. */
    std::unordered_map<std::string, EquipmentData> lastWorn_;
};

}  // namespace game
