#pragma once
// Whom brains can take notice of, and how they see, aim at and hurt a node.

#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {
class Node;
}
namespace scene {
class IDamage;
class ITargetPositionModifier;
}  // namespace scene

namespace npc {

class NpcBrain;

class NpcTargets {
 public:
  // The node that stands for the player. While it is switched off, he is hidden from everybody.
  static void SetPlayer(engine::Node* target);
  static engine::Node* Player();

  // Nobody picks an ignored target by himself. So far nothing in the game asks for that.
  static void Ignore(engine::Node& target);
  static bool IsIgnored(const engine::Node& target);
  static void ClearIgnored();

  // A shot or a blast there, which frightens those who hear it.
  static void MakeNoise(engine::Vec3 place);

  static const std::vector<NpcBrain*>& Brains() { return _brains; }  // all that are switched on

 private:
  friend class NpcBrain;
  static inline std::vector<NpcBrain*> _brains;
};

// Any node with an IDamage or a brain, on it or above it: the player, a person, a car.
class Target {
 public:
  Target() = default;
  explicit Target(engine::Node* node);

  engine::Node* GetNode() const { return _node.Get(); }
  NpcBrain* Brain() const;
  bool IsThere() const;  // switched on and alive
  bool CanBeHurt() const { return _brain.IsAlive() || _damage.IsAlive(); }
  engine::Vec3 AimPoint(engine::Vec3 viewPoint) const;
  void Hurt(int amount, engine::Node* attacker) const;

 private:
  engine::Ref<engine::Node> _node;
  engine::Ref<NpcBrain> _brain;
  engine::Ref<scene::IDamage> _damage;
  engine::Ref<scene::ITargetPositionModifier> _modifier;
};

}  // namespace npc
