#include "game/scene/damage/physics_handler.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/explosion.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace scene {

using engine::Collider;
using engine::RigidBody;
using engine::Vec3;
using vehicles::VehiclePhysicsBridge;
using vehicles::VehiclePhysicsTarget;

namespace {

bool IsPositive(float value) { return value > 0 && std::isfinite(value); }

// Every blow lifts a little.
Vec3 Lifted(Vec3 direction) {
  return Vec3(direction.x, PhysicsHandler::PuppetUpwardsModifier, direction.z).Normalized();
}

RigidBody* PushableBody(const VehiclePhysicsTarget& target) {
  RigidBody* body = VehiclePhysicsBridge::Prepare(target, true);
  return body && !body->IsKinematic() ? body : nullptr;
}

// Nothing that could have tossed it up or could carry it lies near below.
bool Flies(Vec3 position) {
  constexpr float kNear = 6;  // m
  if (WaterLevel::IsKnown() && position.y < WaterLevel::SurfaceHeight() + kNear) return false;
  return !engine::ThePhysics().Raycast(position, -Vec3::Up(), kNear,
                                       engine::LayerMask(core::TagsLayers::GetGroundLayers()));
}
// Of a blast's push: rocket upon rocket would juggle a tank out of the world.
constexpr float kFlyingShare = 0.15f;

}  // namespace

bool PhysicsHandler::ProcessHit(Collider* target, float force, Vec3 direction, Vec3 hitPoint) {
  return ProcessHit(VehiclePhysicsBridge::Capture(target), force, direction, hitPoint);
}

bool PhysicsHandler::ProcessHit(const VehiclePhysicsTarget& target, float force, Vec3 direction,
                                Vec3 hitPoint) {
  if (!target.IsCurrent()) return false;
  if (TryDestruct(target.Collider.Get(), force, hitPoint)) return true;
  if (!IsPositive(force) || !direction.IsFinite() || !hitPoint.IsFinite()) return false;
  RigidBody* body = PushableBody(target);
  if (!body) return false;
  if (const auto* verity = body->GetNode().GetComponent<adventures::VerityFollowerView>())
    force *= verity->WeaponImpactMultiplier;
  TryHitBodyAtPosition(*body, force, direction, hitPoint);
  return true;
}

void PhysicsHandler::TryHitBodyAtPosition(RigidBody& body, float force, Vec3 direction, Vec3 hitPoint) {
  body.AddForceAtPosition(Lifted(direction) * (force * GetImpulseScale(body)), hitPoint);
}

float PhysicsHandler::GetImpulseScale(const RigidBody& body) {
  return body.GetNode().GetInParents<vehicles::BoatController>() ? 1 : body.Mass();
}

bool PhysicsHandler::TryHitPuppet(Collider* target, Vec3 direction, float force, Vec3 hitPoint) {
  RigidBody* body = target ? target->AttachedBody() : nullptr;
  auto* muscle = body ? body->GetNode().GetComponent<npc::Muscle>() : nullptr;
  if (!muscle) return false;
  if (npc::PedestrianStunHandler::IsStunned(&muscle->GetPuppet())) return true;
  muscle->GetPuppet().SwitchToActiveMode();
  muscle->Hit(UnpinPower, Lifted(direction) * (force * UnpinForceMultiplier), hitPoint);
  return true;
}

bool PhysicsHandler::TryDestruct(Collider* target, float force, Vec3 hitPoint) {
  auto* destructible = target ? target->GetNode().GetInParents<IDestructible>() : nullptr;
  return destructible && destructible->Destruct(force, hitPoint, _player());
}

void PhysicsHandler::TryExplode(Collider* target, Vec3 source, float maxForce, float radius) {
  TryExplode(VehiclePhysicsBridge::Capture(target), source, maxForce, radius);
}

void PhysicsHandler::TryExplode(const VehiclePhysicsTarget& target, Vec3 source, float maxForce,
                                float radius) {
  if (!target.IsCurrent() || !IsPositive(maxForce) || !IsPositive(radius) || !source.IsFinite()) return;
  Vec3 point =
      target.IsVehicle() ? ClosestPointOnBounds(*target.Body, source) : target.Collider->GetNode().Position();
  float force = maxForce * ExplosionFalloff(Vec3::Distance(point, source), radius);
  if (force <= 0) return;
  Collider* collider = target.Collider.Get();
  Vec3 away = (point - source).Normalized();
  if (!target.IsVehicle() && TryHitPuppet(collider, away, force * PuppetExplosionMultiplier, point)) return;
  if (TryDestruct(collider, force * DestructibleExplosionMultiplier, point)) return;
  if (RigidBody* body = PushableBody(target)) {
    if (Flies(body->Position())) force *= kFlyingShare;
    body->AddExplosionForce(force * GetImpulseScale(*body), source, radius, ExplosionUpwardsModifier);
  }
}

Vec3 PhysicsHandler::ClosestPointOnBounds(const RigidBody& body, Vec3 point) {
  engine::Bounds bounds;
  for (const Collider* collider : body.Colliders()) {
    if (!collider->IsTrigger()) bounds.Add(collider->GetBounds());
  }
  return bounds.IsEmpty() ? body.Position() : bounds.ClosestPoint(point);
}

static const SceneObject<PhysicsHandler> row(
    "PhysicsHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<PhysicsHandler>([&game] { return game.PlayerHandler->GetMovingTransform(); });
    },
    nullptr, &GamePlayHandler::PhysicsHandler);

}  // namespace scene
