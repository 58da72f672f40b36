#include "game/wanted/zones/zone_soldiers.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/wanted/zones/zone_view.h"
#include "game/wanted/zones/zones_settings.h"

namespace wanted {

using engine::Node;
using engine::TheClock;
using engine::Vec3;

namespace {

float DistanceOf(const ZoneSoldier& soldier, Vec3 point) {
  return Vec3::Distance(soldier.Unit()->Position(), point);
}

template <class T>
bool Contains(const std::vector<T*>& list, const T* item) {
  return std::ranges::find(list, item) != list.end();
}

}  // namespace

ZoneSoldiers::ZoneSoldiers(ZoneView& view, const ZoneSoldiersSettings& settings,
                           npc::UnitManager<npc::HumanBotUnit>& manager, player::PlayerHandler& player,
                           std::function<bool()> isOwned, std::function<Bots()> getBots)
    : _view(view),
      _settings(settings),
      _player(player),
      _isOwned(std::move(isOwned)),
      _getBots(std::move(getBots)) {
  AddPosts(view.SoldierPoints.Get(), false, manager);
  AddPosts(view.TowerSoldierPoints.Get(), true, manager);
}

void ZoneSoldiers::AddPosts(const Node* parent, bool areTowers,
                            npc::UnitManager<npc::HumanBotUnit>& manager) {
  if (!parent) return;
  for (const auto& post : parent->Children()) {
    if (!post->IsActiveSelf()) continue;
    ZoneSoldier& soldier =
        *_soldiers.emplace_back(std::make_unique<ZoneSoldier>(*post, areTowers, _settings, manager));
    soldier.OnHurt.Add(this, &ZoneSoldiers::OnSoldierHurt);
    soldier.OnKilled.Add(this, &ZoneSoldiers::OnSoldierKilled);
  }
}

void ZoneSoldiers::AddListeners() {
  _spawnToken.Renew();
  _player.OnPlayerDeadEvent.Add(this, &ZoneSoldiers::OnPlayerDead);
  _player.OnPlayerTeleportedEvent.Add(this, &ZoneSoldiers::OnPlayerTeleported);
}

void ZoneSoldiers::RemoveListeners() {
  _player.OnPlayerDeadEvent.Remove(this, &ZoneSoldiers::OnPlayerDead);
  _player.OnPlayerTeleportedEvent.Remove(this, &ZoneSoldiers::OnPlayerTeleported);
  _spawnToken.Cancel();
  if (_view) _view->SetAlarm(false);
  for (const auto& soldier : _soldiers) soldier->Release();
}

void ZoneSoldiers::ExtendAttack() { _attackedUntilTime = TheClock().Time() + _settings.LoseTargetSeconds; }

void ZoneSoldiers::OnSoldierHurt(Node* attacker) {
  if (_player.IsPlayerDamageSource(attacker)) ExtendAttack();
}

void ZoneSoldiers::OnPlayerDead() {
  _isPlayerDown = true;
  _attackedUntilTime = -std::numeric_limits<float>::infinity();
}

void ZoneSoldiers::UpdateFrame() {
  for (const auto& soldier : _soldiers) soldier->UpdateFrame(TheClock().DeltaTime());
  if (_soldiers.empty() || TheClock().Time() < _nextCheckTime) return;
  _nextCheckTime = TheClock().Time() + _settings.CheckInterval;
  if (const Node* player = _player.GetMovingTransform()) Check(player->Position());
}

// --- the check ---

void ZoneSoldiers::Check(Vec3 player) {
  const Situation now = Look(player);
  auto isNearHim = [&](const auto& soldier) {
    return soldier->IsAlive() && DistanceOf(*soldier, player) <= _settings.LoseTargetDistance;
  };
  if (now.isAttacked && std::ranges::any_of(_soldiers, isNearHim)) ExtendAttack();
  for (const auto& soldier : _soldiers) Process(*soldier, now);
  Report(now);
}

ZoneSoldiers::Situation ZoneSoldiers::Look(Vec3 player) const {
  Situation now;
  now.player = player;
  now.playerDistance = _view->GetDistance(player);
  now.isOwned = _isOwned();
  now.isPlayerDown = _isPlayerDown || _player.GetHealth() < 1;
  now.isAttacked = TheClock().Time() <= _attackedUntilTime;
  if (_getBots) now.bots = _getBots();
  for (Node* bot : now.bots) {
    if (_view->GetDistance(bot->Position()) <= 0) now.intruders.push_back(bot);
  }
  now.warning = ChooseWarning(now);
  return now;
}

std::vector<ZoneSoldier*> ZoneSoldiers::ChooseWarning(const Situation& now) const {
  const bool isAtTheFence = now.playerDistance > 0 && now.playerDistance <= _settings.WarnDistance;
  if (!isAtTheFence || now.isOwned || now.isPlayerDown || now.isAttacked) return {};
  std::vector<ZoneSoldier*> nearest;
  for (const auto& soldier : _soldiers) {
    if (soldier->CanWarn() && DistanceOf(*soldier, now.player) <= _settings.WarnRadius)
      nearest.push_back(soldier.get());
  }
  std::ranges::stable_sort(nearest, {},
                           [&](const ZoneSoldier* soldier) { return DistanceOf(*soldier, now.player); });
  nearest.resize(std::min(nearest.size(), size_t(std::max(0, _settings.WarnCount))));
  return nearest;
}

void ZoneSoldiers::Process(ZoneSoldier& soldier, const Situation& now) {
  if (soldier.IsSpawning() || soldier.IsClimbing()) return;
  const bool isPlayerNear = Vec3::Distance(soldier.Post(), now.player) <= _settings.ActiveRadius;
  if (!soldier.Unit()) {
    if (isPlayerNear) npc::SpawnTasks::Observe(soldier.Spawn(_spawnToken.Token()));
    return;
  }
  if (soldier.IsAlive() && soldier.Unit()->IsOnNavMesh()) {
    Command(soldier, now);
    if (soldier.IsChasing() || soldier.IsRunningHome()) return;
  }
  if (!isPlayerNear) soldier.Release();
}

void ZoneSoldiers::Command(ZoneSoldier& soldier, const Situation& now) const {
  if (ShouldChasePlayer(soldier, now)) {
    soldier.ChasePlayer(_player.GetAttacker());
  } else if (Node* intruder = PickIntruder(soldier, now)) {
    soldier.ChaseIntruder(*intruder);
  } else if (soldier.IsChasing()) {
    soldier.ReturnHome(_view->GetDistance(soldier.Unit()->Position()) > _settings.RunHomeDistance);
  } else if (Contains(now.warning, &soldier)) {
    soldier.Warn(_player.GetAttacker());
  } else if (soldier.IsWarning()) {
    soldier.StopWarning();
  } else if (soldier.IsReturning()) {
    soldier.TryFinishReturning();
  }
}

bool ZoneSoldiers::ShouldChasePlayer(const ZoneSoldier& soldier, const Situation& now) const {
  if (now.isOwned || now.isPlayerDown) return false;
  if (now.playerDistance <= 0 || now.isAttacked) return true;
  return soldier.IsChasingPlayer() && now.playerDistance <= _settings.ChaseDistance;
}

Node* ZoneSoldiers::PickIntruder(const ZoneSoldier& soldier, const Situation& now) const {
  Node* his = soldier.Intruder();
  if (Contains(now.bots, his) && _view->GetDistance(his->Position()) <= _settings.ChaseDistance) return his;
  auto nearest = std::ranges::min_element(now.intruders, {},
                                          [&](Node* bot) { return DistanceOf(soldier, bot->Position()); });
  return nearest == now.intruders.end() ? nullptr : *nearest;
}

void ZoneSoldiers::Report(const Situation& now) {
  bool isWarning = false, isAlarm = false, isChasingPlayer = false;
  for (const auto& soldier : _soldiers) {
    isWarning |= soldier->IsWarning();
    isAlarm |= soldier->RaisesAlarm();
    isChasingPlayer |= soldier->RaisesAlarm() && soldier->IsChasingPlayer();
  }
  _view->SetAlarm(isAlarm);

  const ZoneType zone = _view->Type;
  if (!std::exchange(_wasWarning, isWarning) && isWarning) OnStepEvent({ZoneStep::SoldiersWarning, zone});
  if (!std::exchange(_wasAlarm, isAlarm) && isAlarm) {
    OnStepEvent({.Step = ZoneStep::Alarm, .Zone = zone, .Reason = isChasingPlayer ? "player" : "bot"});
  }
  if (std::exchange(_wasChasingPlayer, isChasingPlayer) == isChasingPlayer) return;
  if (isChasingPlayer) {
    _chaseStartTime = TheClock().Time();
    _killedInChase = 0;
    return OnStepEvent({ZoneStep::ChaseStart, zone});
  }
  const char* unlessBought = now.isPlayerDown ? "player_died" : "escaped";
  OnStepEvent({.Step = ZoneStep::ChaseEnd,
               .Zone = zone,
               .Reason = now.isOwned ? "zone_bought" : unlessBought,
               .Seconds = WholeSeconds(TheClock().Time() - _chaseStartTime),
               .Count = _killedInChase});
}

}  // namespace wanted
