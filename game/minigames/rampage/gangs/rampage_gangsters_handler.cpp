/*
 * Takes a gangster from a request to a fighting unit and back to the pool. A request waits in a
 * queue, a routine looks for ground that can be reached, a task loads the unit, and the callback
 * in the request gives him his role. From then on he is in _active, after his death in _dead, and
 * at last in _free for reuse. A version number shared by these steps voids whatever was begun
 * before StopSpawning. Init has to run again after a fight, because the start of one drops the
 * subscriptions through which a glow gets its group.
 */
#include "game/minigames/rampage/gangs/rampage_gangsters_handler.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/time/coroutine_handler.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/gangs/rampage_level_handler.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"

namespace minigames {

using engine::Node;
using engine::Ref;
using engine::Routine;
using engine::Vec3;
using engine::Wait;
using npc::HumanBotUnit;
using Self = RampageGangstersHandler;

namespace {

float Now() { return engine::TheClock().Time(); }

bool IsThere(const HumanBotUnit* unit) { return unit && unit->IsSpawned() && unit->Model() && unit->Brain(); }

const RampageRemoteConfig& Rules() { return core::ConfigProvider::Config->RampageConfig; }

}  // namespace

Self::RampageGangstersHandler(Links links)
    : _links(std::move(links)), _state(_links.miniGames.RampageState) {}
Self::~RampageGangstersHandler() = default;

void Self::Init(Views triggers) {
  if (_isDisposed) return;
  StopSpawning();
  _listeningToViews.Clear();
  _triggers = std::move(triggers);
  for (const auto& view : _triggers) {
    if (!view) continue;
    _listeningToViews.Add(view->OnEnabledEvent, this, &Self::SpawnInitialGangsters);
    _listeningToViews.Add(view->OnDisabledEvent, [this](RampageTriggerView& left) {
      // The glow of the fight keeps its gangsters when it is switched off; those of another glow
      // go with it.
      if (_isDisposed || left.Id() == _links.triggerId()) return;
      ReleaseWhere([&](const Gangster& gangster) { return gangster.TriggerId() == left.Id(); });
    });
  }
}

void Self::Dispose() {
  if (std::exchange(_isDisposed, true)) return;
  _listeningToViews.Clear();
  ClearData();
}

// Spawning stops before the release, or a unit still on its way could join _active after everybody
// had gone. The unit count is reset too, so SetUnitsCount has to come after this.
void Self::ClearData() {
  _links.coroutines.StopCoroutine(std::exchange(_attackJob, {}));
  StopSpawning();
  ReleaseAllUnits();
  _isBossWanted = _hasBossDied = false;
  _unitDeathData = {};
}

// --- coming, one after another ---

RampageTriggerView* Self::FindView(int triggerId) const {
  auto found =
      std::ranges::find_if(_triggers, [=](const auto& view) { return view && view->Id() == triggerId; });
  return found == _triggers.end() ? nullptr : found->Get();
}

// There are two ways in: the glow is active and unlocked, or the fight belongs to it. The second
// is needed because RampageHandler disables the triggers when a fight is entered, and
// reinforcements still have to come.
bool Self::CanSpawnInTrigger(int triggerId) const {
  const RampageTriggerView* view = _isDisposed ? nullptr : FindView(triggerId);
  if (!view) return false;
  if (view->IsActiveNow() && !view->IsLocked()) return true;
  return _state.IsActive() && triggerId == _links.triggerId();
}

bool Self::IsCurrent(const Request& request, int version) const {
  return version == _version && request.target && CanSpawnInTrigger(request.triggerId);
}

// True means only that the request is queued. The unit comes later, or not at all if the request
// is no longer current by then.
bool Self::StartSpawnGangster(const Request& request) {
  if (!request.unit || !request.target || !CanSpawnInTrigger(request.triggerId)) return false;
  _spawnQueue.push_back(request);
  if (!_processJob) _processJob = _links.coroutines.StartCoroutine(ProcessSpawnQueue(_version));
  return true;
}

// The task in CompleteSpawn has no handle to stop, so the raised version tells it that it is late.
// Begun with version 4 and waking at version 5, it gives its unit back and leaves _isPlacing
// alone, which may by now belong to a newer placement. That is why the flag is lowered here.
void Self::StopSpawning() {
  ++_version;
  _spawnQueue.clear();
  _isPlacing = false;
  _links.coroutines.StopCoroutine(std::exchange(_processJob, {}));
  _links.coroutines.StopCoroutine(std::exchange(_spawnJob, {}));
}

// Places one gangster at a time: _isPlacing is raised for each request, and the loop waits until
// the placement lowers it. The frame waited at the start lets a caller queue a whole group before
// the first is taken.
Routine Self::ProcessSpawnQueue(int version) {
  const Ref self(this);
  co_yield Wait::Frame();
  while (self && version == _version && !_spawnQueue.empty()) {
    const Request request = _spawnQueue.front();
    _spawnQueue.pop_front();
    _isPlacing = true;
    _spawnJob = _links.coroutines.StartCoroutine(SpawnAroundTarget(request, version));
    while (self && version == _version && _isPlacing) co_yield Wait::Frame();
  }
  if (self && version == _version) _processJob = {};
}

// Draws a point on the circle around the target, up to 5 times and a second apart. The target's
// position is read anew each time, so a running player is followed. After four failed draws the
// fifth can fall back on OpenGround, which always gives a place, so the loop cannot go on for
// ever.
Routine Self::SpawnAroundTarget(Request request, int version) {
  const Ref self(this);
  for (int tries = 1;; ++tries) {
    if (!self || !IsCurrent(request, version)) break;
    const float turn = engine::TheRandom().Range(0.0f, 360.0f);
    const Vec3 drawn = request.target->Position() + engine::Quat::Yaw(turn).Forward() * request.radius;
    std::optional<Vec3> place = FindGround(drawn, MaxErrorDistance);
    if (!place && tries == MaxFindPositionTries) place = OpenGround(request);
    if (place) {
      // The placement is not over here: _isPlacing stays up until CompleteSpawn has finished, so
      // the queue waits for the loading too.
      npc::SpawnTasks::Observe(CompleteSpawn(request, *place + Vec3::Up() * 0.05f, version));
      co_return;
    }
    co_yield Wait::Seconds(SpawnInterval);
  }
  if (self && version == _version) _isPlacing = false;
}

// The player may be in the air or on a roof; the glow lies on open ground.
Vec3 Self::OpenGround(const Request& request) const {
  const RampageTriggerView* view = FindView(request.triggerId);
  const Vec3 glow = view ? view->GetNode().Position() : request.target->Position();
  const float turn = engine::TheRandom().Range(0.0f, 360.0f);
  const Vec3 drawn = glow + engine::Quat::Yaw(turn).Forward() * _links.settings.SpawnRadiusAroundAura;
  return FindGround(drawn, MaxErrorDistance).value_or(glow);
}

// Takes the walkable position nearest to the point, then the pavement node nearest to that, and
// asks for a path from the pavement to the position. A spot that no path joins to the street gives
// nothing.
std::optional<Vec3> Self::FindGround(Vec3 position, float reach) const {
  constexpr float kError = 1;  // metres
  Vec3 place;
  if (!_links.paths.GetNearestGroundPedestrianPosition(position, place, reach)) return std::nullopt;
  const std::optional<Vec3> street = _links.paths.GetNearestPavementNode(place);
  npc::PathHandler::Path way;
  // The end of the path is checked as well: one that stops 1.4 metres short of the place is
  // refused, one that stops 0.6 metres from it will do.
  const bool leadsThere = street && _links.paths.IsReachableByPedestrian(*street, place, way, kError) &&
                          !way.empty() && Vec3::Distance(way.back(), place) < kError;
  return leadsThere ? std::optional(place) : std::nullopt;
}

engine::Task<> Self::CompleteSpawn(Request request, Vec3 position, int version) {
  const Ref self(this);
  // Taken before the wait, because the unit has to be given back even if the handler is gone when
  // the loading ends.
  npc::UnitManager<HumanBotUnit>& units = _links.units;
  HumanBotUnit* unit = nullptr;
  try {
    unit = co_await units.PoolAsync(request.unit, position, {});
  } catch (...) {
    if (self && version == _version) _isPlacing = false;
    throw;
  }
  if (!self || !IsCurrent(request, version) || !IsThere(unit)) {
    units.Release(unit);
  } else {
    // ReleaseUnit sets this back to 1 before the unit returns to the pool.
    if (_links.levels.IsFirstLevel()) unit->SetDamageMultiplier(_links.levels.BotDamageMultiplier());
    (this->*request.onSpawned)(GetOrCreateGangster(*unit, request), request.target->Position());
  }
  if (self && version == _version) _isPlacing = false;
}

// Roles are reused and live as long as the handler. _gangsters holds them through unique_ptr, so
// the bare pointers in the other lists stay valid when it grows.
Self::Gangster& Self::GetOrCreateGangster(HumanBotUnit& unit, const Request& request) {
  if (_free.empty()) {
    return *_gangsters.emplace_back(
        std::make_unique<Gangster>(*this, unit, request.health, request.triggerId));
  }
  Gangster* gangster = _free.back();
  _free.pop_back();
  gangster->SetUnit(unit, request.health, request.triggerId);
  return *gangster;
}

void Self::Track(Gangster& gangster) {
  if (std::ranges::count(_active, &gangster)) return;
  _active.push_back(&gangster);
}

// --- who stands in the glow ---

void Self::SpawnInitialGangsters(RampageTriggerView& trigger) {
  // A glow that lights up takes over: queued, living and dead gangsters of the earlier group go
  // first.
  if (!CanSpawnInTrigger(trigger.Id())) return;
  StopSpawning();
  ReleaseAllUnits();
  _diedGangsters = _damageTotal = 0;
  for (const RampageUnit& unit : _links.levels.StartUnits()) {
    StartSpawnGangster({unit.unit, trigger.GetNode(), _links.settings.SpawnRadiusAroundAura, unit.healths,
                        trigger.Id(), &Self::OnAuraGangsterSpawned});
  }
}

void Self::OnAuraGangsterSpawned(Gangster& gangster, Vec3 aura) {
  HumanBotUnit& unit = *gangster.HumanBotUnit();
  gangster.OnDamaged.Add(this, &Self::OnGangsterDamaged);
  gangster.OnDied.Add(this, &Self::OnGangsterDied);
  Track(gangster);
  if (unit.IsControlledByEffect()) return;
  gangster.ClearState(float(_links.settings.WanderRadius));
  unit.SetDynamicWanderPosition(aura);
  unit.SetDontAttackBehind(_links.settings.HasDontAttackBehind);
  unit.SetBehaviour(npc::Behaviour::Cautious);
  unit.SetConfidence(npc::Confidence::Foolhardy);
}

// --- the fight ---

Node* Self::PlayerTarget() const {
  const player::PlayerAITarget* target = _links.player.GetPlayerAiTarget();
  return target ? &target->GetNode() : nullptr;
}

void Self::SpawnUnitsOnStartMiniGame(RampageTriggerView* trigger) {
  if (!trigger || !CanSpawnInTrigger(trigger->Id())) return;
  // During the fight a glow that goes on or off must not replace or release anyone; Init
  // subscribes again afterwards.
  _listeningToViews.Clear();
  for (Gangster* gangster : _active) ShowRadarMarker(*gangster, _links.settings.GangsterRadarIcon);
  _attackJob = _links.coroutines.StartCoroutine(KeepAttacking());
  _currentUnitsCount = int(_links.levels.StartUnits().size());
  // The number is fixed before the loop, because SpawnGangster raises _currentUnitsCount. With a
  // limit of 5 and 3 start units, two are ordered and the count goes from 3 to 5.
  for (int more = Rules().unitsCountPerTime - _currentUnitsCount; more > 0; --more) SpawnGangster(trigger);
}

// Uses up one kind in the level's list before it goes on to the next. Those still on their way are
// counted as well, which keeps the limit during loading; a refused request costs the level nobody.
void Self::SpawnGangster(RampageTriggerView* trigger) {
  std::vector<RampageUnit>& units = _links.levels.CurrentLevel.units;
  if (!trigger || _currentUnitsCount >= Rules().unitsCountPerTime) return;
  auto next =
      std::ranges::find_if(units, [](const RampageUnit& one) { return one.unit && one.totalCount > 0; });
  if (next == units.end()) return;
  if (!StartSpawnGangster({next->unit, _links.player.GetMovingTransform(),
                           _links.settings.SpawnRadiusAroundPlayer, next->healths, trigger->Id(),
                           &Self::OnGangsterSpawned}))
    return;
  --next->totalCount;
  ++_currentUnitsCount;
}

void Self::OnGangsterSpawned(Gangster& gangster, Vec3) {
  gangster.OnDamaged.Add(this, &Self::OnGangsterDamaged);
  gangster.OnDied.Add(this, &Self::OnGangsterDied);
  Track(gangster);
  AttackTarget(gangster, PlayerTarget());
  ShowRadarMarker(gangster, _links.settings.GangsterRadarIcon);
}

// _isBossWanted stays up after he has come, so LookAfterTheLost can tell a boss who got lost from
// one not yet called.
void Self::SpawnBoss(RampageTriggerView* trigger) {
  const RampageBoss& boss = _links.levels.CurrentLevel.boss;
  if (!trigger || !boss.unit) return;
  _isBossWanted = StartSpawnGangster({boss.unit, _links.player.GetMovingTransform(),
                                      _links.settings.SpawnRadiusAroundPlayer, boss.healths, trigger->Id(),
                                      &Self::OnBossSpawned});
}

void Self::OnBossSpawned(Gangster& gangster, Vec3) {
  _boss = &gangster;
  gangster.OnDamaged.Add(this, &Self::OnGangsterDamaged);
  gangster.OnDied.Add(this, &Self::OnBossDied);
  Track(gangster);
  AttackTarget(gangster, PlayerTarget());
  ShowRadarMarker(gangster, _links.settings.BossRadarIcon);
  OnBossCame();
}

void Self::AttackTargetAllGangsters(Node* target) {
  for (Gangster* gangster : std::vector(_active)) AttackTarget(*gangster, target);
}

// Can be repeated at will, as KeepAttacking does: whoever already has the player for a target is
// left alone, and one held by an effect is caught in a later round.
void Self::AttackTarget(Gangster& gangster, Node* target) {
  HumanBotUnit* unit = gangster.HumanBotUnit();
  if (_isDisposed || !target || !IsThere(unit) || unit->IsDead() || unit->IsControlledByEffect()) return;
  // Told anew, he would break off his blow, and all would fire at once.
  if (unit->CurrentTarget() && _links.player.IsPlayerDamageable(unit->CurrentTarget())) return;
  gangster.ClearState(float(_links.settings.WanderRadius));
  unit->SetConfidence(npc::Confidence::Foolhardy);
  unit->SetBehaviour(npc::Behaviour::Aggressive);
  unit->SetDontAttackBehind(_links.settings.HasDontAttackBehind);
  unit->OverrideCombatTarget(target);
}

Routine Self::KeepAttacking() {
  const Ref self(this);
  while (self && !_isDisposed) {
    AttackTargetAllGangsters(PlayerTarget());
    LookAfterTheLost();
    co_yield Wait::Seconds(AttackInterval);
  }
}

// Balloons may carry one off, or another feature may take him: he will never be beaten, and the fight must end all the
// same.
void Self::LookAfterTheLost() {
  if (!_state.IsActive() || _hasBossDied) return;
  for (Gangster* gangster : std::vector(_active)) {
    if (IsThere(gangster->HumanBotUnit())) continue;
    if (gangster == _boss) {
      _boss = nullptr;
    } else {
      // One who got lost raises no death event to lower the count, and at the limit SpawnGangster
      // would refuse a replacement.
      --_currentUnitsCount;
    }
    ReleaseUnit(*gangster);
  }
  RampageTriggerView* trigger = FindView(_links.triggerId());
  if (_isPlacing || !_spawnQueue.empty() || !trigger) return;
  if (_isBossWanted && !_boss) return SpawnBoss(trigger);
  if (!_active.empty()) return;
  SpawnGangster(trigger);
  // The queue is still empty if the level has nobody more to send. RampageHandler then calls the
  // boss, even if the damage has not reached his threshold.
  if (_spawnQueue.empty()) OnNobodyLeft();
}

// --- what he does to them ---

void Self::OnGangsterDamaged(Gangster& gangster, int damage, int triggerId) {
  _damageTotal += damage;
  if (_state.IsActive()) {
    _links.levels.SetProgress(_damageTotal);
    return _links.miniGames.RampageUnitDamaged(_damageTotal);
  }
  const npc::NpcBrain* brain = gangster.HumanBotUnit() ? gangster.HumanBotUnit()->Brain() : nullptr;
  if (!brain || !_links.player.IsPlayerDamageable(brain->LastAttacker())) return;
  // Set before the event, so whoever starts the fight on it reads a progress that includes this
  // blow.
  _links.levels.SetProgress(_damageTotal);
  OnStateTriggered(triggerId);
}

// Both death handlers are removed, as the same gangster may be the boss in one life and a common
// one in the next. A handler left in place would act in his next role too.
void Self::StopTracking(Gangster& gangster) {
  std::erase(_active, &gangster);
  gangster.OnDamaged.Remove(this, &Self::OnGangsterDamaged);
  gangster.OnDied.Remove(this, &Self::OnGangsterDied);
  gangster.OnDied.Remove(this, &Self::OnBossDied);
}

void Self::OnGangsterDied(Gangster& gangster, int triggerId) {
  if (triggerId != _links.triggerId() || !std::ranges::count(_active, &gangster)) return;
  ++_diedGangsters;
  StopTracking(gangster);
  --_currentUnitsCount;
  _dead[&gangster] = Now();
  _unitDeathData.CurrentUnitsCount = _links.levels.TotalUnitsCount() - _diedGangsters;
  if (!_state.IsActive()) return;
  _unitDeathData.UnitSettings = gangster.HumanBotUnit()->Template();
  // Comes last, because RampageHandler answers a death with SpawnGangster, and that refuses as
  // long as _currentUnitsCount is at the limit.
  _links.miniGames.RampageUnitDied(_unitDeathData);
}

void Self::OnBossDied(Gangster& gangster, int triggerId) {
  if (triggerId != _links.triggerId()) return;
  ++_diedGangsters;
  // Ends both the refilling in LookAfterTheLost and the escape in CheckDistance, so distance no
  // longer matters.
  _hasBossDied = true;
  _bossPosition = gangster.HumanBotUnit()->Position();
  StopTracking(gangster);
  _dead[&gangster] = Now();
  if (!_state.IsActive()) return;
  _state.Data.Progress = _links.levels.GetCurrentProgressInPercentages();
  _links.miniGames.RampageBossDied(_links.levels.GetRemainingProgressInPercentages());
}

// --- going ---

void Self::ReleaseUnit(Gangster& gangster) {
  // In _free twice, one gangster would be handed to two units.
  if (std::ranges::count(_free, &gangster)) return;
  StopTracking(gangster);
  _dead.erase(&gangster);
  gangster.RemoveListeners();
  // Multiplier and marker belong to this role and not to the unit, so they are taken off before it
  // goes back. One that is no longer spawned is not released again.
  if (HumanBotUnit* unit = gangster.HumanBotUnit()) {
    if (unit->Brain()) unit->SetDamageMultiplier(1);
    HideRadarMarker(*unit);
    if (unit->IsSpawned()) _links.units.Release(unit);
  }
  _free.push_back(&gangster);
}

// Looks only at _active; bodies in _dead lie on until UpdateFrame or ReleaseAllUnits takes them.
// The loop runs over a copy, as ReleaseUnit changes the list.
void Self::ReleaseWhere(const std::function<bool(const Gangster&)>& isIncluded) {
  for (Gangster* gangster : std::vector(_active)) {
    if (isIncluded(*gangster)) ReleaseUnit(*gangster);
  }
}

void Self::ReleaseUnitsExceptTrigger(int triggerId) {
  ReleaseWhere([=](const Gangster& gangster) { return gangster.TriggerId() != triggerId; });
}

void Self::ReleaseAllUnitsExceptBoss() {
  ReleaseWhere([this](const Gangster& gangster) { return &gangster != _boss; });
}

void Self::ReleaseAllUnits() {
  ReleaseWhere([](const Gangster&) { return true; });
  for (const auto& [gangster, time] : std::map(_dead)) ReleaseUnit(*gangster);
  _dead.clear();
  _boss = nullptr;
}

// Who died at 100 seconds lies until 105. If his unit is gone sooner, the gangster is freed at
// once; if it is there and alive, only the entry is dropped.
void Self::UpdateFrame() {
  for (const auto& [gangster, time] : std::map(_dead)) {
    const HumanBotUnit* unit = gangster->HumanBotUnit();
    const bool isDead = IsThere(unit) && unit->IsDead();
    if (isDead && Now() - time < UnitRealizeDelay) continue;
    _dead.erase(gangster);
    if (!IsThere(unit) || isDead) ReleaseUnit(*gangster);
  }
}

// --- running away ---

std::optional<float> Self::ClosestGangsterDistance(Vec3 position) const {
  // Stays empty when no living gangster is there, so a gap between two of them is not taken for an
  // escape.
  std::optional<float> closest;
  for (const Gangster* gangster : _active) {
    const HumanBotUnit* unit = gangster->HumanBotUnit();
    if (!IsThere(unit) || unit->IsDead()) continue;
    const float distance = Vec3::Distance(position, unit->Position());
    if (!closest || distance < *closest) closest = distance;
  }
  return closest;
}

// Measures from the camera. The nearest living gangster must be beyond the limit, and so all of
// them: with a limit of 80 metres, one at 60 keeps the fight going. The routine ends itself once
// it has reported the escape.
Routine Self::CheckDistance(float interval) {
  const Ref self(this);
  while (self && !_isDisposed && _state.IsActive()) {
    if (const engine::Camera* camera = _links.player.GetCurrentCamera()) {
      const std::optional<float> closest = ClosestGangsterDistance(camera->GetNode().Position());
      if (closest && *closest > _links.settings.DistanceExitBattle && !_hasBossDied) {
        _state.Data.Progress = _links.levels.GetCurrentProgressInPercentages();
        _links.miniGames.RampageEscapeBattle();
        co_return;
      }
    }
    co_yield Wait::Seconds(interval);
  }
}

// --- what is seen of them ---

void Self::ShowRadarMarker(Gangster& gangster, const map::RadarPlaceIconData* icon) {
  // The marker stays on the brain's node after a release, so a reused unit may bring one with
  // another icon; it is set up anew and not added twice.
  HumanBotUnit* unit = gangster.HumanBotUnit();
  if (!IsThere(unit)) return;
  Node& node = unit->Brain()->GetNode();
  auto* marker = node.GetComponent<map::RadarTargetEntity>();
  if (!marker) marker = &node.AddComponent<map::RadarTargetEntity>();
  marker->SetVisible(false);
  marker->Configure(icon, false);
  marker->SetVisible(true);
}

void Self::HideRadarMarker(HumanBotUnit& unit) {
  if (!unit.Brain()) return;
  if (auto* marker = unit.Brain()->GetNode().GetComponent<map::RadarTargetEntity>())
    marker->SetVisible(false);
}

scene::PooledItem<scene::Follower>* Self::CreateIcon(Node* head) {
  constexpr float kSize = 0.55f;  // of the story's sign: here many crowd round him
  // A pooled icon may still have the size and target of its last use, so both are set each time.
  auto& icon = _icons.Pool(_links.settings.EnemyIconTemplate);
  icon.GetTransform().SetLocalScale(Vec3::One() * kSize);
  icon.GetItem().SetOffset(IconHeadOffset);
  icon.GetItem().SetTarget(head);
  return &icon;
}

}  // namespace minigames
