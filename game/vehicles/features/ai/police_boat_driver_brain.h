#pragma once
// The helmsman of a police boat. Near the wanted player he swings it broadside until one can shoot from its deck,
// stops, and leaves the wheel.

#include <functional>

#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/ai/quarry.h"

namespace vehicles {

class PoliceBoat;

class PoliceBoatDriverBrain : public CarDriverBrain {
 public:
  PoliceBoatDriverBrain(const DriverSettings* settings, Quarry player)
      : CarDriverBrain(settings), _player(std::move(player)) {}
  // Without a boat he only follows his path.
  void Init(PoliceBoat* boat, std::function<bool()> isPlayerSeen);

 protected:
  void Update(float deltaTime) override;
  bool ShouldAvoidObstacle(engine::Collider& obstacle) override;

 private:
  bool IsInReach(engine::Vec3 player) const;
  void TurnAcross(engine::Vec3 player);

  Quarry _player;
  engine::Ref<PoliceBoat> _boat;
  std::function<bool()> _isPlayerSeen;
  float _turnTime = 0;  // seconds
};

}  // namespace vehicles
