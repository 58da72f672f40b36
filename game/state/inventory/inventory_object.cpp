/*
 * Holds the slots and raises an event for each kind of change. A slot counts all pieces in Amount
 * and the borrowed ones among them in _lent, while the temporary flag says that the item as a
 * whole is not owned. Changes to an amount tell the listeners first and then remove the slot if it
 * may not stay. Listeners can change the inventory in turn, so methods here hold a shared pointer
 * to the slot they work on.
 */
#include "game/state/inventory/inventory_object.h"

#include <algorithm>

#include "game/state/inventory/items.h"
#include "game/state/storage/amounts.h"

namespace state {

void InventorySlot::AddAmount(int value) {
  Amount = state::AddAmount(Amount, value);
  // Lent pieces go first: 5 with 2 lent, less 3, leaves 2 with none lent. This is settled before
  // the listeners run, so that Owned is right for them.
  if (value < 0) _lent = std::max(_lent + value, 0);
  _owner.OnChanged(*this, value);
  RemoveIfUsedUp();
}

void InventorySlot::SetAmount(int value) {
  // Widened before the sign is turned, because the lowest int has no positive counterpart.
  int delta = state::AddAmount(value, -int64_t(Amount));
  Amount = value;
  // No more can be lent than is there: with 3 lent, setting 2 leaves 2 lent, and setting a
  // negative amount leaves none.
  _lent = std::clamp(value, 0, _lent);
  _owner.OnChanged(*this, delta);
  RemoveIfUsedUp();
}

void InventorySlot::Lend(int amount) {
  // Raised before the news, so that listeners see Owned unchanged.
  _lent += amount;
  AddAmount(amount);
}
void InventorySlot::TakeBack(int amount) {
  // AddAmount lowers _lent as well. With 10 pieces and 3 lent, taking back 8 removes only the 3.
  if (const int back = std::min(amount, _lent); back > 0) AddAmount(-back);
}

// The total stays the same, so no change is raised.
void InventorySlot::Keep(int amount) { _lent = std::max(_lent - amount, 0); }

void InventorySlot::RemoveIfUsedUp() {
  if (!Item->stackable || Amount >= 1) return;
  // Zero and below zero are separate permissions: an item that may be empty still loses its slot
  // at -1 unless it allows that too.
  if (Amount == 0 ? Item->allowEmpty : Item->allowBelowZero) return;
  _owner.RemoveSlot(*this);
}

int InventoryObject::GetIndex(const ItemObject* item) const {
  for (size_t i = 0; i < _slots.size(); ++i) {
    if (_slots[i]->Item == item) return int(i);
  }
  return -1;
}
InventoryObject::Slot InventoryObject::GetSlot(const ItemObject* item) const {
  return GetSlot(GetIndex(item));
}
InventoryObject::Slot InventoryObject::GetSlot(int index) const {
  return index >= 0 && index < ItemsCount() ? _slots[size_t(index)] : nullptr;
}
bool InventoryObject::HasSlot(const InventorySlot& slot) const {
  return std::any_of(_slots.begin(), _slots.end(), [&](const Slot& s) { return s.get() == &slot; });
}

InventoryObject::Slot InventoryObject::Append(ItemObject* item, int amount) {
  return _slots.emplace_back(std::make_shared<InventorySlot>(*this, item, amount));
}

// Shared by adding and setting, which differ only in the slot method passed in. A new slot raises
// created and no change; an item that is not counted always starts with 1.
void InventoryObject::Grant(ItemObject* item, int amount, void (InventorySlot::*change)(int)) {
  Slot slot = GetSlot(item);
  if (!slot) {
    slot = Append(item, item->stackable ? amount : 1);
    OnCreated(*slot);
    return;
  }
  if (item->stackable) ((*slot).*change)(amount);
  // A lent item that is now granted is announced as created again. Adding 3 to 5 lent pieces gives
  // 8, of which 3 are owned.
  if (slot->IsTemporary()) {
    slot->SetTemporary(false);
    OnCreated(*slot);
  }
}
void InventoryObject::AddItem(ItemObject* item, int amount) {
  Grant(item, amount, &InventorySlot::AddAmount);
}
void InventoryObject::SetItemAmount(ItemObject* item, int amount) {
  Grant(item, amount, &InventorySlot::SetAmount);
}

void InventoryObject::AddItemTemporary(ItemObject* item, int amount) {
  if (Slot slot = GetSlot(item)) {
    if (item->stackable) slot->Lend(amount);
    return;
  }
  Slot slot = Append(item, item->stackable ? 0 : 1);
  slot->SetTemporary(true);
  // All of it is lent, so Owned is 0. Flag and amounts are set before the created news goes out.
  if (item->stackable) slot->Amount = slot->_lent = amount;
  OnCreated(*slot);
}

void InventoryObject::LoadItem(ItemObject* item, int amount) {
  Slot slot = GetSlot(item);
  if (!slot) {
    slot = Append(item, amount);
  } else if (item->stackable) {
    // A listener may have made this slot earlier in the same load. The stored amount replaces that
    // one rather than adding to it.
    slot->LoadAmount(amount);
  }
  OnLoaded(*slot);
}

void InventoryObject::RemoveItemTemporary(const ItemObject* item, int amount) {
  Slot slot = GetSlot(item);
  if (!slot) return;
  if (item->stackable) slot->TakeBack(amount);
  // Uncounted items have nothing lent and go at once. A counted one goes when its last lent piece
  // is back; if TakeBack has already removed it, RemoveSlot does nothing.
  if (slot->IsTemporary() && slot->Lent() < 1) RemoveSlot(*slot);
}
void InventoryObject::KeepItemTemporary(const ItemObject* item, int amount) {
  Slot slot = GetSlot(item);
  if (!slot) return;
  // Keeping 2 of 5 lent pieces makes the slot owned, with 3 still lent and not saved.
  slot->Keep(amount);
  if (!slot->IsTemporary()) return;
  slot->SetTemporary(false);
  OnCreated(*slot);
}
void InventoryObject::RemoveAnyItem(const ItemObject* item) {
  if (Slot slot = GetSlot(item)) RemoveSlot(*slot);
}
void InventoryObject::RemoveSlot(InventorySlot& slot) {
  auto found = std::find_if(_slots.begin(), _slots.end(), [&](const Slot& s) { return s.get() == &slot; });
  if (found == _slots.end()) return;
  Slot removed = *found;  // lives until its listeners have seen it
  // Erased before the news, so listeners already find the item gone.
  _slots.erase(found);
  OnRemoved(*removed);
}

bool InventoryObject::IsTemporaryItem(const ItemObject* item) const { return !HasPersistentItem(item); }
bool InventoryObject::HasPersistentItem(const ItemObject* item) const {
  Slot slot = GetSlot(item);
  return slot && !slot->IsTemporary();
}
bool InventoryObject::HasAnyItem(const ItemObject* item) const { return GetIndex(item) >= 0; }
bool InventoryObject::HasTemporaryItem(const ItemObject* item) const {
  Slot slot = GetSlot(item);
  return slot && slot->IsTemporary();
}

void InventoryObject::Clear(bool notify) {
  if (notify) {
    // Here the slots are still in the list while their removal is announced, unlike in RemoveSlot.
    for (const Slot& slot : std::vector<Slot>(_slots)) OnRemoved(*slot);
  }
  _slots.clear();
}

}  // namespace state
