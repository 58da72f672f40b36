#pragma once
// How bodies that run into somebody hurt him: by his body areas, or by trigger colliders where he has none. One body
// hurts him at most once a second. Outside the gameplay scene nothing does.

#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"

namespace scene {
class DamageHandler;
class IDamage;
}  // namespace scene

namespace npc {

class BodyAreas;
class NpcBrain;

class HitTimes {
 public:
  static constexpr float HitDelay = 1;  // s
  bool TryHit(int bodyId);              // false when that one has hit a moment ago
  void Clear() { _times.clear(); }

 private:
  std::unordered_map<int, float> _times;
};

// Beside the brain. It gives each body area a NpcAiDamageAreaExtension.
class NpcAiLocationBasedDamageExtension : public engine::Component {
 public:
  NpcAiLocationBasedDamageExtension(NpcBrain& brain, const BodyAreas& areas) : _ai(brain), _areas(areas) {}
  bool CheckHitPossibility(int bodyId) { return _hitterTimes.TryHit(bodyId); }
  void OnCreated() override;

 private:
  NpcBrain& _ai;
  const BodyAreas& _areas;
  HitTimes _hitterTimes;
};

class NpcAiDamageAreaExtension : public engine::Component {
 public:
  NpcAiDamageAreaExtension(scene::DamageHandler& handler, NpcAiLocationBasedDamageExtension& owner,
                           NpcBrain& brain)
      : _damageHandler(handler), _damageExtension(owner), _ai(brain) {}
  NpcBrain& AISystem() const { return _ai; }
  void OnContactEnter(const engine::Contact& contact) override;

 private:
  scene::DamageHandler& _damageHandler;
  NpcAiLocationBasedDamageExtension& _damageExtension;
  NpcBrain& _ai;
};

// On the node of the trigger colliders, or of their body.
class NpcAiRigidbodyHitExtension : public engine::Component {
 public:
  NpcAiRigidbodyHitExtension(NpcBrain& brain, scene::IDamage& damage,
                             std::vector<engine::Collider*> hitColliders)
      : _ai(brain), _damage(damage), _hitColliders(std::move(hitColliders)) {}
  void OnCreated() override;
  void OnStarted() override { StartCoroutine(ArmNextFrame()); }
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Routine ArmNextFrame();
  void Arm();

  NpcBrain& _ai;
  scene::IDamage& _damage;
  std::vector<engine::Collider*> _hitColliders;
  HitTimes _hitTimes;
};

}  // namespace npc
