/*
 * Passes each piece of news first to the listeners for all items and then to those registered for
 * the slot's item. The inventory calls the On methods for its own events, and the machine calls
 * OnSaved after a write. Listeners for one item live in a map from item to event, one map for each
 * kind of news, and an entry appears when its first listener is added.
 */
#pragma once
// The news of the inventory, for all items or for one.
//
//   inventory.State.OnChangedEvent.Add(this, &Hud::OnAnyChange);           // slot, by how much
//   inventory.State.AddOnChangedListener(money, this, &Hud::OnMoney);

#include <unordered_map>
#include <utility>

#include "engine/base/event.h"
#include "game/state/inventory/inventory_object.h"

namespace state {

class InventoryState : public engine::Tracked {
 public:
  engine::Event<InventorySlot&> OnLoadedEvent;  // filled from a save
  engine::Event<InventorySlot&> OnSavedEvent;   // part of a completed write
  engine::Event<InventorySlot&> OnCreatedEvent;
  engine::Event<InventorySlot&, int> OnChangedEvent;
  engine::Event<InventorySlot&> OnRemovedEvent;

  // The listener is what Event::Add and Remove take: an owner and its method.
  template <class Owner, class Method>
  void AddOnLoadedListener(ItemObject* item, Owner* owner, Method method) {
    // Loading raises this without a change, so whoever shows an amount needs it besides the
    // changed news.
    _onItemLoadedEvent[item].Add(owner, method);
  }
  template <class Owner, class Method>
  void RemoveOnLoadedListener(ItemObject* item, Owner* owner, Method method) {
    Remove(_onItemLoadedEvent, item, owner, method);
  }
  template <class Owner, class Method>
  void AddOnSavedListener(ItemObject* item, Owner* owner, Method method) {
    // Lent items are left out by the machine, but the slot's Amount may still include a lent part.
    _onItemSavedEvent[item].Add(owner, method);
  }
  template <class Owner, class Method>
  void RemoveOnSavedListener(ItemObject* item, Owner* owner, Method method) {
    Remove(_onItemSavedEvent, item, owner, method);
  }
  template <class Owner, class Method>
  void AddOnCreatedListener(ItemObject* item, Owner* owner, Method method) {
    // Also raised when an item that was only lent becomes owned, so it can come twice for one
    // slot.
    _onItemCreatedEvent[item].Add(owner, method);
  }
  template <class Owner, class Method>
  void RemoveOnCreatedListener(ItemObject* item, Owner* owner, Method method) {
    Remove(_onItemCreatedEvent, item, owner, method);
  }
  template <class Owner, class Method>
  void AddOnChangedListener(ItemObject* item, Owner* owner, Method method) {
    // The first pieces of an item do not come here: adding 100 money without a slot raises
    // created, and only the next 50 raise a change by 50.
    _onItemChangedEvent[item].Add(owner, method);
  }
  template <class Owner, class Method>
  void RemoveOnChangedListener(ItemObject* item, Owner* owner, Method method) {
    Remove(_onItemChangedEvent, item, owner, method);
  }
  template <class Owner, class Method>
  void AddOnRemovedListener(ItemObject* item, Owner* owner, Method method) {
    // The slot passed can still be read, though it has usually left the inventory's list. Emptying
    // the inventory before a load raises nothing.
    _onItemRemovedEvent[item].Add(owner, method);
  }
  template <class Owner, class Method>
  void RemoveOnRemovedListener(ItemObject* item, Owner* owner, Method method) {
    Remove(_onItemRemovedEvent, item, owner, method);
  }

  // For the inventory: tell everybody, then those who listen to this item.
  void OnLoaded(InventorySlot& slot) { Raise(OnLoadedEvent, _onItemLoadedEvent, slot); }
  void OnSaved(InventorySlot& slot) { Raise(OnSavedEvent, _onItemSavedEvent, slot); }
  void OnCreated(InventorySlot& slot) { Raise(OnCreatedEvent, _onItemCreatedEvent, slot); }
  // The amount is the difference, not the new total, which stands in the slot. It can be 0 when an
  // amount is set to what it was.
  void OnChanged(InventorySlot& slot, int amount) {
    Raise(OnChangedEvent, _onItemChangedEvent, slot, amount);
  }
  void OnRemoved(InventorySlot& slot) { Raise(OnRemovedEvent, _onItemRemovedEvent, slot); }

 private:
  // Items are told apart by address, not by id.
  template <class... Args>
  using ByItem = std::unordered_map<const ItemObject*, engine::Event<Args...>>;

  template <class Map, class Owner, class Method>
  static void Remove(Map& map, ItemObject* item, Owner* owner, Method method) {
    // Looks the item up without creating an entry, so removing a listener that was never added
    // does nothing.
    if (auto found = map.find(item); found != map.end()) found->second.Remove(owner, method);
  }
  template <class Event, class Map, class... Args>
  static void Raise(Event& everybody, Map& map, InventorySlot& slot, Args... args) {
    // Read before any listener runs, so the lookup below does not depend on what they do to the
    // slot.
    const ItemObject* item = slot.Item;
    everybody(slot, args...);
    // The search comes after the first round, so a listener added for this item during that round
    // already hears this news. Adding listeners for other items meanwhile is allowed, since
    // entries of an unordered_map stay in place when it grows.
    if (auto found = map.find(item); found != map.end()) found->second(slot, args...);
  }

  ByItem<InventorySlot&> _onItemCreatedEvent;
  ByItem<InventorySlot&, int> _onItemChangedEvent;
  ByItem<InventorySlot&> _onItemRemovedEvent, _onItemLoadedEvent, _onItemSavedEvent;
};

}  // namespace state
