#pragma once
// Small pieces that wire things of a scene together. Each only decides when its event is raised.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/player/i_clickable.h"
#include "game/player/i_interactable.h"

namespace world {

class EnableEvent : public engine::Component {
 public:
  engine::Event<> onEnable;
  void OnEnabled() override { onEnable(); }
};

enum class ItemAmountComparator { Less, Great, Equals };
enum class EventTriggerType { Once, Repeat };

// Watches how much of an item is owned. It checks nothing while the item has no slot, so Less cannot mean "not owned
// yet": begin in that state, and react to owning.
class ItemCollectionEvent : public engine::Component {
 public:
  ItemCollectionEvent(state::InventoryObject& inventory, state::ItemObject* item,
                      ItemAmountComparator comparator, int amount);

  EventTriggerType eventTriggerType = EventTriggerType::Once;
  engine::Event<> collected;

  void SetItem(state::ItemObject* item);  // may raise again, and at once

  void OnEnabled() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  void CheckCurrentSlot();
  void Check(const state::InventorySlot& slot, bool removed);

  state::InventoryObject& _inventory;
  state::ItemObject* _item;
  ItemAmountComparator _comparator;
  int _amount;
  bool _triggered = false;
  core::Subscriptions _listening;
};

// Tells of a tap or a click on the solid collider beside it.
class MouseDownEvent : public engine::Component, public player::IClickable {
 public:
  static constexpr float kReach = 30;  // metres
  engine::Event<> OnMouseDownEvent;
  void OnUpdate() override;
  void Click() override { OnMouseDownEvent(); }

 private:
  bool IsAt(engine::Vec2 pixel) const;
};

// Is used in place of something that the player's look cannot find, such as a button on a moving body.
class InteractiveProxy : public engine::Component, public player::IInteractable {
 public:
  explicit InteractiveProxy(engine::Node& target);
  void Interact() override;

 private:
  engine::Ref<engine::Node> _target;
};

}  // namespace world
