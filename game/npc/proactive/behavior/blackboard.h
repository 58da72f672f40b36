#pragma once
// What all proactive people of a scene know together: the time, who does what already, whom somebody has claimed,
// whether the player is to be left alone, and what lies about.

#include <map>
#include <vector>

#include "engine/async/routine.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/npc/proactive/behavior/behavior_tuning.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class CoinsHandler;
class EffectsHandler;
class GamePlayHandler;
struct EffectEvent;
}  // namespace scene
namespace state {
class GameMachine;
}

namespace npc {

class PathHandler;
class Proactive;
struct NpcRemoteConfig;

// Each holds those who do one kind of thing right now.
enum class BlackboardList {
  Attackers,
  Followers,
  FightBackers,
  WanderersNearPlayer,
  Curious,
  NpcFollowers,
  WanderersNearNpc,
  NpcAttackers,
  VehicleAttackers,
  TreasureHunters
};

class Blackboard : public BehaviorTuning {
 public:
  using Node = engine::Node;
  using Vec3 = engine::Vec3;
  using List = BlackboardList;

  struct Links {
    scene::GamePlayHandler& gamePlayHandler;
    state::GameMachine& gameMachine;
    player::PlayerHandler& playerHandler;
    PathHandler& pathHandler;
    core::RegistrationProvider& registrationProvider;
    scene::CoinsHandler& coinsHandler;
    scene::EffectsHandler& effectsHandler;
  };

  static inline float Time = 0;  // seconds of game time; the handler keeps it going
  static void SetTime(float time) { Time = time; }
  static const NpcRemoteConfig& Config();

  explicit Blackboard(const Links& links) : _links(links) {}
  void Starting(float startTime);
  bool IsStarted() const { return _isStarted; }
  void SetSafeZones(std::vector<Vec3> positions) { _safeZones = std::move(positions); }
  void SetLastAttackTime() { _lastAttackTime = Time; }
  void SetLastFollowTime() { _lastFollowTime = Time; }

  // --- who is there, and who does what ---
  void RegisterUnit(Proactive& role);
  void UnRegisterUnit(Proactive& role);
  const std::vector<Proactive*>& Units() const { return _allUnits; }
  void AddNpcToList(List list, Proactive& role);
  void RemoveNpcFromList(List list, Proactive& role);
  int GetCountInList(List list) const;

  // --- claims: whoever is busy with somebody, that somebody, and what is being stared at ---
  void AddObservable(Node* node);
  void RemoveObservable(const Node* node);
  void ClearObservables() { _observables.clear(); }
  bool CanObserve(const Node& node) const;

  // --- is there room for one more, and is it a good moment? ---
  bool CanAttackPlayer() const;
  bool CanAttackNpc() const { return GetCountInList(List::NpcAttackers) < MaxNpcAttackers; }
  bool CanAttackVehicle() const { return GetCountInList(List::VehicleAttackers) < MaxVehicleAttackers; }
  bool CanFightBackPlayer() const { return GetCountInList(List::FightBackers) < MaxPlayerFightBackAttackers; }
  bool CanTreasureHunt() const;
  bool CanFollowPlayer() const;
  bool CanFollowNpc() const { return GetCountInList(List::NpcFollowers) < MaxNpcFollowers; }
  bool CanWanderNearPlayer() const;
  bool CanWanderNearNpc() const { return GetCountInList(List::WanderersNearNpc) < MaxWanderersNearNpc; }
  bool CanCurious() const { return GetCountInList(List::Curious) < MaxCurious; }

  // --- the player ---
  Node* Player() const;  // what others aim at
  int GetPlayerHealth() const;
  bool IsPlayerDead() const { return GetPlayerHealth() < 1; }
  bool IsPlayerAlive() const { return !IsPlayerDead(); }
  bool IsPlayerSafe() const;
  bool IsPlayerWanted() const;
  bool IsPlayerDriver() const;
  bool IsIgnorePlayer() const;  // he has only just come
  bool IsAttackCooldownActive() const;
  bool IsFollowCooldownActive() const;
  bool HasImportantActivity() const;

  // --- searches; null when nothing is within the radius ---
  Node* GetNearestWeapon(Vec3 position, float radius, bool excludeObserved) const;
  Node* GetNearestChest(Vec3 position, float radius, bool excludeObserved) const;
  Node* GetNearestTreasure(Vec3 position, float radius, bool excludeObserved) const;
  // These two look at five colliders, whichever they are.
  Node* GetNearestVehicle(Vec3 position, float radius, bool excludeObserved) const;
  Node* GetNearestNpc(Vec3 position, float radius, bool excludeObserved) const;
  std::vector<Node*> GetCoins() const;
  Vec3 GetNavMeshPosition(Vec3 position) const;  // itself when the mesh is far
  bool GetNavMeshPosition(Vec3 position, Vec3& onMesh) const;

  // --- services ---
  void PlayEffect(const scene::EffectEvent& effect) const;
  engine::RoutineHandle StartWork(engine::Routine routine) const;  // none once the scene is going
  void StopWork(engine::RoutineHandle handle) const;

 private:
  using Nodes = std::vector<engine::Ref<Node>>;
  template <class Range>
  Node* GetNearestObject(const Range& nodes, Vec3 position, float radius, bool excludeObserved) const;
  Node* GetNearestCollider(uint32_t layers, Vec3 position, float radius, bool excludeObserved) const;

  const Links _links;
  std::vector<Proactive*> _allUnits;
  std::map<List, std::vector<Proactive*>> _lists;
  Nodes _observables, _chests, _weapons;
  std::vector<Vec3> _safeZones;
  float _startTime = 0, _lastAttackTime = 0, _lastFollowTime = 0;  // 0: never
  bool _isStarted = false;
};

}  // namespace npc
