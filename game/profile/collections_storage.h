#pragma once
// The book of all that the player has met or owned.

#include <string>
#include <vector>

#include "engine/data/enum.h"

namespace profile {

ENGINE_ENUM(CollectionsContentType, Vehicle, Weapon, RampageBoss, MemeCard, Npc, InvasionBoss, Skin);

struct CollectionsContentRewardData {
  bool initialized = false;
  int progress = 0;  // already paid

  template <class A>
  void Fields(A& a) {
    a("initialized", initialized)("progress", progress);
  }
};

struct CollectionsContentItemData {
  int progress = 0, maxProgress = 1;
  CollectionsContentType type = CollectionsContentType::Vehicle;
  int itemId = -1;         // of items
  std::string unitName;    // of units
  bool collected = false;  // from older saves: paid for all that was reached
  CollectionsContentRewardData reward;
  std::string skinId;  // of skins

  template <class A>
  void Fields(A& a) {
    a("progress", progress);
    a("maxProgress", maxProgress);
    a("type", type);
    a("itemId", itemId);
    a("unitName", unitName);
    a("collected", collected);
    a("reward", reward);
    a("skinId", skinId);
  }
};

struct CollectionsStorage {
  std::vector<CollectionsContentItemData> Items;

  template <class A>
  void Fields(A& a) {
    a("Items", Items);
  }
};

}  // namespace profile
