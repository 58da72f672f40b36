/*
 * Declares the arena's list of places and the two kinds of things put on them. The shared base
 * listens to a trigger while it is enabled and passes the touch to OnCollected, which each kind
 * turns into an event carrying its own type.
 */
#pragma once
// The collector's arena and the things that stand in it.

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerTrigger;
}

namespace minigames {

class CollectorMap final : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Node>> playerSpawns;        // the first is the start
  std::vector<engine::Ref<engine::Node>> collectiblesSpawns;  // the slots, for obstacles too
};

// Knows its slot but does not move itself there; whoever calls SetSlot has to place the node as
// well.
class CollectorBaseItem : public engine::Component {
 public:
  engine::Ref<player::PlayerTrigger> trigger;

  void SetSlot(engine::Node* slot) { _slot = slot; }
  engine::Node* GetSlot() const { return _slot.Get(); }

  void OnEnabled() override;
  // Pairs with OnEnabled, so an item that is switched off and on again listens once, not twice.
  void OnDisabled() override { _listening.Clear(); }

 private:
  virtual void OnCollected() = 0;

  // Null while the item stands on no slot.
  engine::Ref<engine::Node> _slot;
  core::Subscriptions _listening;
};

class CollectorCollectible final : public CollectorBaseItem {
 public:
  engine::Event<CollectorCollectible&> OnCollectedEvent;
  engine::Ref<engine::Node> look;  // it turns

  void OnUpdate() override;

 private:
  void OnCollected() override { OnCollectedEvent(*this); }
};

class CollectorObstacle final : public CollectorBaseItem {
 public:
  engine::Event<CollectorObstacle&> OnCollectedEvent;

 private:
  void OnCollected() override { OnCollectedEvent(*this); }
};

}  // namespace minigames
