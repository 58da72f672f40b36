#include "game/wanted/zones/zone_soldier.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/wanted/police/police_world.h"
#include "game/wanted/zones/zones_settings.h"

namespace wanted {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using npc::HumanBotUnit;

namespace {

constexpr float kEndlessChaseDistance = 100000;  // m; it is the zone that calls them back
constexpr float kTowerGroundSearchRadius = 10;   // m
constexpr float kReturnStuckSeconds = 2;
constexpr float kStillDistance = 0.1f;  // m between two checks

// Looked for from below: from the post itself, the nearest place to stand on is the tower's own floor.
Vec3 FootOfTower(Vec3 post) {
  engine::NavHit ground;
  const Vec3 below = post - Vec3::Up() * kTowerGroundSearchRadius;
  const bool isFound = engine::TheNavigation().FindNearest(below, kTowerGroundSearchRadius, 0,
                                                           npc::PathHandler::GroundAreaMask(), &ground);
  return isFound ? ground.position : post;
}

}  // namespace

ZoneSoldier::ZoneSoldier(Node& post, bool isOnTower, const ZoneSoldiersSettings& settings,
                         npc::UnitManager<HumanBotUnit>& manager)
    : _point(post), _isOnTower(isOnTower), _settings(settings), _manager(manager) {}

Vec3 ZoneSoldier::Post() const { return _point->Position(); }
Vec3 ZoneSoldier::Home() const { return _isOnTower ? _groundPoint : Post(); }
bool ZoneSoldier::IsAlive() const { return _unit && !_unit->IsDead(); }

bool ZoneSoldier::CanWarn() const {
  return IsAlive() && _unit->IsOnNavMesh() && !_now.isClimbing && !_now.isChasing && !_now.isReturning &&
         !_now.isRunningHome;
}

// --- coming and going ---

engine::Task<> ZoneSoldier::Spawn(engine::CancellationToken cancellation) {
  const engine::Ref self(this);
  _groundPoint = _isOnTower ? FootOfTower(Post()) : Post();
  _isSpawning = true;
  try {
    HumanBotUnit* unit =
        co_await _manager->PoolAsync(_settings.Unit, _groundPoint, _point->Rotation(), cancellation);
    if (self) Take(*unit);
  } catch (...) {
    if (self) _isSpawning = false;
    throw;
  }
}

void ZoneSoldier::Take(HumanBotUnit& unit) {
  _unit = unit;
  _isSpawning = false;
  _now = {.isAtPost = _isOnTower};
  unit.OnReleaseEvent.Add(this, &ZoneSoldier::OnReleased);
  unit.Brain()->OnDamage.Add(this, &ZoneSoldier::OnDamaged);
  unit.Brain()->OnDeath.Add(this, &ZoneSoldier::OnDied);
  GiveMapIcon(*unit.Model(), "map/icons/enemy");
  unit.SetChaseDistance(kEndlessChaseDistance);
  Calm();
  unit.SetWanderStationary();
  if (_isOnTower) unit.HoldPost(Post(), _point->Rotation());
}

void ZoneSoldier::Release() {
  HumanBotUnit* unit = _unit.Get();
  Forget();
  if (unit && _manager) _manager->Release(unit);
}

void ZoneSoldier::Forget() {
  if (_unit) {
    _unit->HideOnMap();
    _unit->OnReleaseEvent.Remove(this, &ZoneSoldier::OnReleased);
    if (npc::NpcBrain* brain = _unit->Brain()) {
      brain->OnDamage.Remove(this, &ZoneSoldier::OnDamaged);
      brain->OnDeath.Remove(this, &ZoneSoldier::OnDied);
    }
  }
  _unit.Clear();
  _now = {};
}

void ZoneSoldier::OnDamaged(int) { OnHurt(_unit->Brain()->LastAttacker()); }

void ZoneSoldier::OnDied() {
  OnDamaged(0);
  OnKilled();
  _unit->HideOnMap();
  if (_now.isAtPost || _now.isClimbing || _now.isWarning) _unit->LeavePost();
  _now = {};
}

// --- every frame ---

void ZoneSoldier::UpdateFrame(float delta) {
  if (!_unit || !_unit->IsValid()) return Forget();
  if (_unit->IsDead()) return;
  if (_unit->IsKnockedOffPost()) {
    _unit->DropPost();
    _now.isChasing = _now.wasKnockedOff = true;
    _now.isAtPost = _now.isClimbing = _now.isReturning = false;
  } else if (HasGotUpOnHisTower()) {
    RegainPost();
  } else if (_now.isClimbing) {
    Climb(delta);
  } else if (_now.isAtPost || _now.isWarning) {
    TurnToTarget(delta);
  }
  if (_now.isWarning) _unit->Brain()->combat.attackTimer = 0;  // he aims, and never fires
}

bool ZoneSoldier::HasGotUpOnHisTower() const {
  return _isOnTower && _now.wasKnockedOff && !_unit->IsKnockedDown() && !_unit->IsOnNavMesh() &&
         Vec3::Distance(_unit->Position(), Post()) <= _settings.HomeReachDistance;
}

// No path leads from a tower's floor: left to himself he would stand there for good and take no more orders.
void ZoneSoldier::RegainPost() {
  _unit->ReturnFromPost(_groundPoint);  // that is where his agent waits
  _unit->HoldPost(Post(), _unit->Rotation());
  _now.isAtPost = true;
}

void ZoneSoldier::TurnToTarget(float delta) const {
  const Node* target = _unit->CurrentTarget();
  if (!target) return;
  Node& model = *_unit->Model();
  const Vec3 way = (target->Position() - model.Position()).Flat();
  if (way.SqrLength() < 0.01f) return;
  model.SetRotation(
      Quat::RotateTowards(model.Rotation(), Quat::LookRotation(way), _settings.TowerTurnSpeed * delta));
}

void ZoneSoldier::StartClimbing(bool down) {
  _now.isAtPost = false;
  _now.isClimbing = true;
  _now.isClimbingDown = down;
  _now.climbProgress = _now.unreachableTime = 0;
}

void ZoneSoldier::Climb(float delta) {
  _now.climbProgress = std::min(1.0f, _now.climbProgress + delta / _settings.TowerClimbSeconds);
  const float height = _now.isClimbingDown ? 1 - _now.climbProgress : _now.climbProgress;
  _unit->Model()->SetPosition(Vec3::Lerp(_groundPoint, Post(), height));
  if (_now.climbProgress < 1) return;
  _now.isClimbing = false;
  _now.isAtPost = !_now.isClimbingDown;
  if (_now.isAtPost) return;
  _unit->ReturnFromPost(_groundPoint);
  _unit->ResumeMovement();
  _unit->OverrideCombatTarget(_now.target.Get());
}

// --- orders ---

void ZoneSoldier::Calm() const {
  _unit->StopReactionsOnPlayer();
  _unit->SetPlayerRelation(npc::Relation::Neutral);
  _unit->SetBehaviour(npc::Behaviour::Passive);
}

void ZoneSoldier::Chase(Node* target, Node* intruder) {
  StopWarning();
  _now.isReturning = _now.isRunningHome = false;
  const bool isOnIt =
      _now.isChasing && _now.target == target && _unit->CurrentTarget() && !_now.wasKnockedOff;
  if (!isOnIt) {
    _now.target = target;
    _now.intruder = intruder;
    _now.isChasing = true;
    _now.wasKnockedOff = false;
    if (!_now.isAtPost) _unit->ResumeMovement();
    intruder ? _unit->StopReactionsOnPlayer() : _unit->StartReactionsOnPlayer();
    intruder ? _unit->HideOnMap() : _unit->ShowOnMap();
    _unit->SetPlayerRelation(intruder ? npc::Relation::Neutral : npc::Relation::Enemy);
    _unit->SetBehaviour(npc::Behaviour::Aggressive);
    _unit->SetMovementType(npc::MovementState::Run);
    _unit->OverrideCombatTarget(target);
  }
  if (_now.isAtPost) CheckReach();
}

void ZoneSoldier::CheckReach() {
  const npc::NpcBrain& brain = *_unit->Brain();
  const bool isInReach =
      !brain.senses.IsTargetObstructed() && _unit->DistanceFromTarget() <= brain.combat.attackDistance;
  _now.unreachableTime = isInReach ? 0 : _now.unreachableTime + _settings.CheckInterval;
  if (_now.unreachableTime >= _settings.TowerLeaveSeconds) StartClimbing(true);
}

void ZoneSoldier::Warn(Node* player) {
  if (std::exchange(_now.isWarning, true)) return;
  if (!_now.isAtPost) _unit->HoldPost(_unit->Position(), _unit->Rotation());
  _unit->SetPlayerRelation(npc::Relation::Enemy);
  _unit->SetBehaviour(npc::Behaviour::Aggressive);
  _unit->OverrideCombatTarget(player);
  _unit->Brain()->combat.attackTimer = 0;
}

void ZoneSoldier::StopWarning() {
  if (!std::exchange(_now.isWarning, false)) return;
  _unit->ClearTarget();
  _unit->ResetBrainState();
  Calm();
  if (_now.isAtPost) return;
  _unit->ReturnFromPost(_unit->Position());
  _unit->ResumeMovement();
  _unit->SetWanderStationary();
}

void ZoneSoldier::ReturnHome(bool runs) {
  StopWarning();  // one who was knocked down while he warned
  _now.intruder.Clear();
  _now.isChasing = false;
  _unit->ClearTarget();
  _unit->ResetBrainState();
  Calm();
  _unit->HideOnMap();
  if (_now.isAtPost) {
    _now.unreachableTime = 0;
    _unit->SetWanderStationary();
    _unit->HoldPost(Post(), _point->Rotation());
    return;
  }
  _now.isReturning = true;
  _now.isRunningHome = runs;
  _unit->ResumeMovement();
  _unit->SetWanderType(npc::WanderType::Destination);
  _unit->SetDestinationPosition(Home());
  if (runs) _unit->SetMovementType(npc::MovementState::Run);
}

void ZoneSoldier::TryFinishReturning() {
  if (Vec3::Distance(_unit->Position(), Home()) > _settings.HomeReachDistance) return KeepWalkingHome();
  _now.isReturning = _now.isRunningHome = false;
  _unit->SetWanderStationary();
  if (!_isOnTower) return;
  _unit->HoldPost(_groundPoint, _point->Rotation());
  StartClimbing(false);
}

void ZoneSoldier::KeepWalkingHome() {
  if (Vec3::Distance(_unit->Position(), _now.returnLastPosition) > kStillDistance) {
    _now.returnLastPosition = _unit->Position();
    _now.returnStillTime = 0;
  } else if ((_now.returnStillTime += _settings.CheckInterval) >= kReturnStuckSeconds) {
    _now.returnStillTime = 0;
    _unit->ResumeMovement();
    _unit->SetDestinationPosition(Home());
  }
}

}  // namespace wanted
