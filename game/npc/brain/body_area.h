#pragma once
// The parts of a body that can be hit. A BodyArea lies on the node of each of their colliders.

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/npc/brain/brain_types.h"
#include "game/player/health/i_damageable.h"

namespace npc {

class NpcBrain;

// What the event hub is told of each hit.
struct LocationAreaDamage {
  std::string name;  // of the area: "Head"
  engine::Node* attacker = nullptr;
  engine::Node* target = nullptr;
  TargetType targetType = TargetType::None;  // of the attacker
  float damageMultiplier = 1;
  int amount = 0;  // hit points, times that
};

// Beside the brain of whom a mission or a job asks the player to beat, whether he fights back or runs.
class Quarry : public engine::Component {
 public:
  static void Mark(NpcBrain& brain, bool isOne);
  static bool Is(const NpcBrain& brain);
};

class BodyArea : public engine::Component, public player::IDamageable {
 public:
  BodyArea(NpcBrain& brain, std::string name, float damageMultiplier = 1,
           core::EffectName impactEffect = core::EffectName::None);

  const std::string name;
  float damageMultiplier;
  core::EffectName impactEffect;

  NpcBrain* Brain() const;  // null once it is gone
  bool IsWorthAShot() const override;
  bool IsFoe() const override;
  void Damage(int amount, TargetType attackerType, engine::Node* attacker, int ragdollForce = 0,
              bool critical = false);
  void CreateImpactEffect(engine::Vec3 point) const;

 private:
  engine::Ref<NpcBrain> _brain;
};

// Beside the brain: all its areas.
class BodyAreas : public engine::Component {
 public:
  std::vector<engine::Ref<BodyArea>> areas;
};

}  // namespace npc
