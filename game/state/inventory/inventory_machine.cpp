/*
 * Gives features one place to ask and change the inventory, and passes the inventory's events on
 * to State. Most calls go straight to the inventory or the settings; AddItem also notes where the
 * item came from while its listeners run. The inventory and the settings are held by reference and
 * must outlive the machine. Dispose ends the listening, after which changes still happen but State
 * no longer reports them.
 */
#include "game/state/inventory/inventory_machine.h"

#include <utility>

#include "engine/base/errors.h"
#include "game/state/inventory/items.h"

namespace state {
namespace {

// Called while Loader is initialized, which comes before the members that dereference the
// settings, so a missing pointer ends in this exception first.
InventorySettings& Checked(InventorySettings* settings) {
  if (!settings || !settings->inventory) throw engine::NullReference("The inventory has no settings.");
  return *settings;
}

}  // namespace

InventoryMachine::InventoryMachine(Storage<InventoryData>& storage, InventorySettings* settings)
    : Loader(storage, Checked(settings)),
      _storage(storage),
      _settings(*settings),
      _inventory(*settings->inventory) {
  _storage.OnSavedEvent.Add(this, &InventoryMachine::OnSaved);
  // The inventory's events are tied to State itself, so State must stay at its address until
  // Dispose.
  _inventory.OnLoaded.Add(&State, &InventoryState::OnLoaded);
  _inventory.OnCreated.Add(&State, &InventoryState::OnCreated);
  _inventory.OnChanged.Add(&State, &InventoryState::OnChanged);
  _inventory.OnRemoved.Add(&State, &InventoryState::OnRemoved);
  Loader.AddListeners();
}

void InventoryMachine::Dispose() {
  _storage.OnSavedEvent.Remove(this, &InventoryMachine::OnSaved);
  _inventory.OnLoaded.Remove(&State, &InventoryState::OnLoaded);
  _inventory.OnCreated.Remove(&State, &InventoryState::OnCreated);
  _inventory.OnChanged.Remove(&State, &InventoryState::OnChanged);
  _inventory.OnRemoved.Remove(&State, &InventoryState::OnRemoved);
  Loader.RemoveListeners();
}

void InventoryMachine::OnSaved() {
  // The copied list shares ownership of the slots, so a listener may remove one without breaking
  // the walk. A slot removed that way is still reported.
  for (const InventoryObject::Slot& slot : std::vector(_inventory.GetItems())) {
    if (!slot->IsTemporary()) State.OnSaved(*slot);
  }
}

ItemObject* InventoryMachine::GetMoneyItem() const { return _settings.moneyItem; }
ItemObject* InventoryMachine::GetGoldItem() const { return _settings.goldItem; }
ItemObject* InventoryMachine::GetTokenItem() const { return _settings.tokenItem; }
ItemObject* InventoryMachine::GetXpItem() const { return _settings.xpItem; }
int InventoryMachine::GetMoneyAmount() const { return _settings.GetMoneyAmount(); }
int InventoryMachine::GetGoldAmount() const { return _settings.GetGoldAmount(); }
int InventoryMachine::GetTokenAmount() const { return _settings.GetTokenAmount(); }
int InventoryMachine::GetItemAmount(const ItemObject* item) const { return _settings.GetItemAmount(item); }

// Negative amounts come through here too, since the Change methods are only AddItem with a delta.
void InventoryMachine::AddItem(ItemObject* item, int amount, InventoryGrantSource source) {
  struct Restore {
    InventoryGrantSource& current;
    InventoryGrantSource before;
    ~Restore() { current = before; }
  } restore{CurrentGrantSource, std::exchange(CurrentGrantSource, source)};
  _inventory.AddItem(item, amount);
}

bool InventoryMachine::TrySpendTokens(int amount) {
  // A negative price is refused because spending -5 would add 5 tokens.
  if (amount < 0 || GetTokenAmount() < amount) return false;
  // A price of zero succeeds without raising a change.
  if (amount > 0) ChangeTokenAmount(-amount);
  return true;
}

void InventoryMachine::SetItemAmount(ItemObject* item, int amount) { _inventory.SetItemAmount(item, amount); }
void InventoryMachine::AddItemTemporary(ItemObject* item, int amount) {
  _inventory.AddItemTemporary(item, amount);
}
void InventoryMachine::RemoveItemTemporary(const ItemObject* item, int amount) {
  _inventory.RemoveItemTemporary(item, amount);
}
void InventoryMachine::KeepItemTemporary(const ItemObject* item, int amount) {
  _inventory.KeepItemTemporary(item, amount);
}
// Takes the whole slot, owned and lent pieces alike.
void InventoryMachine::RemoveItemAny(const ItemObject* item) { _inventory.RemoveAnyItem(item); }
// Changes nothing and does not check that the item is held; it only raises OnShow.
void InventoryMachine::ShowItem(ItemObject* item) { _inventory.Show(item); }

// Asks for a slot, not an amount: a kept slot with 0 pieces counts as held.
bool InventoryMachine::HasAnyItem(const ItemObject* item) const { return _inventory.HasAnyItem(item); }
bool InventoryMachine::HasPersistentItem(const ItemObject* item) const {
  return _inventory.HasPersistentItem(item);
}
bool InventoryMachine::HasTemporaryItem(const ItemObject* item) const {
  return _inventory.HasTemporaryItem(item);
}
int InventoryMachine::CountOfNonConsumables(NonConsumableType type) const {
  return _settings.CountOfNonConsumables(type);
}

}  // namespace state
