/*
 * Runs a pet's body by giving orders to an NPC brain, its walk and its nav agent. Init must come
 * first: it finds the parts and notes the starting distances. Respawn then wakes the body, places
 * it with Teleport and calls Reset, which puts those distances back through ApplyAttackReach and
 * StartAnew, so one body can be released and used again. Many of the getters cope with missing
 * parts, but the orders take the brain for granted.
 */
#include "game/pets/body/pet_bot_unit.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/traffic/path_handler.h"
#include "game/pets/body/pet_view.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace pets {

using engine::Node;
using engine::Vec3;
using npc::BrainWalk;

namespace {

// He always has it before his gun.
bool IsHarmful(Node* attacker) {
  // Used as the brain's damage filter: false for an attacker that belongs to the player. With no
  // game or no player handler, every attacker counts as harmful.
  auto* game = scene::GamePlayHandler::Instance;
  return !game || !game->PlayerHandler || !game->PlayerHandler->IsRelatesToPlayer(attacker);
}

}  // namespace

// --- life ---

PetView* PetBotUnit::View() const { return _view.Get(); }
Node* PetBotUnit::Transform() const { return _view ? &_view->GetNode() : nullptr; }
npc::NpcBrain* PetBotUnit::Brain() const { return _brain.Get(); }
scene::IDamage* PetBotUnit::Damage() const { return _damage.Get(); }

Vec3 PetBotUnit::Position() const {
  // Noted at each call, so once the view is gone callers get the place last asked for.
  if (_view) _lastKnownPosition = _view->GetNode().Position();
  return _lastKnownPosition;
}
engine::Quat PetBotUnit::Rotation() const { return _view ? _view->GetNode().Rotation() : engine::Quat(); }
float PetBotUnit::Lifetime() const { return engine::TheClock().Time() - _spawnTime; }

void PetBotUnit::Init(Node& gameObject) {
  Bind(gameObject);
  _view = gameObject.GetFirstBelow<PetView>(true);
  _brain = gameObject.GetFirstBelow<npc::NpcBrain>(true);
  // View and brain are required. The damage part is not: without it the health getters return 0.
  if (!_view || !_brain) throw engine::InvalidOperation(gameObject.name + " is no pet.");
  // Read before anything here alters them, as Reset and StartAnew return to these values.
  _defaultStoppingDistance = _brain->walk.stoppingDistance;
  _defaultAttackDistance = _brain->combat.meleeDistance;
  _defaultWanderRadius = _brain->walk.wanderRadius;
  _damage = gameObject.GetFirstBelow<scene::IDamage>(true);
  _spawnTime = engine::TheClock().Time();
  _lookAtTarget = _brain->show.useHeadLook;
  // The and-assignment only takes areas away; it never opens one the agent lacked.
  _brain->Agent().areaMask &= npc::PathHandler::GroundAreaMask();
  _brain->fleeHealthPercent = 0;
  _brain->damageFilter = IsHarmful;
  MeasureBody();
}

void PetBotUnit::MeasureBody() {
  const auto* box = _view->GetNode().GetComponent<engine::BoxCollider>();
  // Without a box the half size stays zero, and KeepClearOfWalls then does nothing.
  _bodyHalfSize = {};
  if (!box) return;
  const Vec3 size = box->Size() * _view->GetNode().Scale();
  // x holds half the width and y half the length, both widened or narrowed by the clearance
  // factor.
  _bodyHalfSize = engine::Vec2(size.x, size.z) * (BodyClearanceFactor / 2);
  _bodyHeight = size.y;
}

void PetBotUnit::Respawn(Vec3 position, const engine::Quat& rotation) {
  if (!_root) return;
  if (_view) _view->GetNode().SetPose(position, rotation);  // so that nothing wakes at the old place
  _root->SetActive(true);
  // The pose was set while the body was still off; now that it is active, the agent is warped
  // there too. Reset follows, since it starts a new wander.
  Teleport(position, rotation);
  Reset();
  _spawnTime = engine::TheClock().Time();
  _isSpawned = true;
}

void PetBotUnit::Release() {
  _isSpawned = false;
  // The body is only switched off and kept for the next Respawn.
  if (_root) _root->SetActive(false);
}

// --- how it is ---

Node* PetBotUnit::CurrentTarget() const { return _brain ? _brain->CurrentTarget() : nullptr; }
bool PetBotUnit::IsAgentActive() const { return _brain && _brain->Agent().IsActive(); }
bool PetBotUnit::IsDead() const { return _brain && _brain->IsDead(); }
int PetBotUnit::MaxHp() const { return _damage ? _damage->GetMaxHealth() : 0; }
int PetBotUnit::Hp() const { return _damage ? _damage->GetHealth() : 0; }
float PetBotUnit::GetHealthPercent() const { return _damage ? _damage->GetHealthPercent() : 0; }

void PetBotUnit::InitData(const PetUnitData& data) {
  // Call it after Respawn, whose Reset also runs ResetSatiety and would touch the satiety set
  // here.
  SetHealth(data.maxHp, data.currentHp);
  MaxSatiety = data.maxSatiety;
  Satiety = data.currentSatiety;
}

void PetBotUnit::SetHealth(int maxHealth, int currentHealth) {
  _brain->UpdateHealth(maxHealth, currentHealth);
  _damage->ResetHealth();
}

void PetBotUnit::AddHp(int value) {
  // Zero and negative values do nothing, and the sum stops at the maximum: 90 of 100 plus 20 gives
  // 100.
  if (value > 0) SetHealth(MaxHp(), std::min(Hp() + value, MaxHp()));
}

void PetBotUnit::Kill() {
  _brain->Kill();
  Satiety = 0;
}

// --- walking ---

void PetBotUnit::ChangeDestination(Vec3 position) { _brain->walk.SetDestination(position); }
void PetBotUnit::StopMovement() { _brain->walk.StopMovement(); }

void PetBotUnit::ResetBrainTimers() {
  BrainWalk& walk = _brain->walk;
  // With the waits at zero and the timers at TimeoutTime, no old pause holds up the next walk.
  walk.waypointTimer = walk.stationaryIdleTimer = TimeoutTime;
  walk.stationaryIdleSeconds = walk.waitTime = 0;
}

void PetBotUnit::ResumeMovement() {
  ResetBrainTimers();
  _brain->walk.isMoving = _brain->walk.reachedDestination = true;
  _brain->Animator().parameters.IdleActive = false;
  _brain->walk.ResumeMovement();
}

void PetBotUnit::RotateToPosition(Vec3 position, int duration) {
  _brain->walk.RotateTowards(position, duration);
}
void PetBotUnit::SetMovementState(npc::MovementState state) { _brain->walk.movementState = state; }

void PetBotUnit::SetWanderDynamic() {
  ResumeMovement();
  // The type is changed before the point is made, so that the point suits the new type.
  _brain->walk.ChangeWanderType(npc::WanderType::Dynamic);
  _brain->walk.GenerateWanderPoint();
}

void PetBotUnit::SetDynamicWanderPosition(Vec3 position) { _brain->walk.wanderCenter = position; }
void PetBotUnit::SetWanderCenter(Vec3 center) { _brain->walk.wanderCenter = center; }

void PetBotUnit::SetWanderRadius(float radius) {
  // 2.5 becomes 2 and 3.5 becomes 4. The default changes too, or the next StartAnew would bring
  // back the old radius.
  _defaultWanderRadius = _brain->walk.wanderRadius = int(std::nearbyint(radius));  // halves to even
}

// A long beast would poke through houses: the mesh is made for people.
void PetBotUnit::KeepClearOfWalls(float deltaTime) {
  static const engine::LayerMask walls(core::TagsLayers::MaskOf(
      {"ImportantBuildings", "SecondaryBuildings", "ImportanrProps", "SecondaryProps"}));
  engine::NavAgent& agent = _brain->Agent();
  const float radius = engine::TheNavigation().Settings().agents.at(size_t(agent.agentType)).radius;
  // The mesh already keeps the agent's radius from walls, so a body that fits inside it on both
  // axes needs no probing.
  if ((_bodyHalfSize.x <= radius && _bodyHalfSize.y <= radius) || IsDead() || !agent.IsActive() ||
      !agent.IsOnMesh())
    return;
  const Vec3 position = Position();
  const engine::Quat rotation = Rotation();
  Vec3 push;
  for (float height : WallProbeHeights) {
    for (int i = 0; i < WallProbeDirections; ++i) {
      const float angle = float(i) * 2 * engine::kPi / WallProbeDirections, sin = std::sin(angle),
                  cos = std::cos(angle);
      const Vec3 way = (rotation * Vec3(sin, 0, cos)).Flat().Normalized();
      // The reach of an ellipse in this direction. With half sizes 0.5 and 1.5 it is 1.5 straight
      // ahead, 0.5 to the side and about 0.67 at 45 degrees.
      const float length = 1 / std::hypot(sin / _bodyHalfSize.x, cos / _bodyHalfSize.y);
      engine::Hit hit;
      if (engine::ThePhysics().Raycast(position + Vec3::Up() * (height * _bodyHeight), way, length, walls,
                                       &hit))
        push -= way * (length - hit.distance);
    }
  }
  // Pushes shorter than 0.01 are dropped, so the body does not tremble beside a wall.
  if (push.SqrLength() < 0.0001f) return;
  // Capped by speed and time, so a deep overlap is worked off over several frames and not in one
  // jump.
  agent.Move(Vec3::ClampLength(push, WallPushSpeed * deltaTime));
}

bool PetBotUnit::TryRestoreAgent(float searchRadius) {
  engine::NavAgent& agent = _brain->Agent();
  if (!agent.IsEnabled() || !agent.IsOnMesh()) {
    engine::NavHit nearest;
    // With no mesh in reach it gives up before anything is moved or enabled.
    if (!engine::TheNavigation().FindNearest(Position(), searchRadius, agent.agentType, agent.areaMask,
                                             &nearest))
      return false;
    if (agent.IsEnabled()) {
      agent.Warp(nearest.position);
    } else {
      // A disabled agent is not warped; the body is moved onto the mesh first, so the agent starts
      // there when enabled.
      Transform()->SetPosition(nearest.position);
      agent.SetEnabled(true);
    }
  }
  _brain->SetEnabled(true);
  return agent.IsOnMesh();
}

void PetBotUnit::Teleport(Vec3 position, const engine::Quat& rotation) {
  if (!_view) return;
  // Ended first, so that a running knockback does not carry on at the new place.
  _view->FinishKnockback();
  _brain->Agent().Warp(position);
  _view->GetNode().SetPose(position, rotation);
}

// --- fighting ---

void PetBotUnit::SetBehaviour(npc::Behaviour behaviour) { _brain->ChangeBehaviour(behaviour); }
void PetBotUnit::SetConfidence(npc::Confidence confidence) { _brain->ChangeConfidence(confidence); }
void PetBotUnit::OverrideCombatTarget(Node* target) { _brain->OverrideCombatTarget(target); }
void PetBotUnit::ClearTarget(bool clearFollower) { _brain->ClearTarget(clearFollower); }
void PetBotUnit::ClearLookAt() { _brain->show.lookAtTarget.Clear(); }
void PetBotUnit::DeactivateCombatState() { _brain->DeactivateCombatState(); }

void PetBotUnit::SetAttackReachBonus(float bonus) {
  // Kept in a field, so the bonus survives Reset, which applies it again.
  _attackReachBonus = bonus;
  ApplyAttackReach();
}

// It still goes as near as before, but its jaws reach farther from there.
void PetBotUnit::ApplyAttackReach() {
  _brain->combat.attackDistance = _defaultAttackDistance;
  // Reckoned from the default, not from the present value, so repeated calls do not add up. A
  // default of 2 with a bonus of 0.5 attacks from 2 and reaches 2.5.
  _brain->combat.meleeDistance = _defaultAttackDistance + _attackReachBonus;
}

void PetBotUnit::StartAnew() {
  _brain->senses.maxChaseDistance = _brain->senses.StartingChaseDistance();
  _brain->DeactivateCombatState();
  SetMovementState(npc::MovementState::Run);
  // Brain and agent each hold a stopping distance, and both must be set to agree.
  _brain->walk.stoppingDistance = _brain->Agent().stoppingDistance = _defaultStoppingDistance;
  _brain->walk.wanderRadius = _defaultWanderRadius;
  // Last, so the new wander point is made after the radius is back.
  SetWanderDynamic();
}

void PetBotUnit::ClearState() {
  // Lighter than Reset: satiety, attack reach and the brain's own Reset are left alone.
  _brain->ClearTarget(true);
  ClearLookAt();
  StartAnew();
}

void PetBotUnit::Reset() {
  if (!_view) return;
  _view->FinishKnockback();
  _brain->DeactivateCombatState();
  _brain->ClearTarget(true);
  ClearLookAt();
  _brain->Agent().avoidance = engine::NavAvoidance::High;
  // What this class needs from the brain is set after this line, because the brain's Reset would
  // undo it.
  _brain->Reset();
  _brain->show.useHeadLook = _lookAtTarget;
  _brain->fleeHealthPercent = 0;
  _brain->damageFilter = IsHarmful;  // the brain has forgotten it
  ApplyAttackReach();
  ResetSatiety();
  StartAnew();
  _view->ResetState();
}

}  // namespace pets
