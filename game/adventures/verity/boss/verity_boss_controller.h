#pragma once
// The boss that Verity has become. It keeps its wounds between sessions, attacks whoever comes near or has just hurt
// it, and else goes back to the altar.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/adventures/verity/verity_quest_storage.h"
#include "game/core/screens/subscriptions.h"
#include "game/npc/spawning/unit_manager.h"

namespace npc {
class HumanBotUnit;
class VerityMonster;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace state {
template <class T>
class Storage;
}

namespace adventures {

class VerityBossConfig;
class VerityBossView;

class VerityBossController : public engine::Tracked {
 public:
  using Vec3 = engine::Vec3;
  static constexpr int SpawnRetryDelayMilliseconds = 10000;
  static constexpr float UnitReleaseDelay = 3;      // s after its death
  static constexpr float IdleStoppingDistance = 2;  // m

  VerityBossController(state::Storage<VerityQuestStorage>& storage, const VerityBossConfig& config,
                       npc::UnitManager<npc::HumanBotUnit>& unitManager, player::PlayerHandler& playerHandler,
                       Vec3 spawnPosition);
  virtual ~VerityBossController();

  // With the place. The record says already that it has no health left; both are written together.
  engine::Event<Vec3> OnBossKilledEvent;
  engine::Event<> OnBossFirstDamagedEvent;

  // Tries again every ten seconds until it stands there.
  static engine::Task<> Spawn(engine::Ref<VerityBossController> self);
  virtual void UpdateFrame();
  virtual void Dispose();
  bool IsDeathReleasePending() const { return _isDead && _unit; }
  bool IsDeathReleaseComplete() const { return _isDead && !_unit; }
  npc::HumanBotUnit* Unit() const { return _unit.Get(); }

 private:
  static engine::Task<> SpawnOnce(engine::Ref<VerityBossController> self);
  void SetUp();
  void ForgetMonster();
  void ReleaseUnit();

  void UpdateBehavior();
  float DistanceToPlayer() const;
  float DistanceToSpawn() const;
  bool StandsInFrontOfIt();
  void StartEnragedState();
  void EndEnragedState();
  void OnMonsterDamaged(int amount);
  void OnMonsterDied(Vec3 position);

  state::Storage<VerityQuestStorage>& _storage;
  const VerityBossConfig& _config;
  engine::Ref<npc::UnitManager<npc::HumanBotUnit>> _unitManager;
  player::PlayerHandler& _playerHandler;
  const Vec3 _spawnPosition;
  engine::Ref<npc::HumanBotUnit> _unit;
  std::unique_ptr<npc::VerityMonster> _monster;
  engine::Ref<VerityBossView> _view;
  float _releaseTimer = 0, _lastDamageTime = -1e9f, _chaseTimer = 0;  // s, game time, s
  float _standsFor = 0;                                               // s on his way back
  Vec3 _lastPosition;
  int _originalDetectionRadius = 0;  // m
  bool _isSpawned = false, _isSpawning = false, _isDisposed = false;
  bool _firstDamageReported = false, _isDead = false, _isEnraged = false, _isInAttackMode = false;
  engine::CancellationSource _spawnCancellation;
  core::Subscriptions _listening;
};

}  // namespace adventures
