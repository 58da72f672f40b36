#pragma once
// Hard knocks hurt the walking player, such as a car that runs into him.

#include <limits>

#include "engine/scene/component.h"
#include "game/player/movement/player_settings.h"

namespace engine {
class RigidBody;
}

namespace player {

class HealthManager;

class CollisionDamage : public engine::Component, public KnockSettings {
 public:
  explicit CollisionDamage(const KnockSettings& settings = {}) : KnockSettings(settings) {}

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
