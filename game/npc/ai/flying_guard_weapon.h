#pragma once
// The gun of a flying guard. His brain chooses the target; this turns the mounted weapon to where the target will be
// when the shot arrives, and fires once it points there.

#include "engine/scene/component.h"
#include "game/npc/brain/npc_targets.h"
#include "game/scene/damage/i_attacker_provider.h"

namespace vehicles {
class IVehicleWeapon;
}
namespace weapons {
class WeaponFollower;
}

namespace npc {

// Of a guard who flies round a pet egg.
class FlyingGuardWeapon : public engine::Component, public scene::IAttackerProvider {
 public:
  static constexpr float MaxTrackedSpeed = 40;  // m/s; what is faster has jumped

  struct Aiming {
    float range = 18;              // m
    float projectileSpeed = 20;    // m/s
    float fallbackHeight = 1;      // m above a target that offers no aim point
    float velocitySmoothing = 10;  // a second
  };

  FlyingGuardWeapon(NpcBrain& brain, weapons::WeaponFollower& follower, vehicles::IVehicleWeapon& weaponView,
                    engine::Node& muzzle);

  Aiming aiming;
  float Range() const { return aiming.range; }
  void SetTarget(engine::Node* target);  // in place of the brain's, while it is there

  engine::Node* GetAttacker() const override;
  bool IsAttacker(const engine::Node* node) const override;

  void OnUpdate() override;

 private:
  bool TryBind();
  engine::Vec3 TrackAimPoint(engine::Node& target);

  NpcBrain& _brain;
  weapons::WeaponFollower& _follower;
  vehicles::IVehicleWeapon& _weaponView;
  engine::Node& _muzzle;
  engine::Ref<engine::Node> _target, _targetOverride;
  engine::Ref<scene::ITargetPositionModifier> _targetModifier;
  engine::Vec3 _lastAimPoint, _targetVelocity;
  bool _initialized = false;
};

}  // namespace npc
