#pragma once
// Gifts that lie in the world once. They save nothing themselves: each gift holds a marker item, and whoever owns
// that has had it.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/player/i_interactable.h"

namespace shop {
class GiftPickupItem;
}
namespace ui {
class AbstractRunnable;
}

namespace world {

class OneTimeGift : public engine::Component {
 public:
  bool IsReceived() const { return _isReceived; }
  // Also when it has slept since he had it, and has not heard of that.
  bool WasHad() const;

 protected:
  OneTimeGift(state::InventoryObject& playerInventory, shop::GiftPickupItem& pickupItem)
      : _playerInventory(playerInventory), _pickupItem(pickupItem) {}

  void Claim();  // nothing without a running city
  void SetReceived();

  state::InventoryObject& _playerInventory;
  shop::GiftPickupItem& _pickupItem;

 private:
  bool _isReceived = false;
};

// Opened by hand, once.
class GiftChest : public OneTimeGift, public player::IInteractable {
 public:
  engine::Ref<ui::AbstractRunnable> openAnimation;  // may be none

  void Interact() final;
  void OnCreated() override;
  void OnEnabled() override;

 protected:
  using OneTimeGift::OneTimeGift;
  virtual void OnOpened() = 0;

 private:
  void OnLoaded(state::InventorySlot& slot);
  bool _isUsed = false;
};

class InteractiveGiftPickup : public GiftChest {
 public:
  InteractiveGiftPickup(state::InventoryObject& playerInventory, shop::GiftPickupItem& pickupItem)
      : GiftChest(playerInventory, pickupItem) {}

 private:
  void OnOpened() override { Claim(); }
};

// Beside a trigger: taken by walking or driving into it.
class InteractiveGiftPickupTrigger : public OneTimeGift {
 public:
  InteractiveGiftPickupTrigger(state::InventoryObject& playerInventory, shop::GiftPickupItem& pickupItem)
      : OneTimeGift(playerInventory, pickupItem) {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  void OnSlot(state::InventorySlot& slot);
};

}  // namespace world
