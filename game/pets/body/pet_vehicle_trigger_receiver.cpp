/*
 * Turns a pet that a vehicle hits from a kinematic walker into a falling body and back again.
 * Trigger contacts reach TryHit, which sorts them out, deals the damage and calls KnockBack. That
 * keeps the earlier state in _saved, which also serves as the mark that a knock-back is going on.
 * OnFixedUpdate waits for the landing or the time limit, then FinishKnockback has RestoreBody undo
 * the physics before the agent and the mind go on. No hit counts until Initialize has given a
 * config.
 */
#include "game/pets/body/pet_vehicle_trigger_receiver.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_charge_attack.h"
#include "game/pets/body/pet_view.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/scene/markers/virtual_velocity.h"

ENGINE_ASSET(pets::PetVehicleCollisionConfig);

namespace pets {

using engine::Collider;
using engine::RigidBody;
using engine::Vec3;

namespace {

float Now() { return engine::TheClock().Time(); }

// A vehicle's copy that meets people belongs to the vehicle, which knows the true speed.
RigidBody& VehicleOf(RigidBody& hitter) {
  auto* belongs = hitter.GetNode().GetComponent<scene::VirtualParent>();
  auto* owner = belongs ? belongs->GetParent().GetComponent<RigidBody>() : nullptr;
  return owner ? *owner : hitter;
}

// A node that states its own velocity is believed first; otherwise the body of the owning vehicle
// is asked.
Vec3 VelocityOf(RigidBody& hitter) {
  auto* speaker = hitter.GetNode().GetComponent<scene::IVirtualVelocity>();
  return speaker ? speaker->Velocity() : VehicleOf(hitter).Velocity();
}

}  // namespace

void PetVehicleCollisionConfig::Fields(engine::Archive& a) {
  a("MinimumImpactSpeed", MinimumImpactSpeed)("DamageMultiplier", DamageMultiplier);
  a("TriggerLayers", TriggerLayers)("GroundLayers", GroundLayers);
  a("SpeedMultiplier", SpeedMultiplier)("MaximumHorizontalSpeed", MaximumHorizontalSpeed);
  a("UpwardSpeed", UpwardSpeed)("MinimumDuration", MinimumDuration)("MaximumDuration", MaximumDuration);
  a("HitCooldown", HitCooldown)("RecoveryRadius", RecoveryRadius);
}

void PetVehicleCollisionConfig::Check(const std::function<void(std::string)>& report) const {
  if (!TriggerLayers.mask) report("without TriggerLayers no car ever touches a pet");
  if (!GroundLayers.mask) report("without GroundLayers no pet ever lands");
}

void PetVehicleTriggerReceiver::OnCreated() {
  engine::Node& pet = _ai.GetNode();
  _body = pet.GetComponent<RigidBody>();
  _bodyCollider = pet.GetComponent<engine::BoxCollider>();
  _view = pet.GetComponent<PetView>();
  if (_bodyCollider) _bodyCollider->SetTrigger(true);
}

void PetVehicleTriggerReceiver::OnEnabled() {
  if (_bodyCollider) _bodyCollider->SetTrigger(true);
  ResetState();
}

// Any knock-back is ended first, because RestoreBody sets the body's collider back to its saved
// state, which may be off. Switching it on afterwards makes sure that it is on.
void PetVehicleTriggerReceiver::ResetState() {
  FinishKnockback();
  if (_bodyCollider) _bodyCollider->SetEnabled(true);  // one that was run over has lost it
  _triggerCollider.SetEnabled(true);
  _triggerCollider.SetTrigger(true);
}

// Called on entering and while staying, so a car already touching the pet can still hit it once it
// is fast enough or the cooldown is over. A ridden, dead or uninitialized pet is left alone.
void PetVehicleTriggerReceiver::TryHit(Collider& other) {
  if (!_config || !_body || IsKnockedBack() || Now() < _nextHitTime) return;
  if (_ai.IsDead() || !_ai.IsInitialized() || (_view && _view->IsRidden())) return;
  RigidBody* hitter = other.AttachedBody();
  if (!_config->TriggerLayers.Contains(other.GetNode().layer) || !hitter) return;
  const Vec3 center = _body->WorldCenterOfMass(), velocity = VelocityOf(*hitter);
  Vec3 direction = (center - VehicleOf(*hitter).WorldCenterOfMass()).Flat();
  // With the two centres less than about 3 cm apart on the ground there is no usable direction
  // between them, so the vehicle's own course is taken.
  if (direction.SqrLength() < 0.001f) direction = velocity.Flat();
  direction = direction.Normalized();
  // Only the part of the velocity that points at the pet counts. A car at 10 m/s whose course is
  // 60 degrees off gives 5 m/s; one that drives away gives a negative speed and falls below the
  // minimum.
  const float speed = Vec3::Dot(direction, velocity);
  if (speed < _config->MinimumImpactSpeed) return;
  auto* game = scene::GamePlayHandler::Instance;
  // The damage comes before the throw, so the pet may be dead when KnockBack starts.
  // FinishKnockback then leaves its agent and mind off.
  if (game && game->DamageHandler) {
    game->DamageHandler->TryDamageByTrigger(&_triggerCollider, &VehicleOf(*hitter),
                                            other.ClosestPoint(center), direction, _config->DamageMultiplier);
  }
  KnockBack(direction, speed, *hitter);
}

void PetVehicleTriggerReceiver::KnockBack(Vec3 direction, float speed, RigidBody& vehicle) {
  // In its dash its mind is off: it would never wake again.
  if (_view && _view->ChargeAttack) _view->ChargeAttack->Cancel();
  engine::NavAgent& agent = _ai.Agent();
  SavedState saved;
  saved.BrainEnabled = _ai.IsEnabled();
  // An agent that is off the mesh counts as disabled, so it isn't started again afterwards.
  saved.AgentEnabled = agent.IsEnabled() && agent.IsOnMesh();
  if (saved.AgentEnabled) {
    saved.AgentStopped = agent.IsStopped();
    if (agent.HasPath()) saved.Destination = agent.Destination();
  }
  saved.Position = _body->Position();
  saved.BodyColliderEnabled = _bodyCollider && _bodyCollider->IsEnabled();
  saved.UseGravity = _body->UsesGravity();
  saved.Constraints = _body->Constraints();
  saved.IsContinuous = _body->IsContinuous();
  // From here on IsKnockedBack is true and further contacts are turned away. Everything to be
  // restored has to be read before the changes below.
  _saved = saved;
  _startedAt = Now();
  _nextHitTime = Now() + _config->HitCooldown;

  // The agent and the mind stop before the body is set free, or they would go on steering the pet
  // while physics moves it.
  agent.SetEnabled(false);
  _ai.SetEnabled(false);
  // Whatever else it is hit by would stand in the ground's way.
  for (Collider* own : _ai.GetNode().GetBelow<Collider>()) {
    if (own == &_triggerCollider || !own->IsEnabled() || own->AttachedBody() != _body.Get()) continue;
    own->SetEnabled(false);
    // The body's own collider is left out of the list, because its return depends on the saved
    // flag and on whether the pet is alive.
    if (own != _bodyCollider.Get()) _switchedOff.emplace_back(*own);
  }
  // The trigger box becomes the one solid shape, to meet the ground. Collisions with the vehicle's
  // parts are ignored, so that the car doesn't push it on.
  _triggerCollider.SetTrigger(false);
  for (Collider* part : vehicle.GetNode().GetBelow<Collider>(true)) {
    engine::ThePhysics().IgnoreCollision(_triggerCollider, *part, true);
    _ignoredVehicleColliders.emplace_back(*part);
  }
  _body->SetOnlyReportsContacts(false);
  _body->SetUsesGravity(true);
  // With rotation frozen it flies without tumbling and comes down upright.
  _body->SetConstraints(engine::Freeze::Rotation);
  _body->SetKinematic(false);
  _body->SetContinuous(true);
  _body->SetAngularVelocity({});
  // With the default settings an impact of 6 m/s gives 1.5 m/s along the ground; one of 12 m/s
  // would give 3 and is capped at 2. The upward 1.8 m/s is the same for both.
  _body->SetVelocity(direction * std::min(_config->SpeedMultiplier * speed, _config->MaximumHorizontalSpeed) +
                     Vec3::Up() * _config->UpwardSpeed);
  _body->WakeUp();
}

// Must be called during a knock-back, since it reads _saved and clears it at the end. Callers that
// need the old state afterwards take a copy first.
void PetVehicleTriggerReceiver::RestoreBody() {
  const SavedState saved = *_saved;
  for (auto& part : _ignoredVehicleColliders) {
    if (part) engine::ThePhysics().IgnoreCollision(_triggerCollider, *part, false);
  }
  _ignoredVehicleColliders.clear();
  for (auto& own : _switchedOff) {
    if (own) own->SetEnabled(true);
  }
  _switchedOff.clear();
  _body->SetVelocity({});
  _body->SetAngularVelocity({});
  _body->SetContinuous(saved.IsContinuous);
  _body->SetKinematic(true);
  _body->SetOnlyReportsContacts(true);
  _body->SetUsesGravity(saved.UseGravity);
  _body->SetConstraints(saved.Constraints);
  // A pet that died keeps its body's collider off, whatever was saved.
  if (_bodyCollider) _bodyCollider->SetEnabled(!_ai.IsDead() && saved.BodyColliderEnabled);
  _triggerCollider.SetTrigger(true);
  _saved.reset();
  _nextHitTime = Now() + (_config ? _config->HitCooldown : 0);
}

// It has landed when it no longer rises and a ray from the box's centre finds ground just below
// its underside. For a box 1 m high the ray is 0.5 + 0.12 = 0.62 m long.
bool PetVehicleTriggerReceiver::HasLanded() const {
  constexpr float kFalling = 0.1f, kReach = 0.12f;  // m/s, m
  const engine::Bounds bounds = _triggerCollider.GetBounds();
  return _body->Velocity().y <= kFalling &&
         engine::ThePhysics().Raycast(bounds.Center(), -Vec3::Up(), bounds.Size().y / 2 + kReach,
                                      engine::LayerMask(_config->GroundLayers.mask));
}

void PetVehicleTriggerReceiver::OnFixedUpdate() {
  // Right after the push the ground is still within the ray's reach, so landing isn't tested
  // before the minimum time is over.
  if (!IsKnockedBack() || Now() - _startedAt < _config->MinimumDuration) return;
  if (HasLanded()) return FinishKnockback();
  // A living pet that finds no ground in time goes back to where it was hit. A dead one just falls
  // on until it lands.
  if (_ai.IsDead() || Now() - _startedAt < _config->MaximumDuration) return;
  _ai.GetNode().SetPosition(_saved->Position);
  FinishKnockback();
}

void PetVehicleTriggerReceiver::FinishKnockback() {
  if (!IsKnockedBack()) return;
  const SavedState saved = *_saved;
  engine::NavAgent& agent = _ai.Agent();
  const bool walksOn = !_ai.IsDead() && saved.AgentEnabled;
  Vec3 place = _body->Position();
  // It may have come down off the mesh, so the nearest point within the recovery radius is taken,
  // or failing that the place where it was hit. A pet whose agent was off stays where it lies.
  if (walksOn) {
    engine::NavHit nearest;
    place = engine::TheNavigation().FindNearest(place, _config->RecoveryRadius, agent.agentType,
                                                agent.areaMask, &nearest)
                ? nearest.position
                : saved.Position;
  }
  RestoreBody();
  _ai.GetNode().SetPosition(place);
  if (_ai.IsDead()) return;
  if (walksOn) {
    agent.SetEnabled(true);
    // If the agent can't be put on the mesh it is switched off again, and neither the stop nor the
    // destination is restored.
    if (agent.Warp(place)) {
      agent.SetStopped(saved.AgentStopped);
      if (saved.Destination && !saved.AgentStopped) agent.SetDestination(*saved.Destination);
    } else {
      agent.SetEnabled(false);
    }
  }
  // The mind wakes last, when the body is kinematic again and the agent stands in its place.
  _ai.SetEnabled(saved.BrainEnabled);
}

// Disabling in the middle of a knock-back restores the body, the agent and the mind without
// looking for a place on the mesh. The cooldown is cleared too, so a pet enabled again can be hit
// at once.
void PetVehicleTriggerReceiver::OnDisabled() {
  if (IsKnockedBack()) {
    const SavedState saved = *_saved;
    RestoreBody();
    _ai.Agent().SetEnabled(!_ai.IsDead() && saved.AgentEnabled);
    _ai.SetEnabled(!_ai.IsDead() && saved.BrainEnabled);
  }
  _nextHitTime = 0;
}

}  // namespace pets
