#pragma once
// The player's inventory for every feature: money and tokens, weapons, vehicles, skins, pets ...
//
//   inventory.ChangeMoneyAmount(-250);
//   inventory.AddItem(car, 1, InventoryGrantSource::Reward);
//   inventory.State.AddOnChangedListener(inventory.GetMoneyItem(), this, &Hud::OnMoney);
//   save.InventoryStorage->RequestFlush();        // it never writes by itself

#include <cstdint>

#include "game/core/base/forward.h"
#include "game/state/inventory/inventory_grant_source.h"
#include "game/state/inventory/inventory_loader.h"
#include "game/state/inventory/inventory_state.h"

namespace state {

enum class NonConsumableType;

class InventoryMachine : public engine::Tracked {
 public:
  InventoryMachine(Storage<InventoryData>& storage, InventorySettings* settings);
  void Dispose();

  InventoryState State;
  InventoryLoader Loader;
  // Why the item that listeners are hearing of is given.
  InventoryGrantSource CurrentGrantSource = InventoryGrantSource::Other;
  InventorySettings& Settings() const { return _settings; }

  ItemObject* GetMoneyItem() const;
  ItemObject* GetGoldItem() const;
  ItemObject* GetTokenItem() const;
  ItemObject* GetXpItem() const;
  int GetMoneyAmount() const;
  int GetGoldAmount() const;
  int GetTokenAmount() const;
  int GetItemAmount(const ItemObject* item) const;

  void AddItem(ItemObject* item, int amount, InventoryGrantSource source = InventoryGrantSource::Other);
  void ChangeAmount(ItemObject* item, int delta) { AddItem(item, delta); }
  void ChangeMoneyAmount(int delta) { AddItem(GetMoneyItem(), delta); }
  void ChangeGoldAmount(int delta) { AddItem(GetGoldItem(), delta); }
  void ChangeTokenAmount(int delta) { AddItem(GetTokenItem(), delta); }
  // False, and nothing spent, when there are too few.
  bool TrySpendTokens(int amount);
  void SetItemAmount(ItemObject* item, int amount);
  void AddItemTemporary(ItemObject* item, int amount);
  // Of what is counted, at most so much.
  void RemoveItemTemporary(const ItemObject* item, int amount = INT32_MAX);
  // What was lent stays his; of what is counted, at most so much.
  void KeepItemTemporary(const ItemObject* item, int amount);
  void RemoveItemAny(const ItemObject* item);
  void ShowItem(ItemObject* item);

  bool HasAnyItem(const ItemObject* item) const;
  bool HasPersistentItem(const ItemObject* item) const;  // owned, not only lent
  bool HasTemporaryItem(const ItemObject* item) const;
  int CountOfNonConsumables(NonConsumableType type) const;

 private:
  void OnSaved();

  Storage<InventoryData>& _storage;
  InventorySettings& _settings;
  InventoryObject& _inventory;
};

}  // namespace state
