#pragma once
// Drives along his path until the wanted player is near and in plain view; then he stops, turns the turret and fires.

#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/ai/quarry.h"
#include "game/vehicles/features/weapons/ai_gunnery.h"

namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene

namespace vehicles {

class TankDriverBrain : public GroundVehicleDriverBrain {
 public:
  TankDriverBrain(const DriverSettings* settings, Quarry player)
      : GroundVehicleDriverBrain(settings), _player(std::move(player)) {}
  // He does nothing before.
  void Init(TankTurret& turret, scene::DamageHandler* damageHandler, scene::EffectsHandler* effectsHandler);

 protected:
  void Update(float deltaTime) override;

 private:
  bool CanShoot();
  void Engage(float deltaTime);

  Quarry _player;
  engine::Ref<TankTurret> _turret;
  float _nextShootCheckTime = 0;  // game time
  bool _canShoot = false;         // by the last look
};

}  // namespace vehicles
