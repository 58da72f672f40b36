#pragma once
// Follows the player's driving: tells the screen what he drives and which weapons it has, and fires them for
// him. Primary weapons take turns; a press that comes a moment too early is kept until the next one is ready.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene

namespace vehicles {

class IEnterableVehicle;
class IVehicleInput;
class IVehicleWeapon;

class PlayerVehicleObserver : public engine::Tracked, public scene::IUpdatable {
 public:
  static constexpr float FireBufferSeconds = 0.5f;

  engine::Event<> OnWeaponPrimaryShowEvent, OnWeaponPrimaryHideEvent;
  engine::Event<> OnWeaponSecondaryShowEvent, OnWeaponSecondaryHideEvent;
  engine::Event<VehicleType> OnVehicleTypeChangedEvent;
  engine::Event<IEnterableVehicle&> OnVehicleEnteredEvent;

  void Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler,
            scene::DamageHandler* damageHandler, scene::EffectsHandler* effectsHandler,
            state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;

  // Seconds until a press fires again: of the button of the primary weapons, and of the robot's stomp.
  float PrimaryReload() const;
  float StompReload() const;
  float DriveTime() const { return _driveTime; }  // seconds of this ride, or of the last one

 private:
  void OnDriving();
  void OnWalking();
  void ClearDriving();
  void TakeWeapons(engine::Node& vehicle);
  bool CanFire() const;
  IVehicleWeapon* NextPrimary() const;
  void FirePrimary();
  void FireSecondary();
  void FireExtraSecondary(int typeId);
  float SecondaryReload(int typeId) const;

  state::PlayerMachine* _playerMachine = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  scene::DamageHandler* _damageHandler = nullptr;
  scene::EffectsHandler* _effectsHandler = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  engine::Ref<IVehicleInput> _vehicleInput;

  engine::Ref<IEnterableVehicle> _vehicle;  // while he drives
  std::vector<engine::Ref<IVehicleWeapon>> _primaryWeapons, _secondaryWeapons;
  size_t _currentPrimaryIndex = 0;
  float _driveTime = 0;
  float _bufferedFireUntil = -1;  // game time; -1: no press is waiting
  core::Subscriptions _listening;
};

}  // namespace vehicles
