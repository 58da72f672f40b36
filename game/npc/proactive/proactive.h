#pragma once
// The role of somebody who lives a life of his own beside the player. His behaviour tree commands him and reads him
// through this alone. It holds his weapons, and remembers who has hurt him.

#include <vector>

#include "engine/data/enum.h"
#include "game/npc/brain/brain_types.h"
#include "game/npc/proactive/npc_weapons.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/objects/pool_handler.h"

namespace player {
class PlayerHandler;
}

namespace npc {

enum class ProactiveState {
  None = -1,
  Idling,
  Wandering,
  Following,
  AttackingMelee,
  AttackingRanged,
  Fleeing,
  WanderingWaypoints,
  Curious,
  TreasureHunt
};

class Proactive : public engine::Tracked {
 public:
  using Node = engine::Node;
  using Vec3 = engine::Vec3;
  using MeleeWeapons = std::vector<engine::Ref<scene::PooledItem<NpcMeleeWeapon>>>;
  using RangedWeapons = std::vector<engine::Ref<scene::PooledItem<NpcRangedWeapon>>>;

  // He needs a melee weapon, be it his fists, and an NpcRig.
  Proactive(HumanBotUnit& npc, player::PlayerHandler& playerHandler, MeleeWeapons meleeWeapons,
            RangedWeapons rangedWeapons);
  void Dispose();  // the weapons go back to their pools

  // --- commands; each ends what he was doing ---
  void AttackMelee(Node& target);
  void AttackRanged(Node& target);
  void Follow(Node& target);
  void Flee(Vec3 position);
  void Curious(Vec3 position);
  void TreasureHunt(Vec3 position);
  void Wander();  // round the player
  void WanderAround(Vec3 position);
  void WanderWaypoints(std::vector<Vec3> positions, WaypointType type);
  void Idle();

  // --- and these go with it ---
  void Jump();  // perhaps: he has few jumps a minute, and takes his time
  void RotateTowards(Node& target, int duration) { _npc->RotateTowards(&target, duration); }
  void RotateTowards(Vec3 position, int duration) { _npc->RotateTowards(position, duration); }
  void StopRotateTowards() { _npc->StopRotateTowards(); }
  void RefreshFollowingStoppingDistance() { _npc->RefreshFollowingStoppingDistance(); }
  HumanBotUnit::WaypointList& GetWaypoints() const { return _npc->GetWaypoints(); }
  void ClearWaypoints() { _npc->ClearWaypoints(); }
  void SetHealth(int health) { _npc->SetStartingHealth(health); }

  // --- who has hurt him lately, and how much in all ---
  bool IsPlayerDamageExpired() const;
  bool IsNpcDamageExpired() const;
  bool HasDamageFromPlayer() const;
  bool HasDamageFromNpc() const;
  float GetPlayerLastDamageAmount() const { return IsPlayerDamageExpired() ? 0 : _lastPlayerDamageAmount; }
  float GetNpcLastDamageAmount() const { return IsNpcDamageExpired() ? 0 : _lastNpcDamageAmount; }
  Node* GetLastNpcAttacker() const { return _lastNpcAttacker.Get(); }

  // --- how he is ---
  HumanBotUnit* GetUnit() const { return _npc.Get(); }
  Node* GetTransform() const { return _npc ? _npc->Model() : nullptr; }
  bool IsAvailable() const { return _npc && _npc->IsValid(); }  // spawned, with body and brain
  Vec3 GetPosition() const { return _npc->Position(); }
  float Distance(Vec3 position) const { return Vec3::Distance(GetPosition(), position); }
  ProactiveState GetState() const { return _state; }
  WanderType GetWanderType() const { return _npc->GetWanderType(); }
  Node* GetTarget() const { return _npc->CurrentTarget(); }
  Node* GetFollowTarget() const { return _npc->CurrentFollowTarget(); }
  Vec3 GetDestination() const { return _npc->SingleDestination(); }
  bool IsOnNavMesh() const { return _npc->IsOnNavMesh(); }
  bool IsReachedDestination() const { return _npc->IsReachedDestination(); }
  bool IsReachedFollower() const { return _npc->IsReachedFollower(); }
  bool IsRotatingTowards() const { return _npc->IsRotatingTowards(); }
  bool IsAttacking() const {
    return _state == ProactiveState::AttackingMelee || _state == ProactiveState::AttackingRanged;
  }
  bool HasRangedWeapon() const { return !_rangedWeapons.empty(); }
  bool IsDead() const { return _npc->IsDead(); }
  bool IsAlive() const { return !IsDead(); }
  float GetDeadTime() const { return _deadTime; }
  // Seconds between the last two ticks of his tree.
  float GetDeltaTime() const { return _deltaTime; }
  void SetDeltaTime(float seconds) { _deltaTime = seconds; }

 private:
  void Reset();
  void ClearState();
  void Move(Vec3 position);
  void SetTemper(Behaviour behaviour);

  void OnWeaponTypeSwitched(WeaponType type);
  void SetMeleeWeapon();
  void SetRangedWeapon();
  void HideWeapons();
  void Hold(scene::PooledObject& weapon, Node* leftGrip);

  void OnDamaged(int amount);
  void UpdatePlayerDamage(float amount);
  void UpdateNpcDamage(Node* attacker, float amount);
  void OnStunned(HumanBotUnit&);
  void OnDead();

  engine::Ref<HumanBotUnit> _npc;
  engine::Ref<NpcRig> _rig;
  player::PlayerHandler& _playerHandler;
  float _defaultStoppingDistance = 0;
  RangedWeapons _rangedWeapons;
  MeleeWeapons _meleeWeapons;
  ProactiveState _state = ProactiveState::None;
  WeaponType _weaponState = WeaponType::Both;  // neither yet

  // Times are those of Blackboard::Time; 0 is never.
  float _lastPlayerDamageTime = 0, _lastPlayerDamageAmount = 0;
  engine::Ref<Node> _lastNpcAttacker;
  float _lastNpcDamageTime = 0, _lastNpcDamageAmount = 0;
  float _firstJumpTime = 0, _nextJumpTime = 0;
  int _jumpCount = 0, _jumpMaxCount = 0;
  float _deadTime = 0, _deltaTime = 0;
};

}  // namespace npc
