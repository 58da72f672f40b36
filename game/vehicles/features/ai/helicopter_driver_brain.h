#pragma once
// The pilot of the police's helicopter. He flies along his waypoints and climbs over what is in the way; once the
// wanted player is in range and in plain view, he hovers, points the laser at him and fires.

#include "game/vehicles/features/ai/driver_brain.h"
#include "game/vehicles/features/ai/quarry.h"
#include "game/vehicles/features/weapons/ai_gunnery.h"

namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene

namespace vehicles {

class HelicopterController;

class HelicopterDriverBrain : public DriverBrain {
 public:
  HelicopterDriverBrain(const DriverSettings* settings, Quarry player)
      : DriverBrain(settings), _player(std::move(player)) {}
  // He does nothing before.
  void Init(PoliceHelicopter& helicopter, scene::DamageHandler* damageHandler,
            scene::EffectsHandler* effectsHandler);

  void OnExitVehicle() override;

 protected:
  void Update(float deltaTime) override;

 private:
  // Whether something is in the way, seen by a ray now and then.
  struct Lookout {
    float untilNextRay = 0;  // seconds
    bool isObstacle = false;
  };

  bool TryEngage();
  void FollowPath();
  float HighestRoofTowards(engine::Vec3 waypoint) const;
  bool IsClear(Lookout& lookout, engine::Vec3 from, engine::Vec3 direction, float distance) const;
  void Command(float lift, float turn, float forward);
  float LiftTowards(float height) const;
  float TurnTowards(engine::Vec3 point) const;
  float ForwardAcceleration(float turn, float distanceLeft) const;

  Quarry _player;
  engine::Ref<PoliceHelicopter> _helicopter;
  engine::Ref<HelicopterController> _controller;
  Lookout _toTarget, _ahead;
  float _untilNextRoof = 0;       // seconds
  float _roofHeight = 0;          // of what lies below and ahead
  bool _isTargetReached = false;  // he has fought since he last followed his path
};

}  // namespace vehicles
