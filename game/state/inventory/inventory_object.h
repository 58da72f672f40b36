#pragma once
// What the player holds: at most one slot for each item, in the order in which they came.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace state {

class InventorySlot : public engine::Tracked {
 public:
  InventorySlot(InventoryObject& owner, ItemObject* item, int amount)
      : Item(item), Amount(amount), _owner(owner) {}

  ItemObject* const Item;
  int Amount;  // set directly: nobody is told

  // These tell the inventory's listeners, and take the slot out when the item does not stay at such an
  // amount.
  void AddAmount(int value);
  void SetAmount(int value);
  void LoadAmount(int value) { Amount = value; }
  // Held but not owned (rented, on trial): never saved.
  void SetTemporary(bool temporary) { _temporary = temporary; }
  bool IsTemporary() const { return _temporary; }
  // Of what is counted, a part may be lent. It is used up first, and not saved.
  void Lend(int amount);
  void TakeBack(int amount);  // at most as much of it as is left
  void Keep(int amount);      // so much of it is his from now on
  int Lent() const { return _lent; }
  int Owned() const { return Amount - _lent; }

 private:
  friend class InventoryObject;
  void RemoveIfUsedUp();

  InventoryObject& _owner;
  bool _temporary = false;
  int _lent = 0;
};

class InventoryObject : public engine::Asset {
 public:
  using Slot = std::shared_ptr<InventorySlot>;

  engine::Event<InventorySlot&> OnLoaded;   // filled from a save
  engine::Event<InventorySlot&> OnCreated;  // new, or owned from now on
  engine::Event<InventorySlot&> OnRemoved;
  engine::Event<InventorySlot&, int> OnChanged;  // by how much
  engine::Event<ItemObject*> OnShow;             // somebody asks for it to be shown or equipped

  // Copy the list before you walk it with code that may change the inventory.
  const std::vector<Slot>& GetItems() const { return _slots; }
  int ItemsCount() const { return int(_slots.size()); }
  int GetIndex(const ItemObject* item) const;  // -1 when there is none
  Slot GetSlot(const ItemObject* item) const;  // null when there is none
  Slot GetSlot(int index) const;
  bool HasSlot(const InventorySlot& slot) const;

  void AddItem(ItemObject* item, int amount);
  void SetItemAmount(ItemObject* item, int amount);
  void AddItemTemporary(ItemObject* item, int amount);
  void LoadItem(ItemObject* item, int amount);
  Slot Append(ItemObject* item, int amount);  // a new slot; nobody is told
  void RemoveItemTemporary(const ItemObject* item, int amount = INT32_MAX);
  void KeepItemTemporary(const ItemObject* item, int amount);
  void RemoveAnyItem(const ItemObject* item);
  void RemoveSlot(InventorySlot& slot);

  bool IsTemporaryItem(const ItemObject* item) const;  // also true when there is none
  bool HasPersistentItem(const ItemObject* item) const;
  bool HasAnyItem(const ItemObject* item) const;
  bool HasTemporaryItem(const ItemObject* item) const;
  void Clear(bool notify);
  void Show(ItemObject* item) { OnShow(item); }

  void Fields(engine::Archive&) override {}

 private:
  void Grant(ItemObject* item, int amount, void (InventorySlot::*change)(int));

  std::vector<Slot> _slots;
};

}  // namespace state
