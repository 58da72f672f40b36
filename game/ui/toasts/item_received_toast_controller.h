#pragma once
// Turns what the player is given into toasts. What comes in one frame is gathered, so that a weapon and its
// ammunition make one toast; ammunition alone makes a quick message. Loot that he takes in another window gets a window
// too. What he buys in the street is not told here: see new_thing.cpp.

#include <vector>

#include "engine/async/task.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace pets {
struct VariantEntry;
}
namespace state {
class InventorySlot;
class WeaponObject;
struct LootData;
}  // namespace state

namespace ui {

class ReceiveItemScreen;

class ItemReceivedToastController : public engine::Tracked {
 public:
  ItemReceivedToastController(ReceiveItemScreen& window, state::EventMachine& eventMachine,
                              state::InventoryMachine& inventory, services::AdvertsProvider& adverts,
                              pets::ProgressionProvider& upgrades, machines::ArcadeProvider& arcade);
  // Loot is always shown; single items only when the configuration says so.
  void AddListeners(bool showsItems);
  void RemoveListeners() { _listening.Clear(); }

  void ShowItem(state::ItemObject* item, int amount);

 private:
  struct GrantedItem {
    state::ItemObject* Item;
    int Amount;
    core::WordIDs Caption;
  };
  using Batch = std::vector<GrantedItem>;

  void OnUpgraded(const pets::VariantEntry& entry);
  void OnLootPresent(const state::LootData& loot);
  void OnItemGiven(state::InventorySlot& slot);
  void Grant(GrantedItem granted);
  static engine::Task<> FlushLater(engine::Ref<ItemReceivedToastController> self);
  void Flush();
  static Batch::iterator FindCompanion(Batch& batch, const state::WeaponObject& weapon);
  static std::string NameOf(const GrantedItem& granted);
  void ShowGranted(const GrantedItem& granted, const GrantedItem* badge = nullptr);

  const engine::Ref<ReceiveItemScreen> _window;
  state::EventMachine& _eventMachine;
  state::InventoryMachine& _inventory;
  services::AdvertsProvider& _adverts;
  pets::ProgressionProvider& _upgrades;
  machines::ArcadeProvider& _arcade;
  core::Subscriptions _listening;
  Batch _granted;  // not empty: a flush is on its way
};

}  // namespace ui
