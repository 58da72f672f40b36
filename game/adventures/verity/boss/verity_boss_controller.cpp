/*
 * Brings the boss to its place, decides every frame whether it fights or goes home, and keeps its
 * wounds in the quest record. Spawning is a coroutine that takes a unit from the pool and puts a
 * monster, a view and two listeners on it; damage and death come back through those listeners.
 * UpdateFrame drives the behaviour while the boss lives and, once it is dead, counts down to the
 * return of the unit. Dispose cancels a spawn that is still waiting and gives back what was taken.
 */
#include "game/adventures/verity/boss/verity_boss_controller.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/boss/verity_boss_view.h"
#include "game/adventures/verity/verity_quest_config.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/roles/scripted/monster_roles.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"

namespace adventures {

using engine::Ref;
using engine::Task;
using engine::Vec3;
using npc::HumanBotUnit;

VerityBossController::VerityBossController(state::Storage<VerityQuestStorage>& storage,
                                           const VerityBossConfig& config,
                                           npc::UnitManager<HumanBotUnit>& unitManager,
                                           player::PlayerHandler& playerHandler, Vec3 spawnPosition)
    : _storage(storage),
      _config(config),
      _unitManager(unitManager),
      _playerHandler(playerHandler),
      _spawnPosition(spawnPosition) {}

VerityBossController::~VerityBossController() { VerityBossController::Dispose(); }

// --- coming ---

Task<> VerityBossController::Spawn(Ref<VerityBossController> self) {
  // A call while the boss stands, is on its way or is disposed ends at once, so two coroutines
  // cannot fill the same fields.
  if (self->_isSpawned || self->_isSpawning || self->_isDisposed) co_return;
  int& health = self->_storage.GetData().bossHealth;
  // Zero or less on record means a boss with all its health, and that is flushed before the pool
  // is asked for a unit.
  if (health <= 0) health = self->_config.MaxHealth;
  self->_storage.Flush();
  self->_isSpawning = true;
  const engine::CancellationToken ends = self->_spawnCancellation.Token();
  bool isReported = false;
  while (!ends.IsCancelled()) {
    // The error is carried out of the handler because a coroutine may not co_await inside a catch
    // block, and the wait comes below.
    std::exception_ptr error;
    try {
      co_await SpawnOnce(self);
      break;
    } catch (...) {
      error = std::current_exception();
    }
    // The controller may have gone during the wait. If it is still there, whatever the failed
    // attempt left behind is undone before the next one.
    if (!self) co_return;
    self->ForgetMonster();
    self->ReleaseUnit();
    if (ends.IsCancelled()) break;
    // The first failure of this call is logged and the later ones are not, so lasting trouble does
    // not fill the log every ten seconds.
    if (!std::exchange(isReported, true)) core::CrashLogger::LogException(error);
    try {
      co_await engine::Delay(SpawnRetryDelayMilliseconds / 1000.0, engine::TimeKind::Unscaled, ends);
    } catch (const engine::Cancelled&) {
      break;
    }
  }
  if (self) self->_isSpawning = false;
}

Task<> VerityBossController::SpawnOnce(Ref<VerityBossController> self) {
  const engine::CancellationToken ends = self->_spawnCancellation.Token();
  const Ref<npc::UnitManager<HumanBotUnit>> units = self->_unitManager;
  HumanBotUnit* unit = co_await units->PoolAsync(self->_config.BossSettings, self->_spawnPosition, {}, ends);
  // The pool may answer after Dispose has cancelled. The unit then goes straight back through
  // units, which is held apart from self because the destructor cancels too and self may be empty
  // by now.
  if (ends.IsCancelled()) {
    if (units) units->Release(unit);
    throw engine::Cancelled();
  }
  // Stored before SetUp, so that if SetUp throws, ReleaseUnit finds the unit and opens its lock
  // again.
  self->_unit = unit;
  unit->LockRelease();
  self->SetUp();
}

void VerityBossController::SetUp() {
  const int stored = _storage.GetData().bossHealth, health = stored > 0 ? stored : _config.MaxHealth;
  _monster = std::make_unique<npc::VerityMonster>(*_unit, _spawnPosition);
  _monster->Init(health, _config.MaxHealth);
  _unit->SetOptimizationLocked(true);  // nobody puts it to sleep again
  _originalDetectionRadius = int(_unit->Brain()->senses.detectionRadius);
  _view = _unit->Model()->GetFirstBelow<VerityBossView>(true);
  if (_view) {
    _view->Init(_config.MaxHealth);
    _view->SetHealth(health);
    _view->Show();
  }
  _listening.Add(_monster->OnDamagedEvent, this, &VerityBossController::OnMonsterDamaged);
  _listening.Add(_monster->OnDiedEvent, this, &VerityBossController::OnMonsterDied);
  _isSpawned = true;
  _isDead = false;
  // A boss already wounded has had its first wound announced: 60 of 100 gives true, while 100 of
  // 100 gives false and the next blow raises the event.
  _firstDamageReported = stored >= 1 && stored < _config.MaxHealth;
  _releaseTimer = 0;
}

// --- going ---

void VerityBossController::ForgetMonster() {
  // The listeners go first, so disposing the monster cannot call back into the controller.
  _listening.Clear();
  if (_monster) _monster->Dispose();
  _monster.reset();
  _view.Clear();
}

void VerityBossController::ReleaseUnit() {
  // The field is emptied before the release, so a second call finds nothing and the pool does not
  // get the same unit twice. Both locks set while spawning are opened first.
  const Ref<HumanBotUnit> unit = std::exchange(_unit, {});
  if (!unit || !_unitManager) return;
  unit->UnlockRelease();
  unit->SetOptimizationLocked(false);
  _unitManager->Release(unit.Get());
}

void VerityBossController::Dispose() {
  if (std::exchange(_isDisposed, true)) return;
  _spawnCancellation.Cancel();
  ForgetMonster();
  ReleaseUnit();
  _isSpawned = false;
}

// --- every frame ---

void VerityBossController::UpdateFrame() {
  if (!_isSpawned || !_unit) return;
  if (!_isDead) return UpdateBehavior();
  // The dead body stays for UnitReleaseDelay. Emptying _unit afterwards is what turns
  // IsDeathReleaseComplete true.
  _releaseTimer += engine::TheClock().DeltaTime();
  if (_releaseTimer < UnitReleaseDelay) return;
  ReleaseUnit();
  _isSpawned = false;
}

float VerityBossController::DistanceToPlayer() const {
  return Vec3::Distance(_playerHandler.GetPosition(), _unit->Position());
}
float VerityBossController::DistanceToSpawn() const {
  return Vec3::Distance(_spawnPosition, _unit->Position());
}

void VerityBossController::UpdateBehavior() {
  if (_isEnraged) {
    _chaseTimer -= engine::TheClock().DeltaTime();
    if (_chaseTimer <= 0) EndEnragedState();
  }
  // _lastDamageTime starts far in the past, so a boss that was not hit yet does not count as hurt
  // at game time zero.
  const bool isHurt = engine::TheClock().Time() - _lastDamageTime < _config.DamageCooldown;
  if (_isEnraged || isHurt || DistanceToPlayer() < _config.CloseAttackRange) {
    // The exchange starts the music and the attack state once for each change of mode; the
    // following frames of the fight return here.
    if (std::exchange(_isInAttackMode, true)) return;
    if (_view) _view->music->PlayFeedbacks();
    return _monster->SetBasicAttackState(_playerHandler.GetAttacker());
  }
  if (std::exchange(_isInAttackMode, false)) {
    if (_view) _view->music->StopFeedbacks();
    _monster->SetReturnToSpawnState();
    _standsFor = 0;
  }
  // Asked on each frame outside a fight. The time he stands is counted only beyond the stopping
  // distance, since the left side is tested first.
  if (DistanceToSpawn() <= IdleStoppingDistance || StandsInFrontOfIt()) _monster->SetIdleState();
}

// Somebody may have parked on his place.
bool VerityBossController::StandsInFrontOfIt() {
  constexpr float kGivesUp = 3, kMoves = 0.3f;  // s, m/s
  const float delta = engine::TheClock().DeltaTime();
  const Vec3 before = std::exchange(_lastPosition, _unit->Position());
  // The step is measured against the length of the frame: at 60 frames a second he must move more
  // than 5 mm, or the frame is added to his standing time. Over three seconds without a break, he
  // idles where he is.
  _standsFor = Vec3::Distance(before, _lastPosition) > kMoves * delta ? 0 : _standsFor + delta;
  return _standsFor > kGivesUp;
}

void VerityBossController::StartEnragedState() {
  _isEnraged = true;
  _chaseTimer = _config.ChaseDurationAfterDamage;
  // Both ranges are widened together, and EndEnragedState has to put both back.
  _unit->Brain()->senses.detectionRadius = float(_config.EnragedRange);
  _unit->SetChaseDistance(float(_config.EnragedRange));
}

void VerityBossController::EndEnragedState() {
  _isEnraged = false;
  _unit->Brain()->senses.detectionRadius = float(_originalDetectionRadius);
  _unit->ResetChaseDistance();
}

// --- its wounds and its end ---

void VerityBossController::OnMonsterDamaged(int amount) {
  if (amount <= 0) return;  // it has only bumped into something
  _lastDamageTime = engine::TheClock().Time();
  if (!std::exchange(_firstDamageReported, true)) OnBossFirstDamagedEvent();
  if (_isEnraged) {
    _chaseTimer = _config.ChaseDurationAfterDamage;
  } else {
    StartEnragedState();
  }
  int& health = _storage.GetData().bossHealth;
  // A blow of 8 against 5 points left gives 0 and not -3.
  health = std::max(0, health - amount);
  if (health > 0) _storage.RequestFlush();  // else it dies now, and both are written together
  if (_view) _view->SetHealth(health);
}

void VerityBossController::OnMonsterDied(Vec3 position) {
  // Without its new state a boss of no health would come back with all of it.
  const state::Trade death{&_storage};
  _isDead = true;
  _storage.GetData().bossHealth = 0;
  if (_view) _view->Hide(), _view->music->StopFeedbacks();
  // Raised while the trade is still open, so that the new state set by the handlers is written
  // together with the zero health.
  OnBossKilledEvent(position);
}

}  // namespace adventures
