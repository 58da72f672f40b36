#pragma once

#include "engine/scene/component.h"

namespace engine {
class RigidBody;
}
namespace scene {
class IDamage;
}

namespace vehicles {

// Crashes cost a vehicle health: by the weight and speed of what runs into it, and a little for walls.
class VehicleCollisionDamageView : public engine::Component {
 public:
  static constexpr float CollisionTimeCooldown = 0.3f;          // seconds; even a gentle touch starts it
  static constexpr float MinimumSpeed = 5, MaximumSpeed = 200;  // m/s
  static constexpr float DamagePerMeter = 0.65f;                // for each m/s
  static constexpr float MassPerMultiplier = 80;                // kg
  static constexpr float StaticDamageMultiplier = 0.2f;

  // While the damage of a crash is being dealt: whether it comes from something too light to knock a car out of
  // traffic.
  bool IsLightContactDamage(const engine::Node* attacker) const {
    return attacker && _lightContactAttacker == attacker;
  }

  void OnCreated() override;
  void OnContactEnter(const engine::Contact& collision) override;

 private:
  void Hurt(int amount, engine::Node* attacker, bool isLightContact);

  engine::Ref<scene::IDamage> _damage;
  engine::Ref<engine::RigidBody> _rigidbody;
  engine::Ref<engine::Node> _lightContactAttacker;
  float _lastHitTime = 0;
};

}  // namespace vehicles
