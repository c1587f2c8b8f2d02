#pragma once
#include <unordered_set>

#include "avatar/model/Avatar.h"

namespace game {

/** Collects the TRNs of the pictures that avatars are drawn with, in the order in which they are first met. */
class AvatarPictures {
  public:
    void AddAvatar(const Avatar& avatar);
    void AddOutfit(Avatar avatar, const Equipments& outfit);
    void AddEquipment(const Equipment& equipment);
    /** What an opening of the avatar creator shows. */
    struct Creator {
        /** None when nobody is there yet. */
        std::shared_ptr<const Avatar> InitialAvatar;
        Texts IncludeTags, ExcludeTags, IncludeSeeds;
        std::string OutfitName;
        bool IsInAvatarEditorMode = false;
    };
    /** Without `everything`, adds only what is there when the creator opens, and all colours. */
    void AddCreator(const Creator& creator, bool everything);
    void Add(const std::string& trn);

    const std::vector<std::string>& TRNs() const { return trns_; }

  private:
    void AddEquipments(const Equipments& equipments);
    void AddPaint(const std::string& paintTRN);
    void AddPainter(const FloatParametersPaint& paint);
    void AddPainters(const ActivePainters& painters);

    std::vector<std::string> trns_;
    std::unordered_set<std::string> known_;
};

}  // namespace game
