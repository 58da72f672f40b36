#pragma once
// The pet that is out: one pooled unit round its brain. It keeps how full the pet is, frees it from walls that the mesh
// does not know, and turns the orders of the pet's minds into settings of the brain.

#include "game/npc/brain/brain_types.h"
#include "game/npc/units/unit_base.h"

namespace npc {
class NpcBrain;
}
namespace scene {
class IDamage;
}

namespace pets {

class PetView;

struct PetUnitData {
  int maxHp = 0, currentHp = 0;
  float maxSatiety = 0, currentSatiety = 0;
};

class PetBotUnit : public npc::UnitBase {
 public:
  using Vec3 = engine::Vec3;
  static constexpr float TimeoutTime = 9999;           // s: ends whatever a timer waits for
  static constexpr float BodyClearanceFactor = 0.95f;  // of its half size that is kept clear of walls
  static constexpr int WallProbeDirections = 16;
  static constexpr float WallPushSpeed = 12;                        // m/s
  static constexpr float WallProbeHeights[] = {0.08f, 0.3f, 0.6f};  // of its height

  // --- life ---
  Vec3 Position() const override;
  engine::Quat Rotation() const override;
  void Init(engine::Node& gameObject) override;
  void Respawn(Vec3 position, const engine::Quat& rotation) override;
  void Release() override;
  float Lifetime() const;  // s since its spawn

  // --- its parts; null once its object is gone ---
  PetView* View() const;
  engine::Node* Transform() const;
  npc::NpcBrain* Brain() const;
  scene::IDamage* Damage() const;

  // --- how it is ---
  engine::Node* CurrentTarget() const;
  bool IsAgentActive() const;
  bool IsDead() const override;
  int MaxHp() const;
  int Hp() const;
  float GetHealthPercent() const;  // 0 to 1
  float MaxSatiety = 0, Satiety = 0;

  void InitData(const PetUnitData& data);
  void SetHealth(int maxHealth, int currentHealth);
  void AddHp(int value);
  void DecreaseSatiety(float amount) { Satiety = Satiety > amount ? Satiety - amount : 0; }
  void ResetSatiety() { Satiety = MaxSatiety; }
  void Kill();

  // --- walking ---
  void ChangeDestination(Vec3 position);
  void StopMovement();
  void ResumeMovement();
  void RotateToPosition(Vec3 position, int duration);  // whole seconds
  void SetMovementState(npc::MovementState state);
  void SetWanderDynamic();
  void SetDynamicWanderPosition(Vec3 position);
  void SetWanderCenter(Vec3 center);
  void SetWanderRadius(float radius);
  void ResetBrainTimers();
  void KeepClearOfWalls(float deltaTime);
  bool TryRestoreAgent(float searchRadius);  // true when it stands on the mesh again
  void Teleport(Vec3 position, const engine::Quat& rotation);

  // --- fighting ---
  void SetBehaviour(npc::Behaviour behaviour);
  void SetConfidence(npc::Confidence confidence);
  void OverrideCombatTarget(engine::Node* target);
  void ClearTarget(bool clearFollower);
  void ClearLookAt();
  void DeactivateCombatState();
  void SetAttackReachBonus(float bonus);
  void ApplyAttackReach();
  void ClearState();  // no target, and it wanders again
  void Reset();       // the same, alive and full

 private:
  void MeasureBody();
  void StartAnew();

  engine::Vec2 _bodyHalfSize;  // across and along
  float _bodyHeight = 0;
  float _defaultStoppingDistance = 0, _defaultAttackDistance = 0, _attackReachBonus = 0;
  int _defaultWanderRadius = 0;
  float _spawnTime = 0;  // game time
  bool _lookAtTarget = false;
  engine::Ref<PetView> _view;
  engine::Ref<npc::NpcBrain> _brain;
  engine::Ref<scene::IDamage> _damage;
  mutable Vec3 _lastKnownPosition;
};

}  // namespace pets
