#include "game/vehicles/features/ai/helicopter_driver_brain.h"

#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/weapons/targeting/laser_line.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace vehicles {

using engine::Clamp;
using engine::Clamp01;
using engine::Vec3;

namespace {
constexpr float kEvasiveTurn = 0.2f;  // of the stick, while he climbs over something
constexpr float kOnCourse = 0.2f;     // of the stick: while he turns by more, he does not speed up
constexpr float kClimbEagerness = 0.6f, kClimbFirmness = 3;  // 1/s
constexpr float kRoomAround = 10, kAboveAllRoofs = 200;      // m
constexpr float kRoofInterval = 0.5f;                        // seconds
constexpr float kEagerFrom =
    50;  // m from his goal: the stick goes by the distance left, but no gentler than here
}  // namespace

void HelicopterDriverBrain::Init(PoliceHelicopter& helicopter, scene::DamageHandler* damageHandler,
                                 scene::EffectsHandler* effectsHandler) {
  _helicopter = helicopter;
  _controller = helicopter.GetNode().Require<HelicopterController>();
  helicopter.Weapon.Init(damageHandler, _controller.Get(), effectsHandler);
  helicopter.Weapon.Charge();
}

// Also when he is thrown out.
void HelicopterDriverBrain::OnExitVehicle() {
  if (_helicopter) _helicopter->LaserLine.StopDrawing();
  DriverBrain::OnExitVehicle();
}

void HelicopterDriverBrain::Update(float deltaTime) {
  if (!_helicopter) return;
  _toTarget.untilNextRay -= deltaTime;
  _ahead.untilNextRay -= deltaTime;
  _untilNextRoof -= deltaTime;
  CheckOverturnState(deltaTime);
  if (TryEngage()) return;
  _helicopter->LaserLine.StopDrawing();
  FollowPath();
}

bool HelicopterDriverBrain::TryEngage() {
  PoliceHelicopter& helicopter = *_helicopter;
  float distance = (_player.Position() - CurrentPosition).Flat().Length();
  if (!_player.IsWanted() || distance < helicopter.MinFiringDistance ||
      distance > helicopter.MaxFiringDistance)
    return false;
  Vec3 target = _player.AimPoint(helicopter.ShiftingShotRobot);
  const engine::Node& muzzle = helicopter.Weapon.Muzzle();
  const Vec3 way = target - muzzle.Position();
  if (!IsClear(_toTarget, muzzle.Position(), way, way.Length())) return false;

  _isTargetReached = true;
  Command(LiftTowards(target.y + helicopter.MinFlightAltitude), TurnTowards(target), 0);
  helicopter.WeaponFollower.FollowTarget(target);
  helicopter.LaserLine.Draw(muzzle.Position(), target);
  if (helicopter.WeaponFollower.HasWeaponAlignedWithTarget) helicopter.Weapon.Fire();
  return true;
}

void HelicopterDriverBrain::FollowPath() {
  if (!Waypointer.HasWaypoints()) {
    _isMoving = false;
    return;
  }
  Waypointer.Update({CurrentPosition.x, Waypointer.CurrentWaypoint().y, CurrentPosition.z});
  Vec3 waypoint = Waypointer.CurrentWaypoint();
  float distanceLeft = (Waypointer.LastWaypoint() - CurrentPosition).Flat().Length();
  if (_untilNextRoof <= 0) {
    _untilNextRoof = kRoofInterval;
    _roofHeight = HighestRoofTowards(waypoint);
  }
  float lift = LiftTowards(
      std::max(waypoint.y + _helicopter->MaxFlightAltitude, _roofHeight + _helicopter->MinFlightAltitude));

  if (_isTargetReached || (!Waypointer.IsLooped() && distanceLeft <= Settings->reachRadius)) {
    // With the lever left as it was, he would climb away or come down while he waits for a new path.
    Command(lift, 0, 0);
    _isMoving = _isTargetReached = false;
    ReachedDestination(*this);
  } else if (IsClear(_ahead, CurrentPosition, VehicleTransform->Forward(), Settings->checkObstacleRadius)) {
    float turn = TurnTowards(waypoint);
    Command(lift, turn, ForwardAcceleration(turn, distanceLeft));
  } else {
    Command(1, kEvasiveTurn, 0);
  }
}

// Without it he would sink back as soon as he sees over a tower, and never get across.
float HelicopterDriverBrain::HighestRoofTowards(Vec3 waypoint) const {
  Vec3 way = Vec3::ClampLength((waypoint - CurrentPosition).Flat(), Settings->checkObstacleRadius);
  auto obstacles = engine::LayerMask(_helicopter->CheckObstacleLayerMask.mask);
  float highest = waypoint.y;
  for (float ahead = 0; ahead <= way.Length(); ahead += kRoomAround) {
    Vec3 above = CurrentPosition.Flat() + way.Normalized() * ahead + Vec3::Up() * kAboveAllRoofs;
    if (engine::Hit hit;
        engine::ThePhysics().SphereCast(above, kRoomAround, -Vec3::Up(), kAboveAllRoofs, obstacles, &hit))
      highest = std::max(highest, hit.point.y);
  }
  return highest;
}

// Between two rays the last answer holds. A player under a roof is out of his sight, but nothing bars his own way.
bool HelicopterDriverBrain::IsClear(Lookout& lookout, Vec3 from, Vec3 direction, float distance) const {
  if (lookout.untilNextRay <= 0) {
    lookout.untilNextRay = Settings->checkObstacleFrequency;
    auto obstacles = engine::LayerMask(_helicopter->CheckObstacleLayerMask.mask);
    lookout.isObstacle = engine::ThePhysics().Raycast(from, direction, distance, obstacles);
  }
  return !lookout.isObstacle;
}

// --- lever and stick ---

void HelicopterDriverBrain::Command(float lift, float turn, float forward) {
  Input.SetAccelerationAir(lift);
  Input.SetSteering(turn);
  Input.SetAcceleration(forward);
}

// Slower the nearer he is, so that he stays at the height instead of bouncing about it.
float HelicopterDriverBrain::LiftTowards(float height) const {
  const float climb = Clamp((height - CurrentPosition.y) * kClimbEagerness, -_helicopter->MaxLandingVelocity,
                            _helicopter->MaxRiseVelocity);
  return Clamp(_controller->GetLiftInput((climb - VehicleRigidbody->Velocity().y) * kClimbFirmness), -1.0f,
               1.0f);
}

float HelicopterDriverBrain::TurnTowards(Vec3 point) const {
  Vec3 seen = VehicleTransform->ToLocal(point).Flat().Normalized();
  return Clamp(seen.x * Settings->steeringSensitivity, -1.0f, 1.0f);
}

float HelicopterDriverBrain::ForwardAcceleration(float turn, float distanceLeft) const {
  if (CurrentPosition.y < _helicopter->MinFlightAltitude || std::fabs(turn) >= kOnCourse) return 0;
  float far = Clamp01(distanceLeft / Settings->reachRadius);
  bool goesBackwards = Vec3::Dot(VehicleTransform->Forward(), VehicleRigidbody->Velocity()) < 0;
  float speed = goesBackwards ? -Vehicle->GetSpeed() : Vehicle->GetSpeed();
  float command = (Settings->maxSpeed * far - speed) / Clamp(distanceLeft, 0.01f, kEagerFrom) * far;
  return Clamp(command, -_helicopter->MaxAcceleration,
               _helicopter->MaxAcceleration * Settings->maxAccelPercent);
}

}  // namespace vehicles
