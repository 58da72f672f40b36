/*
 * Sets up a real InventoryMachine over eight items held as plain members and writes its news down
 * as text, so that a test can check which events came and in what order. Fill prepares the
 * settings while the machine is being constructed. A test then acts on the machine and reads the
 * result through Amount or TakeNews.
 */
#pragma once
// For tests around the inventory: a small catalogue and a machine over it.

#include <string>

#include "engine/scene/scene.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"

namespace state {

class InventoryFixture : public StateFixture {
 protected:
  InventoryFixture() {
    machine.State.OnLoadedEvent.Add([this](InventorySlot& slot) { Note("loaded", slot); });
    machine.State.OnCreatedEvent.Add([this](InventorySlot& slot) { Note("created", slot); });
    machine.State.OnRemovedEvent.Add([this](InventorySlot& slot) { Note("removed", slot); });
    machine.State.OnSavedEvent.Add([this](InventorySlot& slot) { Note("saved", slot); });
    // A loss of 3 that leaves 97 of item 1 reads "by-3:1x97 ".
    machine.State.OnChangedEvent.Add(
        [this](InventorySlot& slot, int delta) { Note("by" + std::to_string(delta), slot); });
  }
  // What stands in a scene may still use the machine.
  ~InventoryFixture() override { engine::TheScenes().TakeDownAll(); }
  // "created:1x5": item 1, now there are 5.
  void Note(const std::string& what, const InventorySlot& slot) {
    news += what + ":" + std::to_string(slot.Item->id) + "x" + std::to_string(slot.Amount) + " ";
  }
  InventorySettings* Fill() {
    for (ItemObject* item : {&money, &gold, &token, &coinAmmo, &grenades}) {
      item->stackable = true;
      // Grenades lose their slot at zero, the other countable items keep an empty one.
      item->allowEmpty = item != &grenades;
    }
    int id = 0;
    settings.inventory = &inventory;
    settings.allItems = {&money, &gold, &token, &coinAmmo, &grenades, &coinshooter, &pistol, &noAds};
    // Ids follow the order of the list, from money as 1 to noAds as 8. Stored records in tests
    // name items by these numbers, so a new item belongs at the end.
    for (ItemObject* item : settings.allItems) item->id = ++id;
    for (ItemObject* item : {&coinshooter, &pistol}) item->isFirstPersonItem = true;
    settings.moneyItem = &money;
    settings.goldItem = &gold;
    settings.tokenItem = &token;
    settings.noAdsItem = &noAds;
    settings.CoinAmmoItem = &coinAmmo;
    settings.CoinshooterItem = &coinshooter;
    return &settings;
  }
  // Takes the text and leaves it empty, so the next call returns only what happened since.
  std::string TakeNews() { return std::exchange(news, {}); }
  int Amount(const ItemObject& item) const { return machine.GetItemAmount(&item); }

  ItemObject money, gold, token, coinAmmo, grenades, coinshooter, pistol, noAds;
  InventoryObject inventory;
  InventorySettings settings;
  Storage<InventoryData> storage{"inventory.storage"};
  // Fill runs here and uses the items, the inventory and the settings, so those must be declared
  // above the machine.
  InventoryMachine machine{storage, Fill()};
  std::string news;
};

}  // namespace state
