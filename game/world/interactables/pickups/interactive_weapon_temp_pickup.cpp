#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/graphic.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/items/map_item_skins.h"
#include "game/state/inventory/inventory_object.h"
#include "game/vehicles/features/garage/promo_icon.h"
#include "game/world/interactables/surroundings.h"

namespace world {

using Self = InteractiveWeaponTempPickup;

void Self::OnCreated() {
  skins::MapItemSkins::RegisterWeaponOf(GetNode(), _weapon);
  _playerInventory.OnRemoved.Add(this, [this](state::InventorySlot& slot) {
    if (slot.Item == &_weapon) GetNode().SetActive(true);
  });
  for (auto* event : {&_playerInventory.OnLoaded, &_playerInventory.OnCreated}) {
    event->Add(this, [this](state::InventorySlot& slot) {
      if (slot.Item == &_weapon) HideIfHeld();
    });
  }
  ResetTimer();
  if (auto* game = scene::GamePlayHandler::Instance) _rent = game->RentProvider;
  if (!_rent) return;
  _rent->OnPremiumWeaponPickedEvent.Add(this, [this](auto&) { RefreshPromoIcon(); });
  _rent->OnRentConfigUpdated.Add(this, &Self::RefreshPromoIcon);
  RefreshPromoIcon();
}

engine::Vec3 Self::ItemPosition() const {
  const engine::Node* holder = GetNode().FindBelow(ItemHolderName);
  return holder ? holder->Position() : GetNode().Position() + engine::Vec3::Up();
}

void Self::SetLocked(bool locked) {
  _isLocked = locked;
  if (promoIcon) promoIcon->GetNode().SetActive(!locked);
  if (locked) ResetTimer();
}

void Self::FinishRent() {
  if (_rentCallback) _rentCallback->ForceFinish();
}

void Self::Hide() { GetNode().SetActive(false); }

void Self::HideIfHeld() {
  if (_playerInventory.HasAnyItem(&_weapon)) Hide();
}

void Self::RefreshPromoIcon() {
  if (promoIcon) promoIcon->icon->SetSprite(_rent->GetWeaponPromoIcon(_weapon));
}

void Self::OnTriggerEnter(engine::Collider& other) {
  if (_isLocked || !_rent || !IsMovingPlayer(other)) return;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  bool drives = game.PlayerHandler->IsPlayerVehicle(&MoverOf(other));
  if (drives && !(_rent->IsWeaponRentProduct(_weapon) &&
                  game.Find<vehicles::VehiclePickupValidator>()->CanPickup(*this)))
    return;
  const auto& config = core::ConfigProvider::Config->AdConfig;
  _timerDuration = float(drives ? config.RwPickupDrivingDuration : config.RwPickupWalkingDuration);
  _currentPlayerTransform = MoverOf(other);
  _isTimerStarted = true;
  if (progress) progress->SetActive(true);
}

void Self::OnTriggerExit(engine::Collider& other) {
  if (_currentPlayerTransform == &MoverOf(other)) ResetTimer();
}

void Self::ResetTimer() {
  _currentPlayerTransform.Clear();
  _isTimerStarted = false;
  _elapsedTime = _timerDuration = 0;
  if (progress) progress->SetActive(false);
  if (progressImage) progressImage->fill = 0;
}

void Self::OnUpdate() {
  if (!_isTimerStarted) return;
  _elapsedTime += engine::TheClock().DeltaTime();
  if (_elapsedTime > _timerDuration) {
    ResetTimer();
    Pickup();
  } else if (progressImage && _timerDuration > 0) {
    progressImage->fill = _elapsedTime / _timerDuration;
  }
}

void Self::Pickup() {
  auto onSuccess = [self = engine::Ref(*this)](shop::RentBase& rent) {
    if (!self) return;
    self->_rentCallback = rent;
    self->OnCompleted(true);
    self->onPickedEvent();
    self->Hide();
  };
  auto onCancel = [self = engine::Ref(*this)] {
    if (self) self->OnCompleted(false);
  };
  _rent->TryRentWeapon(_weapon, ammo, onSuccess, onCancel, skipAd, manualCancellation, rentFinishActionData);
}

}  // namespace world
