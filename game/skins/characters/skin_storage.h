#pragma once
// The character skins that the player owns.

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace skins {

using RewardSkinsDict = state::SavedDictionary<std::string, int>;

struct SkinStorage {
  std::vector<std::string> skins;
  RewardSkinsDict rewardSkins;  // skin id to the rewarded adverts watched towards it

  template <class A>
  void Fields(A& a) {
    a("skins", skins);
    state::SavedAmount(a, "rewardSkins", rewardSkins);
  }
  const std::vector<std::string>& GetSkins() const { return skins; }
  bool HasSkin(const std::string& id) const {
    return std::find(skins.begin(), skins.end(), id) != skins.end();
  }
  void AddSkin(const std::string& id) {
    if (!HasSkin(id)) skins.push_back(id);
  }
  void RemoveSkin(const std::string& id) {
    if (auto found = std::find(skins.begin(), skins.end(), id); found != skins.end()) skins.erase(found);
  }
};

}  // namespace skins
