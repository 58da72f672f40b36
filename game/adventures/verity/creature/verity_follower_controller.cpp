/*
 * Makes Verity follow the player, get knocked over by his shots and his car, and get up again.
 * Starting runs a coroutine that takes a unit from the pool, places it on the navigation mesh and
 * only then makes it active; Stop cancels or undoes this. UpdateFrame first serves the face and
 * the bubble, then either the recovery from a blow or the walking. Blows, collisions, interaction
 * and races arrive through listeners, which change the flags and timers that UpdateFrame reads.
 */
#include "game/adventures/verity/creature/verity_follower_controller.h"

#include <fmt/core.h>

#include <algorithm>
#include <cfloat>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/creature/verity_bot_unit.h"
#include "game/adventures/verity/creature/verity_follower_config.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/markers/virtual_values.h"
#include "game/state/events/event_machine.h"

namespace adventures {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

float Square(float value) { return value * value; }
float Delta() { return engine::TheClock().DeltaTime(); }
// Tested before normalizing, since a way of no length has no direction.
bool HasLength(Vec3 way) { return way.SqrLength() > FLT_MIN; }

Quat GetTargetRotation(Vec3 position, Vec3 targetPosition) {
  const Vec3 way = (targetPosition - position).Flat();
  // With both at the same spot on the ground there is nothing to look at, and the plain rotation
  // is returned.
  return HasLength(way) ? Quat::LookRotation(way.Normalized()) : Quat();
}

}  // namespace

VerityFollowerController::VerityFollowerController(player::PlayerHandler& playerHandler,
                                                   const VerityFollowerConfig& config,
                                                   npc::UnitManager<VerityBotUnit>& unitManager,
                                                   state::EventMachine& eventMachine)
    : _playerHandler(playerHandler),
      _config(config),
      _unitManager(unitManager),
      _eventMachine(eventMachine),
      _followDistance(std::max(config.FollowDistance, config.MinimumPlayerDistance)) {}

VerityFollowerView* VerityFollowerController::View() const { return _unit ? _unit->View() : nullptr; }
Vec3 VerityFollowerController::GetPosition() const { return _unit ? _unit->Position() : Vec3(); }
Quat VerityFollowerController::GetRotation() const { return _unit ? _unit->Rotation() : Quat(); }

// --- coming and going ---

engine::Task<> VerityFollowerController::Starting(Vec3 position, const Quat& rotation, bool isBecameFriends) {
  // Nothing to do when it is active or a start is already under way; the caller gets a finished
  // task.
  if (_isActive || _startingCancellation) return engine::Task<>::Done();
  return Spawn(this, position, rotation, isBecameFriends);
}

engine::Task<> VerityFollowerController::Spawn(engine::Ref<VerityFollowerController> self, Vec3 position,
                                               Quat rotation, bool isBecameFriends) {
  // Each start has its own source. At the end it is compared with the one in the field, so a start
  // that was stopped does not clear the source of a newer one.
  const auto source = std::make_shared<engine::CancellationSource>();
  const engine::CancellationToken token = source->Token();
  const engine::Ref<npc::UnitManager<VerityBotUnit>> units = self->_unitManager;
  self->_startingCancellation = source;
  bool isReported = false;
  while (!token.IsCancelled()) {
    engine::Ref<VerityBotUnit> unit;
    std::exception_ptr error;
    try {
      unit = co_await units->PoolAsync(self->_config.Follower, position, rotation, token);
      // Stop may have come during the wait. Throwing here leads to the release below, the same way
      // a failed placement goes.
      token.ThrowIfCancelled();
      self->Place(*unit, position, rotation);
      self->InitializeUnit(*unit, isBecameFriends);
      break;
    } catch (...) {
      // Kept for after the handler, because co_await is not allowed inside it.
      error = std::current_exception();
    }
    if (units && unit) units->Release(unit.Get());
    // A cancelled start is no error, and of real failures the first one is logged while the
    // retries go on.
    if (!token.IsCancelled() && !std::exchange(isReported, true)) core::CrashLogger::LogException(error);
    try {
      co_await engine::Delay(SpawnRetryDelayMilliseconds / 1000.0, engine::TimeKind::Unscaled, token);
    } catch (const engine::Cancelled&) {
      break;
    }
  }
  if (self && self->_startingCancellation == source) self->_startingCancellation.reset();
}

void VerityFollowerController::Place(VerityBotUnit& unit, Vec3 position, const Quat& rotation) {
  const int agent = unit.View()->AgentTypeId();
  Vec3 ground;
  engine::NavHit found;
  // The agent type and the area mask are the ones used later for walking, so it starts on ground
  // it can also walk on. Finding none throws, and Spawn tries again after its delay.
  if (!engine::TheNavigation().FindNearest(position, _config.NavMeshSampleDistance, agent,
                                           npc::PathHandler::GroundAreaMask(), &found)) {
    throw engine::InvalidOperation(fmt::format(
        "Verity spawn failed: no NavMesh near ({:.2f}, {:.2f}, {:.2f}), agent type {}, radius {}.",
        position.x, position.y, position.z, agent, _config.NavMeshSampleDistance));
  }
  ground = found.position;
  // The view gets its configuration before Respawn, which activates it.
  unit.View()->Init(*_config.BotConfig, _config.WeaponImpactMultiplier);
  unit.Respawn(ground, rotation);
  if (!unit.IsSpawned() || !unit.View()->IsReady()) {
    throw engine::InvalidOperation(
        fmt::format("Verity activation failed at ({:.2f}, {:.2f}, {:.2f}).", ground.x, ground.y, ground.z));
  }
}

void VerityFollowerController::InitializeUnit(VerityBotUnit& unit, bool isBecameFriends) {
  // Set first, because the listeners below are attached through View, which reads this field.
  _unit = unit;
  unit.SetRadarState(isBecameFriends ? VerityRadarState::TakeAway : VerityRadarState::MakeFriends);
  AddListeners();
  ResetImpactRecovery();
  _emotionTimer = 0;
  _isActive = true;
  _isSuspendedForCapture = false;
  // AddListeners has just read the race state. The call has to follow _isActive, since
  // OnRaceEntered returns early without it.
  if (_isInRaces) OnRaceEntered();
}

void VerityFollowerController::AddListeners() {
  VerityFollowerView& view = *View();
  // Cleared first, so a repeated call does not attach anything twice.
  _listening.Clear();
  _listening.Add(view.OnHit(), this, &VerityFollowerController::OnHit);
  _listening.Add(view.OnCollisionEntered, this, &VerityFollowerController::OnCollisionEntered);
  _listening.Add(view.OnInteracted, this, &VerityFollowerController::OnFollowerInteracted);
  _listening.Add(_eventMachine.OnRacesEntered, this, &VerityFollowerController::OnRaceEntered);
  _listening.Add(_eventMachine.OnRacesExited, this, &VerityFollowerController::OnRaceExited);
  // The events tell only of changes, so a race already running has to be asked for.
  _isInRaces = _eventMachine.IsInRaces();
}

void VerityFollowerController::Stop() {
  // Taken out of the field before it is cancelled, so a new Starting is possible at once. The old
  // coroutine notices by its token and leaves.
  if (auto source = std::exchange(_startingCancellation, nullptr)) source->Cancel();
  RemoveListeners();
  ResetImpactRecovery();
  _emotionTimer = 0;
  _isActive = _isSuspendedForCapture = false;
  // The field is emptied before the unit is switched off and given back, so callbacks during that
  // find no unit.
  VerityBotUnit* unit = std::exchange(_unit, {}).Get();
  if (!unit) return;
  if (unit->View()) unit->View()->Deactivate();
  if (_unitManager) _unitManager->Release(unit);
}

bool VerityFollowerController::TrySuspendForCapture() {
  // Refused while it lies after a blow or its view is not ready. Once granted, UpdateFrame goes on
  // with face and bubble but no longer walks it or helps it up.
  if (!_isActive || _isImpactRecovering || !View() || !View()->IsReady()) return false;
  return _isSuspendedForCapture = true;
}

// --- races: it waits where it is ---

void VerityFollowerController::OnRaceEntered() {
  // Remembered even when there is nothing to stop, then it halts facing a point straight ahead of
  // itself, which keeps its heading.
  _isInRaces = true;
  if (!_isActive || !View()) return;
  _navigationTimer = 0;
  View()->StopFacing(GetPosition() + _unit->Transform()->Forward());
}

void VerityFollowerController::OnRaceExited() {
  _isInRaces = false;
  _navigationTimer = 0;
}

// --- every frame ---

void VerityFollowerController::UpdateFrame() {
  VerityFollowerView* view = View();
  if (!_isActive || !view) return;
  UpdateEmotion();
  const engine::Camera* camera = _playerHandler.GetCurrentCamera();
  view->FaceSorryTo(camera ? &camera->GetNode() : nullptr);
  if (_isSuspendedForCapture) return;
  // In a race its own node is the target, so it recovers where it lies and is not drawn to the
  // player.
  const Node* target = _isInRaces ? _unit->Transform() : _playerHandler.GetMovingTransform();
  if (_isImpactRecovering) return UpdateImpactRecovery(target);
  if (_isInRaces || !target) return;
  view->UpdateRolling(_config.RollRadius);
  UpdateNavigation(*target);
}

void VerityFollowerController::UpdateEmotion() {
  // The face goes back to default once, on the frame the timer reaches zero; after that this
  // returns early.
  if (_emotionTimer <= 0) return;
  _emotionTimer = std::max(0.0f, _emotionTimer - Delta());
  if (_emotionTimer <= 0) View()->SetReaction(VerityFace::Default, false);
}

void VerityFollowerController::UpdateNavigation(const Node& target) {
  _navigationTimer += Delta();
  // The mesh is searched once per interval, not on every frame. With 0.15 s that is about every
  // ninth frame at 60 a second.
  if (_navigationTimer < _config.NavigationUpdateInterval) return;
  _navigationTimer = 0;
  VerityFollowerView& view = *View();
  const Vec3 position = GetPosition(), offset = (position - target.Position()).Flat();
  Vec3 place;
  // With no mesh near the wanted place it keeps to what it was doing until the next interval.
  if (!TryGetNavMeshPosition(GetFollowPosition(target, offset), place, _config.NavMeshSampleDistance)) return;
  const float fromPlayer = offset.SqrLength(), toPlace = (place - position).Flat().SqrLength();
  // Lengths are compared squared: 50 m means 2500. While he drives it is not warped, however far
  // behind it falls.
  if (fromPlayer > Square(_config.TeleportDistance) && !_playerHandler.IsDriver()) {
    view.Warp(place, target.Position());
    return;
  }
  const bool isTooNear = fromPlayer < Square(_config.MinimumPlayerDistance);
  // Two distances keep it from starting and stopping by turns. With 1.25 and 0.7, a place 1 m away
  // lets a walking follower go on and a standing one stay. Being too near the player overrides
  // both.
  if (view.IsMoving()) {
    if (isTooNear || toPlace > Square(_config.StopMovingDistance)) return view.MoveTo(place);
    view.StopFacing(target.Position());
  } else if (isTooNear || toPlace >= Square(_config.StartMovingDistance)) {
    view.MoveTo(place);
  }
}

// It keeps its bearing from the player, and begins behind him.
Vec3 VerityFollowerController::GetFollowPosition(const Node& target, Vec3 offset) const {
  // Standing on the player's own spot it has no bearing and takes his back; if he faces straight
  // up or down, a fixed direction serves. With the player at the origin, itself at (0, 0, -10) and
  // a distance of 4, the place is (0, 0, -4).
  if (!HasLength(offset)) offset = -target.Forward().Flat();
  if (!HasLength(offset)) offset = {0, 0, -1};
  return target.Position() + offset.Normalized() * _followDistance;
}

bool VerityFollowerController::TryGetNavMeshPosition(Vec3 position, Vec3& result, float reach) const {
  engine::NavHit found;
  if (!engine::TheNavigation().FindNearest(position, reach, View()->AgentTypeId(),
                                           npc::PathHandler::GroundAreaMask(), &found))
    return false;
  // Written only on success, so a failed search leaves the caller's value as it was.
  result = found.position;
  return true;
}

// --- blows ---

void VerityFollowerController::OnHit(Node* attacker) {
  if (_isActive && _playerHandler.IsRelatesToPlayer(attacker)) BeginPlayerImpact();
}

void VerityFollowerController::BeginPlayerImpact() {
  // The total time runs on through further blows, while the short timer starts anew with each.
  // Repeated shots therefore cannot put off the recovery timeout.
  if (!_isImpactRecovering) _impactRecoveryElapsed = 0;
  _navigationTimer = 0;
  _isImpactRecovering = true;
  _impactRecoveryTimer = _config.ImpactRecoveryDuration;
  View()->BeginImpact();
  SetEmotion(VerityFace::Angry, false, _config.AngryFaceDuration);
}

void VerityFollowerController::OnCollisionEntered(const engine::Contact& collision) {
  if (!_isActive) return;
  // While he drives, each contact is judged as a possible hit by his car, and apologies to people
  // are left out.
  if (_playerHandler.IsDriver()) return HitByVehicle(collision);
  const auto* unit = collision.other.collider->GetNode().GetInParents<npc::UnitData>();
  if (unit && unit->settings && unit->settings->UnitCategory() == core::UnitCategory::Human) TriggerNpcHit();
}

void VerityFollowerController::HitByVehicle(const engine::Contact& collision) {
  const float now = engine::TheClock().Time();
  vehicles::IEnterableVehicle* vehicle = _playerHandler.GetCurrentVehicle();
  Node* car = vehicle ? vehicle->GetVehicleGo() : nullptr;
  // Rejects contacts within the cooldown, without a car, or without a node; the next test lets
  // through only parts of the player's own car.
  if (now < _nextVehicleImpactTime || !car || !collision.other.node) return;
  const Node* other = scene::VirtualValues::GetTransform(collision.other.node);
  if (!other || !other->IsBelow(*car)) return;
  const Vec3 velocity = scene::VirtualValues::GetRelativeVelocity(collision.other.node, collision);
  const float speed = velocity.Length();
  if (speed < _config.MinimumVehicleHitSpeed) return;
  // Set only for a hit that counted, so a slow touch does not use up the cooldown.
  _nextVehicleImpactTime = now + _config.VehicleHitCooldown;
  const Vec3 direction = GetVehicleImpactDirection(*car, velocity);
  BeginPlayerImpact();
  View()->PassThrough(*car, _config.VehicleHitCooldown);
  View()->ReceiveDamage(_config.VehicleDamage, car);
  // The push grows with the speed up to a limit. With a multiplier of 0.5 and a limit of 10, a car
  // at 12 m/s gives 6 and one at 30 gives 10 rather than 15.
  View()->ApplyVehicleImpact(
      direction, std::min(speed * _config.VehicleImpactSpeedMultiplier, _config.MaximumVehicleImpactSpeed),
      _config.VehicleImpactUpwardSpeed);
}

Vec3 VerityFollowerController::GetVehicleImpactDirection(const Node& vehicle, Vec3 relativeVelocity) const {
  // Away from the car's middle. If both share one spot, the reversed relative velocity is used,
  // and without that the car's forward.
  Vec3 way = (GetPosition() - vehicle.Position()).Flat();
  if (!HasLength(way)) way = -relativeVelocity.Flat();
  if (!HasLength(way)) way = vehicle.Forward();
  return way.Normalized();
}

void VerityFollowerController::TriggerNpcHit() {
  const float now = engine::TheClock().Time();
  // Its own speed must reach the minimum, so somebody walking into a standing Verity gets no
  // apology. One on the ground after a blow does not apologize either.
  if (_isImpactRecovering || now < _nextNpcHitTime ||
      View()->Velocity().SqrLength() < Square(_config.MinimumNpcHitSpeed))
    return;
  _nextNpcHitTime = now + _config.NpcHitCooldown;
  SetEmotion(VerityFace::ClosedEyes, true, _config.ApologyDuration);
}

void VerityFollowerController::SetEmotion(VerityFace face, bool showSorry, float duration) {
  // A new emotion replaces the old one with its full time; they do not queue.
  _emotionTimer = duration;
  View()->SetReaction(face, showSorry);
}

void VerityFollowerController::OnFollowerInteracted() {
  // After the first interaction the mark is that of a friend, as InitializeUnit sets it for one
  // who already was.
  _unit->SetRadarState(VerityRadarState::TakeAway);
  OnInteractedEvent();
}

// --- getting up again ---

void VerityFollowerController::ResetImpactRecovery() {
  _navigationTimer = _impactRecoveryTimer = _impactRecoveryElapsed = 0;
  _isImpactRecovering = false;
}

void VerityFollowerController::UpdateImpactRecovery(const Node* target) {
  _impactRecoveryElapsed += Delta();
  _impactRecoveryTimer -= Delta();
  if (_impactRecoveryTimer > 0) return;
  VerityFollowerView& view = *View();
  const auto standUp = [&](Vec3 place, bool mustHaveLanded) {
    return view.TryResumeNavigation(place, GetTargetRotation(place, target->Position()), mustHaveLanded);
  };
  Vec3 place;
  // Tries to get up where it landed, and if that fails, beside the target. Testing the target
  // first matters, since standUp reads its position.
  if (target &&
      ((view.HasLanded() && TryGetRecoveryPosition(view.GroundPosition(), place) && standUp(place, true)) ||
       (TryGetFallbackRecoveryPosition(*target, place) && standUp(place, false))))
    return ResetImpactRecovery();
  // Failed, so it tries again after one navigation interval while the total time keeps counting
  // towards the timeout.
  _impactRecoveryTimer = _config.NavigationUpdateInterval;
}

bool VerityFollowerController::TryGetRecoveryPosition(Vec3 ground, Vec3& result) const {
  constexpr float kMeshError = 0.45f;  // m: so far the mesh may lie above a street
  // The search reaches farther than is allowed sideways, because height uses up part of it. A mesh
  // point 0.4 m straight above the ground passes; one too far to the side does not. The result may
  // have been written even when this returns false.
  return TryGetNavMeshPosition(ground, result, RecoveryNavMeshSampleDistance + kMeshError) &&
         (result - ground).Flat().Length() <= RecoveryNavMeshSampleDistance;
}

// Beside the player, when it has lain for long or has been left behind.
bool VerityFollowerController::TryGetFallbackRecoveryPosition(const Node& target, Vec3& result) const {
  const Vec3 offset = (GetPosition() - target.Position()).Flat();
  const bool isLeftBehind = offset.SqrLength() > Square(_config.TeleportDistance);
  // With a timeout of 10 s and a distance of 50 m it moves over after ten seconds, or at once when
  // he is farther off. While he drives it waits, whatever the time.
  if (_playerHandler.IsDriver() || (_impactRecoveryElapsed < _config.ImpactRecoveryTimeout && !isLeftBehind))
    return false;
  return TryGetNavMeshPosition(GetFollowPosition(target, offset), result, _config.NavMeshSampleDistance);
}

}  // namespace adventures
