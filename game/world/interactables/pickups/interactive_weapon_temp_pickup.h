#pragma once
// A stand that lends its weapon to whoever stays in its trigger until a ring has filled. It is gone for as long as
// the player has that weapon.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/shop/rent/rent_provider.h"
#include "game/vehicles/features/observers/vehicle_pickup_validator.h"

namespace engine {
class Image;
}
namespace vehicles {
class PromoIcon;
}

namespace world {

class InteractiveWeaponTempPickup : public engine::Component, public vehicles::IVehiclePickup {
 public:
  static constexpr const char* ItemHolderName = "ItemHolder";

  InteractiveWeaponTempPickup(state::InventoryObject& playerInventory, state::ItemObject& weapon)
      : _playerInventory(playerInventory), _weapon(weapon) {}

  int ammo = 0;
  engine::Ref<vehicles::PromoIcon> promoIcon;
  engine::Ref<engine::Node> progress;
  engine::Ref<engine::Image> progressImage;
  bool skipAd = false;
  bool manualCancellation = false;
  shop::RentFinishActionData rentFinishActionData;
  engine::Event<> onPickedEvent;

  state::ItemObject& Weapon() const { return _weapon; }
  engine::Vec3 ItemPosition() const;
  void SetLocked(bool locked);
  void CancelPendingPickup() override { ResetTimer(); }
  void FinishRent();
  void Hide();

  void OnCreated() override;
  void OnEnabled() override { HideIfHeld(); }
  void OnDisabled() override { ResetTimer(); }
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnUpdate() override;

 private:
  void HideIfHeld();
  void RefreshPromoIcon();
  void ResetTimer();
  void Pickup();

  state::InventoryObject& _playerInventory;
  state::ItemObject& _weapon;
  engine::Ref<shop::RentProvider> _rent;
  engine::Ref<shop::RentBase> _rentCallback;
  engine::Ref<engine::Node> _currentPlayerTransform;
  bool _isTimerStarted = false, _isLocked = false;
  float _elapsedTime = 0, _timerDuration = 0;  // seconds
};

}  // namespace world
