#pragma once
// The book of all that the player has met or owned.

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/enum.h"
#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace profile {

ENGINE_ENUM(CollectionsContentType, Vehicle, Weapon, RampageBoss, MemeCard, Npc, InvasionBoss, Skin);

struct CollectionsContentRewardData {
  bool initialized = false;
  int progress = 0;  // already paid

  template <class A>
  void Fields(A& a) {
    a("initialized", initialized)("progress", progress, engine::UsedUp);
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

  bool Valid() const {
    return itemId >= 0 ? unitName.empty() : itemId == -1 && (!unitName.empty() || !skinId.empty());
  }
  bool Unlocked() const { return progress >= maxProgress; }
  int RewardedProgress() const {
    if (reward.initialized) return reward.progress;
    return collected ? std::min(progress, maxProgress) : 0;
  }
  int UnrewardedProgress() const {
    const int most = std::max(maxProgress, 0);
    return std::max(std::clamp(progress, 0, most) - std::clamp(RewardedProgress(), 0, most), 0);
  }
  bool Collected() const { return RewardedProgress() >= std::min(progress, maxProgress); }
  void MarkProgressRewarded() {
    reward = {true, std::clamp(progress, 0, maxProgress)};
    collected = true;
  }
  // The same thing in the book, however far he is with it.
  bool IsSame(const CollectionsContentItemData& other) const {
    return type == other.type && Valid() && other.Valid() && itemId == other.itemId &&
           unitName == other.unitName && skinId == other.skinId;
  }

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "progress", progress);
    state::SavedAmount(a, "maxProgress", maxProgress);
    a("type", type);
    a("itemId", itemId, engine::Between(-1, engine::Count.high));
    a("unitName", unitName);
    a("collected", collected);
    a("reward", reward);
    a("skinId", skinId);
    if (!a.IsReading()) return;
    const bool isItem = unitName.empty() && skinId.empty() && itemId > 0 && itemId < int(engine::Count.high);
    if (!isItem) itemId = -1;
    if (collected && reward.progress == 0) reward.initialized = false;  // he was paid for something
  }
};

struct CollectionsStorage {
  std::vector<CollectionsContentItemData> Items;

  CollectionsContentItemData* FindItem(int itemId);
  CollectionsContentItemData* FindSkin(const std::string& skinId);
  CollectionsContentItemData* FindUnit(const std::string& unitName);

  template <class A>
  void Fields(A& a) {
    a("Items", Items);
  }
};

// People whose names have changed keep what he has done to them. True when anything did change.
struct CollectionsUnitRenames {
  static std::string Rename(std::string unitName);
  static bool Apply(CollectionsStorage& book);
};

}  // namespace profile
