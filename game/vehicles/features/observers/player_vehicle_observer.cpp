#include "game/vehicles/features/observers/player_vehicle_observer.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/features/weapons/i_vehicle_weapon.h"

namespace vehicles {

using engine::TheClock;
using Self = PlayerVehicleObserver;

namespace {
constexpr float kBufferGrace = 0.1f;  // seconds that a kept press outlasts the cooldown
}

void PlayerVehicleObserver::Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler,
                                 scene::DamageHandler* damageHandler, scene::EffectsHandler* effectsHandler,
                                 state::EventMachine& eventMachine) {
  _playerMachine = &playerMachine;
  _playerHandler = &playerHandler;
  _damageHandler = damageHandler;
  _effectsHandler = effectsHandler;
  _eventMachine = &eventMachine;
  _vehicleInput = playerHandler.GetVehicleInput();
}

void PlayerVehicleObserver::AddListeners() {
  _listening.Add(_vehicleInput->FirePrimary, this, &Self::FirePrimary);
  _listening.Add(_vehicleInput->FireExtraSecondary, this, &Self::FireExtraSecondary);
  _listening.Add(_playerMachine->ExplorationState.OnDrivingEvent, this, &Self::OnDriving);
  _listening.Add(_playerMachine->ExplorationState.OnWalkingEvent, this, &Self::OnWalking);
  _listening.Add(_playerMachine->RagdollState.OnEnterStateEvent, this, &Self::ClearDriving);
}

void PlayerVehicleObserver::RemoveListeners() { _listening.Clear(); }

void PlayerVehicleObserver::OnDriving() {
  _driveTime = 0;
  _vehicle = _playerHandler->GetCurrentVehicle();
  if (!_vehicle) return;
  engine::Node& node = *_vehicle->GetVehicleGo();
  TakeWeapons(node);
  auto* core = node.GetFirstBelow<IVehicle>();
  OnVehicleTypeChangedEvent(core ? core->GetVehicleType() : VehicleType::Car);
  _eventMachine->FireDrivingStarted(_vehicle.Get(), _playerHandler->GetCurrentVehicleData());
  if (_vehicle) OnVehicleEnteredEvent(*_vehicle);
}

void PlayerVehicleObserver::TakeWeapons(engine::Node& vehicle) {
  _primaryWeapons.clear();
  _secondaryWeapons.clear();
  _currentPrimaryIndex = 0;
  bool needsPrimaryButton = false;
  for (IVehicleWeapon* weapon : vehicle.GetBelow<IVehicleWeapon>()) {
    weapon->Init(_damageHandler, _playerHandler->GetAttackerProvider(), _effectsHandler);
    weapon->Charge();
    (weapon->IsSecondary() ? _secondaryWeapons : _primaryWeapons).emplace_back(weapon);
    needsPrimaryButton |= !weapon->IsSecondary() || weapon->GetTypeId() == IVehicleWeapon::kOnPrimaryButton;
  }
  if (needsPrimaryButton) OnWeaponPrimaryShowEvent();
  if (!_secondaryWeapons.empty()) OnWeaponSecondaryShowEvent();
}

void PlayerVehicleObserver::OnWalking() {
  ClearDriving();
  _eventMachine->FireWalkingStarted();
}

void PlayerVehicleObserver::ClearDriving() {
  _bufferedFireUntil = -1;
  _vehicle.Clear();
  _primaryWeapons.clear();
  _secondaryWeapons.clear();
  OnWeaponPrimaryHideEvent();
  OnWeaponSecondaryHideEvent();
}

bool PlayerVehicleObserver::CanFire() const {
  if (!_vehicle) return false;
  scene::IDamage* damage = _vehicle->GetDamageSystem();
  return !damage || !damage->IsDead();
}

IVehicleWeapon* PlayerVehicleObserver::NextPrimary() const {
  return _primaryWeapons.empty() ? nullptr : _primaryWeapons[_currentPrimaryIndex].Get();
}

void PlayerVehicleObserver::FirePrimary() {
  if (!CanFire() || _primaryWeapons.empty()) return;
  IVehicleWeapon* weapon = NextPrimary();
  if (!weapon)
    return core::CrashLogger::Log("Fire primary was not allowed: " + _vehicle->GetVehicleGo()->name);
  if (float left = weapon->CooldownLeft(); left > 0) {
    if (left <= FireBufferSeconds) _bufferedFireUntil = TheClock().Time() + left + kBufferGrace;
    return;
  }
  _bufferedFireUntil = -1;
  _currentPrimaryIndex = (_currentPrimaryIndex + 1) % _primaryWeapons.size();
  weapon->Fire();
}

// A shot may end the ride, and with it the lists: hence the indices.
void PlayerVehicleObserver::FireSecondary() {
  for (size_t i = 0; i < _secondaryWeapons.size() && CanFire(); ++i) {
    if (auto* weapon = _secondaryWeapons[i].Get(); weapon && weapon->GetTypeId() < 1) weapon->Fire();
  }
}

void PlayerVehicleObserver::FireExtraSecondary(int typeId) {
  for (size_t i = 0; i < _secondaryWeapons.size() && CanFire(); ++i) {
    if (auto* weapon = _secondaryWeapons[i].Get(); weapon && weapon->GetTypeId() == typeId) weapon->Fire();
  }
}

float PlayerVehicleObserver::SecondaryReload(int typeId) const {
  float left = 0;
  for (const auto& weapon : _secondaryWeapons) {
    if (weapon && weapon->GetTypeId() == typeId) left = std::max(left, weapon->CooldownLeft());
  }
  return left;
}

float PlayerVehicleObserver::PrimaryReload() const {
  const IVehicleWeapon* next = NextPrimary();
  return std::max(next ? next->CooldownLeft() : 0, SecondaryReload(IVehicleWeapon::kOnPrimaryButton));
}

float PlayerVehicleObserver::StompReload() const { return SecondaryReload(IVehicleWeapon::kOnOwnButton); }

void PlayerVehicleObserver::UpdateFrame() {
  if (!_vehicle) return;
  _driveTime += TheClock().UnscaledDeltaTime();
  if (_bufferedFireUntil > 0) {
    if (TheClock().Time() > _bufferedFireUntil) {
      _bufferedFireUntil = -1;
    } else if (IVehicleWeapon* weapon = NextPrimary(); weapon && weapon->CooldownLeft() <= 0) {
      FirePrimary();
    }
  }
  if (_vehicleInput->GetSecondaryFire()) FireSecondary();
}

static const scene::SceneObject<PlayerVehicleObserver> row(
    "PlayerVehicleObserver", [](scene::GamePlayHandler&) { return std::make_unique<Self>(); },
    [](scene::GamePlayHandler& game, Self& self) {
      self.Init(*game.PlayerMachine, *game.PlayerHandler, game.DamageHandler, game.EffectsHandler,
                *game.EventMachine);
    });

}  // namespace vehicles
