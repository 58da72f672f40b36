#pragma once
// A brain's shot: a tracer that flies straight on and hurts the first one it meets, but none of the shooter's faction.

#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/npc/brain/npc_targets.h"

namespace npc {

class RangedAbility;

class NpcProjectile : public engine::Component {
 public:
  struct Shot {
    const RangedAbility* ability = nullptr;
    engine::Ref<NpcBrain> shooter;
    Target target;
    int damage = 0;
  };
  static NpcProjectile& Fire(const Shot& shot, engine::Vec3 from, engine::Vec3 direction);

  bool HasCollided() const { return _hasCollided; }
  engine::Vec3 Position() const {
    return _position;
  }  // after the last step; its node is shown between the steps

  void OnFixedUpdate() override;
  void OnUpdate() override;

 private:
  bool Meets(const engine::Hit& hit);
  void Land(const Target& victim, engine::Vec3 point);

  Shot _shot;
  engine::Vec3 _position, _before, _direction;
  float _age = 0;
  bool _hasCollided = false;
};

// Beside a projectile: stops it at walls and props, with a bullet's impact.
class NpcAiProjectileCoverExtension : public engine::Component {
 public:
  void OnEnabled() override { _hasLastPosition = false; }
  void OnFixedUpdate() override;
  int UpdateOrder() const override { return -1; }  // sees the muzzle, before the first step

 private:
  engine::Ref<NpcProjectile> _projectile;
  engine::Vec3 _lastPosition;
  bool _hasLastPosition = false;
};

}  // namespace npc
