#pragma once
// Skins of weapons and vehicles.

#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace skins {

struct OwnedItemSkinData {
  int itemId = 0;
  std::string patternId;
  bool seen = false;

  template <class A>
  void Fields(A& a) {
    a("itemId", itemId)("patternId", patternId)("seen", seen);
  }
};
struct EquippedItemSkinData {
  int itemId = 0;
  std::string patternId;

  template <class A>
  void Fields(A& a) {
    a("itemId", itemId)("patternId", patternId);
  }
};

struct ItemSkinsStorage {
  std::vector<OwnedItemSkinData> owned;
  std::vector<EquippedItemSkinData> equipped;  // at most one per item
  int coins = 0, spins = 0;
  bool firstSpinDone = false;
  std::vector<int> spinsSince = {0, 0, 0,
                                 0};  // by rarity: spins since the last skin that was as rare or rarer

  template <class A>
  void Fields(A& a) {
    a("owned", owned);
    a("equipped", equipped);
    state::SavedAmount(a, "coins", coins);
    a("spins", spins, engine::Count);
    a("firstSpinDone", firstSpinDone);
    state::SavedAmount(a, "spinsSince", spinsSince);
  }
};

}  // namespace skins
