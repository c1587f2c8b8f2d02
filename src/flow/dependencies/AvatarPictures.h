#pragma once
#include <unordered_set>

#include "avatar/model/Avatar.h"

namespace game {

/** Collects the TRNs of the pictures that avatars are drawn with, in the order in which they are first met. */
class AvatarPictures {
  public:
    void AddAvatar(const Avatar& avatar);
    void AddEquipments(const Equipments& equipments);
    void AddEquipment(const Equipment& equipment);
    void Add(const std::string& trn);

    const std::vector<std::string>& TRNs() const { return trns_; }

  private:
    void AddPaint(const std::string& paintTRN);

    std::vector<std::string> trns_;
    std::unordered_set<std::string> known_;
};

}  // namespace game
