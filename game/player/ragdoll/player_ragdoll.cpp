/*
 * Throws a limp body and looks after it until StopRagdoll(). Force and Position must be set before
 * StartRagdoll(). The physics step makes way for cars, then steers and watches the fall, or
 * applies buoyancy once he is in the water. The ordinary update decides when he may collide with
 * his old vehicle again, and the late one feeds the camera.
 */
#include "game/player/ragdoll/player_ragdoll.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/ragdoll.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/ragdoll/character_ragdoll_revive_tracker.h"
#include "game/player/ragdoll/ragdoll_camera.h"
#include "game/scene/water/water_impact_splash_pool.h"
#include "game/scene/water/water_level.h"
#include "game/state/modes/player_machine.h"

namespace player {

using engine::Quat;
using engine::TheClock;
using engine::Vec3;
using scene::WaterLevel;

PlayerRagdoll::PlayerRagdoll(npc::Ragdoll& limbs) : _limbs(limbs) {
  // The limbs have to be built before the pelvis and the list of limbs are used below.
  limbs.Build();
  _bump = limbs.Pelvis().GetNode().AddComponent<engine::FeedbackPlayer>("effects/ThrowBody");
  for (auto& limb : limbs.Limbs()) limb.body->SetSolverIterations(FlightSolverIterations);
}
PlayerRagdoll::~PlayerRagdoll() = default;

void PlayerRagdoll::Init(InputManager& inputManager, state::PlayerMachine& playerMachine,
                         RagdollCamera& camera, CharacterRagdollReviveTracker& reviveTracker) {
  _inputManager = inputManager;
  _playerMachine = playerMachine;
  _camera = camera;
  _reviveTracker = reviveTracker;
}

void PlayerRagdoll::OnDestroyed() {
  if (_waterSplashes) _waterSplashes->Dispose();
}

engine::Node& PlayerRagdoll::MovingTransform() const { return _limbs.Pelvis().GetNode(); }

// Limp limbs alone are not enough: StartRagdoll() runs before the player machine enters its
// ragdoll state, and steering and water wait for both.
bool PlayerRagdoll::IsFlying() const {
  return _limbs.IsLimp() && _playerMachine && _playerMachine->RagdollState.IsActive();
}

// Every limb gets the same acceleration, Force / Mass(), whatever it weighs itself, so the body
// sets off as a whole.
void PlayerRagdoll::StartRagdoll(Colliders vehicleColliders) {
  // This clears what an earlier flight may have left: floating, switched-off gravity and ignored
  // colliders.
  StopRagdoll();
  // With hardly any force, below about 0.03 in length, there is no direction to normalize, so the
  // camera's view stands in for it.
  _launchDirection = Force.SqrLength() > 0.001f ? Force.Normalized() : _camera->GetNode().Forward();
  npc::Skeleton& bones = _limbs.GetSkeleton();
  engine::Node& hips = bones.Get(npc::Bone::Hips);
  hips.SetPosition(Position);
  _fallsFrom = Position.y, _fallSpeed = 0;
  _limbs.SetPresent(true);
  _limbs.SetLimp(true);
  _vehicleColliders = std::move(vehicleColliders);
  // This comes before the push: he starts at the vehicle, and its colliders would otherwise block
  // or fling the limbs.
  SetVehicleIgnored(true);
  // Each limb gets its share: all of it on the hips would tear the joints.
  for (auto& limb : _limbs.Limbs())
    limb.body->AddForce(Force / _limbs.Mass(), engine::ForceMode::Acceleration);
  _limbs.Flail();
  _camera->StartTracking(Position, Force);
}

void PlayerRagdoll::StopRagdoll() {
  _isFloating = false;
  _limbs.SetUsesGravity(true);
  RestoreVehicleCollisions();
  _limbs.SetLimp(false);
  _limbs.SetPresent(false);
  _launchDirection = {};
}

void PlayerRagdoll::LateUpdateFrame() {
  if (IsFlying())
    _camera->Track(MovingTransform().Position(), _limbs.Pelvis().Velocity(), _reviveTracker->IsSettling);
}

// --- the vehicle that he comes from ---

void PlayerRagdoll::SetVehicleIgnored(bool ignored) {
  for (auto& part : _vehicleColliders) {
    if (!part) continue;
    for (auto& limb : _limbs.Limbs()) engine::ThePhysics().IgnoreCollision(*limb.collider, *part, ignored);
  }
}

void PlayerRagdoll::RestoreVehicleCollisions() {
  // The list is cleared after this call, which walks through it to undo each pair.
  SetVehicleIgnored(false);
  _vehicleColliders.clear();
  _ignoredFor = 0;
}

bool PlayerRagdoll::OverlapsVehicle() const {
  return std::ranges::any_of(_vehicleColliders, [this](auto& part) {
    // Parts that are gone, inactive or mere triggers can't block him, so they don't delay the end
    // of the ignoring.
    if (!part || !part->IsActive() || part->IsTrigger()) return false;
    engine::Bounds bounds = part->GetBounds();
    Vec3 margin = Vec3::One() * VehicleClearanceMargin;
    engine::Bounds around{bounds.min - margin, bounds.max + margin};
    return std::ranges::any_of(_limbs.Limbs(),
                               [&](auto& limb) { return around.Intersects(limb.collider->GetBounds()); });
  });
}

void PlayerRagdoll::OnUpdate() {
  // Whether a figure is in view is judged by its own node, not by its bones.
  if (_limbs.IsLimp())
    _limbs.GetSkeleton().GetNode().SetPosition(MovingTransform().Position() -
                                               npc::RestPosition(npc::Bone::Hips));
  if (_vehicleColliders.empty()) return;
  _ignoredFor += TheClock().DeltaTime();
  // Up to the minimum he passes through the vehicle even if he is clear of it. After that the
  // first frame without overlap ends it, and at the maximum it ends regardless, since the grown
  // boxes may overlap for as long as he lies beside the car.
  if (_ignoredFor < VehicleCollisionIgnoreMinDuration) return;
  if (_ignoredFor >= VehicleCollisionIgnoreMaxDuration || !OverlapsVehicle()) RestoreVehicleCollisions();
}

// Whoever lies flat fits under a car. So what drives at him, his own empty car above all, pushes him along and aside.
void PlayerRagdoll::GiveWayToVehicles() {
  constexpr float kReach = 0.8f, kDriving = 1.5f, kAside = 3, kHop = 0.7f;  // m, m/s
  if (!_vehicleColliders.empty() && _ignoredFor < VehicleCollisionIgnoreMinDuration)
    return;  // he has just left it
  const Vec3 place = MovingTransform().Position(), velocity = _limbs.Pelvis().Velocity();
  std::array<engine::Found, 8> around;
  const int count = engine::ThePhysics().OverlapSphere(
      place, kReach, engine::LayerMask(core::TagsLayers::GetVehiclesLayer()), around);
  for (const engine::Found& found : std::span(around).first(size_t(count))) {
    // A hit without a body gets zero speed and is passed over by the next line, so found.body can
    // be used below without a test.
    const Vec3 way = found.body ? found.body->Velocity().Flat() : Vec3(), course = way.Normalized();
    // Slow vehicles are passed over, and so is one that he already outruns: at 10 m/s it pushes
    // him if he moves at 4 along its course, but not at 12.
    if (way.Length() < kDriving || Vec3::Dot(velocity, course) > way.Length()) continue;
    const Vec3 right = Vec3::Cross(Vec3::Up(), course);
    const float side = Vec3::Dot(place - found.body->Position(), right) < 0 ? -kAside : kAside;
    if (!_bump->IsPlaying()) _bump->PlayFeedbacks();
    // Taking off his own velocity makes this a set speed, not a sum. A car at 10 m/s with him on
    // its right leaves his pelvis with 10 along, 3 to the right and 0.7 up. The first such car
    // settles it.
    return _limbs.AddVelocity(way + right * side + Vec3::Up() * kHop - velocity);
  }
}

// --- in the air and in the water ---

void PlayerRagdoll::OnFixedUpdate() {
  if (!IsFlying()) return;
  GiveWayToVehicles();
  // He goes into the water once per flight: _isFloating stays true until StopRagdoll(), even if a
  // wave of motion lifts him above the surface.
  if (!_isFloating && WaterLevel::IsKnown() && _limbs.Pelvis().Position().y < WaterLevel::SurfaceHeight()) {
    PlayWaterSplash();
    _isFloating = true;
    _limbs.SetUsesGravity(false);
  }
  float step = TheClock().DeltaTime();
  if (!_isFloating) {
    SteerInTheAir(step);
    return WatchFall();  // last: it may end the flight
  }
  for (auto& limb : _limbs.Limbs()) scene::RagdollBuoyancy::Apply(*limb.body, waterBuoyancy, step);
}

void PlayerRagdoll::SteerInTheAir(float deltaTime) {
  float stick = _inputManager ? engine::Clamp(_inputManager->MoveInput().x, -1.0f, 1.0f) : 0;
  Vec3 level = _limbs.Pelvis().Velocity().Flat(), launch = _launchDirection.Flat();
  if (std::fabs(stick) <= horizontalAirControl.DeadZone || level.Length() <= 0.001f || launch == Vec3())
    return;
  // The stick picks a heading relative to the launch, not a turn without end: launched at 90
  // degrees with a MaxAngle of 30, half a stick aims at 105.
  float wanted = engine::DeltaAngle(YawOf(level), YawOf(launch) + stick * horizontalAirControl.MaxAngle);
  float most = horizontalAirControl.Acceleration * engine::kRadToDeg * deltaTime;
  // The turn in one step is capped, and just the level velocity is rotated, so its speed and his
  // fall stay as they were.
  _limbs.AddVelocity(Quat::Yaw(engine::Clamp(wanted, -most, most)) * level - level);
}

// Each roof that he bounces off ends a fall and begins another.
void PlayerRagdoll::WatchFall() {
  constexpr float kFalling = -5;  // m/s
  const float speed = _limbs.Pelvis().Velocity().y, height = _limbs.Pelvis().Position().y;
  _fallSpeed = std::min(_fallSpeed, speed);
  // A fall counts from 5 m/s and is over when he has lost half his greatest speed: after -12 it
  // goes on at -7 and ends at -4.
  if (_fallSpeed > kFalling || speed < _fallSpeed / 2) return;
  _fallSpeed = 0;
  // Height is measured from the launch or from the end of the last fall, not from the top of the
  // arc: from 20 m to a roof at 8 m gives 12, and the next fall starts at 8.
  OnFall(std::exchange(_fallsFrom, height) - height);
}

void PlayerRagdoll::PlayWaterSplash() {
  float speed = -_limbs.Pelvis().Velocity().y;
  if (!waterSplash.Particles || speed < waterSplash.MinImpactSpeed) return;
  if (!_waterSplashes)
    _waterSplashes = std::make_unique<scene::WaterImpactSplashPool>(*waterSplash.Particles, 1);
  // The speed is placed between the two limits: with 4 and 12, an impact at 8 m/s gives 0.5 and a
  // scale halfway between the smallest and the largest.
  float strength = engine::InverseLerp(waterSplash.MinImpactSpeed, waterSplash.FullImpactSpeed, speed);
  // The splash belongs on the surface, while the pelvis is already below it when this runs.
  Vec3 at = _limbs.Pelvis().Position().Flat() + Vec3::Up() * WaterLevel::SurfaceHeight();
  _waterSplashes->Play(at, engine::Lerp(waterSplash.MinScale, waterSplash.MaxScale, strength), strength);
}

}  // namespace player
