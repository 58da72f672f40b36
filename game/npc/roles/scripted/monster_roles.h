#pragma once
// The monsters of events. Their controller chooses a mode, in every frame if it likes; the role turns each change of
// mode into commands. The controller releases the unit itself.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace npc {

class HumanBotUnit;
class Puppet;

class Monster : public engine::Tracked {
 public:
  static constexpr float StoppingDistance = 2.5f;  // m

  engine::Event<engine::Vec3> OnDiedEvent;  // once, with the place
  engine::Event<int> OnDamagedEvent;        // the amount

  engine::Vec3 Position() const;
  engine::Node* Model() const;
  npc::Puppet* Puppet() const;

 protected:
  explicit Monster(HumanBotUnit& unit);
  void StopListening();
  void ClearState();
  void Enrage();  // clears the state too
  void Attack(engine::Node* target);

  engine::Ref<HumanBotUnit> _unit;

 private:
  void InvokeDied();
  void InvokeDamaged(int amount) { OnDamagedEvent(amount); }
};

// A giant of an invasion.
class MonsterInvader final : public Monster {
 public:
  enum class MonsterState { None, Wander, BasicAttack, SpecialAttack };

  explicit MonsterInvader(HumanBotUnit& unit) : Monster(unit) {}
  void Init(int currentHealth, int maxHealth, engine::Vec3 wanderPosition);

  void SetWanderState(engine::Vec3 position);
  void SetBasicAttackState(engine::Node* target);
  void SetSpecialAttackState(engine::Node* target);
  void CastAttack(engine::Node* target);
  void StopMovement();
  void StopRotateTowards();
  void PlayEmote();  // it roars

 private:
  MonsterState _monsterState = MonsterState::None;
};

// The boss of the Verity quest.
class VerityMonster final : public Monster {
 public:
  enum class MonsterState { None, Idle, BasicAttack, ReturnToSpawn };

  VerityMonster(HumanBotUnit& unit, engine::Vec3 spawnPosition)
      : Monster(unit), _spawnPosition(spawnPosition) {}
  void Init(int currentHealth, int maxHealth);
  void Dispose() { StopListening(); }

  void SetIdleState();
  void SetBasicAttackState(engine::Node* target);
  void SetReturnToSpawnState();

 private:
  engine::Vec3 _spawnPosition;
  MonsterState _monsterState = MonsterState::None;
};

}  // namespace npc
