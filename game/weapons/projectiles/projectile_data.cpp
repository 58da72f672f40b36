#include "game/weapons/projectiles/projectile_data.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/trail.h"
#include "game/core/catalogues/catalogues.h"
#include "game/weapons/model/weapon_models.h"
#include "game/weapons/projectiles/grenade.h"
#include "game/weapons/projectiles/homing_rocket.h"
#include "game/weapons/projectiles/rocket.h"
#include "game/weapons/projectiles/straight_bullets.h"
#include "game/weapons/special/coins/coin.h"
#include "game/weapons/special/crowd/dancing_grenade.h"
#include "game/weapons/special/mines/proximity_mine.h"
#include "game/weapons/special/mines/remote_mine.h"

ENGINE_ASSET(weapons::ProjectileData);

namespace weapons {
namespace {

using engine::Node;

// Turns a projectile's model for as long as its body is free.
class Spinner : public engine::Component {
 public:
  Spinner(engine::RigidBody& body, engine::Vec3 speed) : _body(body), _speed(speed) {}
  void OnEnabled() override { GetNode().SetLocalRotation({}); }
  void OnUpdate() override {
    if (!_body.IsEnabled()) return;
    engine::Quat turn = engine::Quat::FromEuler(_speed * engine::TheClock().DeltaTime());
    GetNode().SetLocalRotation((GetNode().LocalRotation() * turn).Normalized());
  }

 private:
  engine::RigidBody& _body;
  engine::Vec3 _speed;
};

// One collider, at the centre of mass: nothing else is swept.
engine::RigidBody& AddBody(Node& node, const ProjectileData& data) {
  auto& body = node.AddComponent<engine::RigidBody>(data.mass);
  body.SetContinuous(true);
  body.SetAngularDrag(data.angularDrag);
  if (!data.IsBox()) body.SetConstraints(engine::Freeze::Rotation);  // or it would roll for ever
  body.SetEnabled(false);
  engine::Collider* collider = nullptr;
  if (data.IsBox()) {
    collider = &node.AddComponent<engine::BoxCollider>(data.box);
  } else {
    collider = &node.AddComponent<engine::SphereCollider>(data.radius);
  }
  collider->SetMaterial({.friction = 1, .bounciness = data.bounciness});
  collider->SetEnabled(false);
  return body;
}

void AddTrails(Node& node, const ProjectileData& data) {
  if (data.particles) data.particles->build(Node::Create("Particles", &node));
  if (data.trailColor.a <= 0) return;
  auto& trail = node.AddComponent<engine::TrailRenderer>();
  trail.color = data.trailColor;
  trail.endColor = data.trailColor.WithAlpha(0);
  trail.width = data.trailWidth;
  trail.endWidth = data.trailWidth * 0.4f;
  trail.time = data.trailTime;
}

void AddBehaviour(Node& node, const ProjectileData& data) {
  // clang-format off
  switch (data.kind) {
    case ProjectileKind::Bullet: node.AddComponent<Bullet>(data); break;
    case ProjectileKind::Shuriken: node.AddComponent<Shuriken>(data); break;
    case ProjectileKind::PumpkinThrowable: node.AddComponent<PumpkinThrowable>(data); break;
    case ProjectileKind::Explosion: node.AddComponent<Explosion>(data); break;
    case ProjectileKind::Grenade: node.AddComponent<Grenade>(data); break;
    case ProjectileKind::HomingRocket: node.AddComponent<HomingRocket>(data); break;
    case ProjectileKind::Rocket: node.AddComponent<Rocket>(data); break;
    case ProjectileKind::Coin: node.AddComponent<Coin>(data); break;
    case ProjectileKind::AutoMine: node.AddComponent<AutoMine>(data); break;
    case ProjectileKind::RemoteMine: node.AddComponent<RemoteMine>(data); break;
    case ProjectileKind::FartMine: node.AddComponent<FartMine>(data); break;
    case ProjectileKind::VomitMine: node.AddComponent<VomitMine>(data); break;
    case ProjectileKind::BalloonMine: node.AddComponent<BalloonMine>(data); break;
    case ProjectileKind::DancingGrenade: node.AddComponent<DancingGrenade>(data); break;
  }
  // clang-format on
}

}  // namespace

ProjectileData::ProjectileData() : Template([this](Node& node) { Build(node); }) {}

void ProjectileData::Build(Node& node) const {
  engine::RigidBody* body = kind == ProjectileKind::Explosion ? nullptr : &AddBody(node, *this);
  Node& visual = Node::Create("Visual", &node);
  if (!model.empty())
    visual.AddComponent<engine::MeshRenderer>(WeaponModelOf(model).whole).castsShadow = false;
  if (body && spin != engine::Vec3()) visual.AddComponent<Spinner>(*body, spin);
  AddTrails(node, *this);
  AddBehaviour(node, *this);
}

void RocketCurve::Fields(engine::Archive& a) {
  a("followCurve", followCurve)("rotationSpeed", rotationSpeed)("maxSpeedMultiplier", maxSpeedMultiplier);
  a("minSpeedMultiplier", minSpeedMultiplier)("speedPowerFactor", speedPowerFactor);
  a("maxSpeedAdjuster", maxSpeedAdjuster)("minSpeedAdjuster", minSpeedAdjuster);
  a("maxRotationAdjuster", maxRotationAdjuster)("minRotationAdjuster", minRotationAdjuster);
  a("isTurnsUpAtStart", isTurnsUpAtStart)("rotationSpeedUp", rotationSpeedUp);
  a("maxAngleUpwardRotation", maxAngleUpwardRotation)("minAngleUpwardRotation", minAngleUpwardRotation);
  a("maxTurnUpSpeedMultiplier", maxTurnUpSpeedMultiplier)("minTurnUpSpeedMultiplier",
                                                          minTurnUpSpeedMultiplier);
  a("turnUpSpeedPowerFactor", turnUpSpeedPowerFactor)("maxTurnUpSpeedAdjuster", maxTurnUpSpeedAdjuster);
  a("minTurnUpSpeedAdjuster", minTurnUpSpeedAdjuster)("maxTurnUpRotationAdjuster", maxTurnUpRotationAdjuster);
  a("minTurnUpRotationAdjuster", minTurnUpRotationAdjuster);
}

void ProjectileData::Fields(engine::Archive& a) {
  a("kind", kind)("model", model)("spin", spin)("mass", mass)("radius", radius)("box", box);
  a("angularDrag", angularDrag)("bounciness", bounciness)("velocitySpeed", velocitySpeed);
  a("explosionType", explosionType)("trailColor", trailColor)("trailWidth", trailWidth)("trailTime",
                                                                                        trailTime);
  a("particles", particles, engine::MayBeMissing)("curve", curve)("rotationSpeed", rotationSpeed)(
      "homingDuration", homingDuration);
  a("detectionRadius", detectionRadius)("explosionRadius", explosionRadius);
  a("explosionLayers", explosionLayers)("playlist", playlist, engine::MayBeMissing);
}

void ProjectileData::Check(const std::function<void(std::string)>& report) const {
  if (!model.empty() && !HasWeaponModel(model)) report("there is no model \"" + model + "\"");
  if (mass <= 0) report("has no mass");
}

}  // namespace weapons
