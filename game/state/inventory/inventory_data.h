#pragma once
// What the player owns, as it is stored.

#include <string>
#include <vector>

#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace state {

using InventoryDictionary = SavedDictionary<int, int>;

struct InventoryData {
  int defaultItemId = -1;               // the first-person item to show after loading; below 1: none
  std::string LastExchangeId;           // from older saves: the last one of the dream machine
  InventoryDictionary inventory;        // item id to amount
  std::vector<int> rewardedRaceSeries;  // whose rewards are in this inventory

  template <class A>
  void Fields(A& a) {
    a("defaultItemId", defaultItemId);
    a("LastExchangeId", LastExchangeId);
    a("inventory", inventory);
    a("rewardedRaceSeries", rewardedRaceSeries);
    if (!a.IsReading()) return;
    // Damage leaves him a thing, but makes him no richer.
    for (auto& [id, amount] : inventory) amount = amount < std::numeric_limits<int>::max() ? amount : 1;
  }
  void Clear() { inventory.Clear(); }
  void IncrementAmount(int id, int amount) { inventory[id] = AddAmount(inventory[id], amount); }
  void SetDefaultItem(int id) { defaultItemId = id; }
};

}  // namespace state
