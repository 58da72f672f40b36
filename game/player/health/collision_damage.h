#pragma once
// Hard knocks hurt the walking player: a car that runs into him, a crate thrown at him.

#include <limits>

#include "engine/scene/component.h"

namespace engine {
class RigidBody;
}

namespace player {

class HealthManager;

class CollisionDamage : public engine::Component {
 public:
  int maxDamage = 100;  // at maxDamageForce; a harder knock does more
  float maxDamageForce = 1000, minDamageForce = 100;
  float damageTimeout = 2;       // seconds from one damage to the next
  float exitedVehicleGrace = 2;  // seconds

  void Init(HealthManager& health);
  // The vehicle that he has just left does him no harm for a moment.
  void IgnoreExitedVehicle(engine::RigidBody* body);

  void OnContactEnter(const engine::Contact& contact) override;

 private:
  bool IsIgnored(engine::RigidBody& body) const;

  engine::Ref<HealthManager> _health;
  engine::Ref<engine::RigidBody> _exitedVehicle;
  float _exitedVehicleUntil = 0;
  float _lastDamageTime = -std::numeric_limits<float>::infinity();
};

}  // namespace player
