/*
 * Flies the jet by choosing a point in the air and turning the way to it into stick inputs. Update
 * holds full throttle, asks GetGoal for the point and hands it to Steer. GetGoal also moves the
 * state between Attack and Break, while Attack and Leave set it from outside. Steer lets height
 * above ground and obstacles overrule the climb or dive that the goal asks for. TryGetShot changes
 * nothing and shares GetAimPoint with the steering, so he flies at the point he would shoot at.
 */
#include "game/vehicles/features/ai/jet_driver_brain.h"

#include <limits>

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/turning.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/water/water_level.h"

namespace vehicles {

using engine::kRadToDeg;
using engine::ThePhysics;
using engine::Vec3;

namespace {

// A plane's stick is degrees for each physics step.
constexpr float MaxTurnStep = 2, MaxClimbStep = 1.2f, MaxRollStep = 2.5f;
// TurnGain serves heading and climb: 25 degrees off course reach MaxTurnStep, and 15 degrees of
// wrong pitch reach MaxClimbStep.
constexpr float TurnGain = 0.08f, BankGain = 0.6f, RollGain = 0.06f;
// Degrees.
constexpr float MaxBank = 45, MaxClimb = 30, MaxDive = 30, ObstacleClimb = 45, LevelOffHeading = 60;
// Metres.
constexpr float ObstacleProbeRadius = 6, BreakOutDistance = 150, GroundProbeHeight = 300;

float Within(float value, float most) { return engine::Clamp(value, -most, most); }
engine::LayerMask Ground() { return engine::LayerMask(core::TagsLayers::GetGroundLayers()); }

}  // namespace

void JetPilotSettings::Fields(engine::Archive& a) {
  a("Speed", Speed)("FireRange", FireRange)("FireAngle", FireAngle);
  a("BreakDistance", BreakDistance)("BreakHeight", BreakHeight)("BreakSeconds", BreakSeconds);
  a("MinHeight", MinHeight)("ObstacleLookAheadSeconds", ObstacleLookAheadSeconds);
}

void JetDriverBrain::Attack(IEnterableVehicle& target) {
  _target = target.GetVehicleGo();
  // Without a body the aim point is the target's bare position, with no lead.
  _targetBody = target.GetVehicle() ? target.GetVehicle()->GetRigidBody() : nullptr;
  _state = State::Attack;
}

void JetDriverBrain::Leave() {
  _target.Clear();
  _targetBody.Clear();
  _state = State::Leave;
}

bool JetDriverBrain::TryGetShot(Vec3& aim) const {
  aim = {};
  if (_state != State::Attack || !_target || !VehicleTransform) return false;
  // From here on aim is filled even if the shot is refused for range or angle, so the result must
  // be checked first.
  aim = GetAimPoint();
  Vec3 way = aim - VehicleTransform->Position();
  return way.Length() <= _settings.FireRange &&
         Vec3::Angle(VehicleTransform->Forward(), way) <= _settings.FireAngle;
}

void JetDriverBrain::Update(float) {
  Input.SetAccelerationAir(1);
  Steer(GetGoal());
}

// --- where to ---

Vec3 JetDriverBrain::GetGoal() {
  // Leaving, or without a target, the goal moves along with him and is not reached. Half an up is
  // added to his nose, so the climb steepens until MaxClimb caps it at 30 degrees.
  Vec3 forward = VehicleTransform->Forward();
  if (_state == State::Leave || !_target)
    return CurrentPosition + (forward + Vec3::Up() * 0.5f) * BreakOutDistance;

  float distance = Vec3::Distance(CurrentPosition, _target->Position()), now = engine::TheClock().Time();
  if (_state == State::Attack && distance <= _settings.BreakDistance) {
    _state = State::Break;
    _breakEndTime = now + _settings.BreakSeconds;
    // The direction is kept for the whole break, so he flies on over the target instead of
    // circling it.
    _breakDirection = forward.Flat().Normalized();
  }
  // If time runs out while he is still within BreakDistance, the next frame begins a new break
  // with a new direction.
  if (_state == State::Break && (now >= _breakEndTime || distance >= _settings.FireRange))
    _state = State::Attack;
  if (_state == State::Attack) return GetAimPoint();
  return _target->Position() + _breakDirection * BreakOutDistance + Vec3::Up() * _settings.BreakHeight;
}

Vec3 JetDriverBrain::GetAimPoint() const {
  Vec3 position = _target->Position();
  if (!_targetBody || !(_settings.RocketSpeed > 0)) return position;
  // The lead uses the present distance: at 180 m and 90 m/s the rocket flies 2 s, so a target
  // doing 10 m/s is led by 20 m.
  float flightTime = Vec3::Distance(VehicleTransform->Position(), position) / _settings.RocketSpeed;
  return position + _targetBody->Velocity() * flightTime;
}

// --- the stick ---

// He turns about the world's upright however he lies, so the turn is shared among rudder, roll and pitch.
void JetDriverBrain::Steer(Vec3 goal) {
  const engine::Node& jet = *VehicleTransform;
  Vec3 forward = jet.Forward(), toGoal = goal - CurrentPosition;
  float heading = engine::SignedAngle(forward.Flat(), toGoal.Flat(), Vec3::Up());
  // Rounding can push forward.y just past 1, for which asin gives NaN.
  float pitch = std::asin(Within(forward.y, 1)) * kRadToDeg;
  float roll = engine::SignedAngle(Vec3::Up(), jet.Up(), forward);
  float elevation = IsObstacleAhead(goal) ? ObstacleClimb : WantedElevation(toGoal, heading);

  // The world's up as the jet sees it. Level, the whole turn goes to y, the rudder; lying on its
  // side, it goes to x, the pitch.
  Vec3 up = jet.Rotation().Inverse() * Vec3::Up();
  float turn = Within(heading * TurnGain, MaxTurnStep), bank = Within(heading * BankGain, MaxBank);
  Input.SetSteeringAir(turn * up.y);
  // The roll settles where bank + roll is 0: a heading of 20 degrees asks for a roll of -12.
  Input.SetSteering(Within((bank + roll) * RollGain, MaxRollStep) - turn * up.z);
  Input.SetAcceleration(turn * up.x - Within((elevation - pitch) * TurnGain, MaxClimbStep));
}

float JetDriverBrain::WantedElevation(Vec3 toGoal, float heading) const {
  float room = HeightAboveGround() - _settings.MinHeight;
  // Being too low comes before all else, even a goal below him.
  if (room < 0) return MaxClimb;
  if (std::fabs(heading) >= LevelOffHeading) return 0;
  float elevation =
      engine::Clamp(std::atan2(toGoal.y, toGoal.Flat().Length()) * kRadToDeg, -MaxDive, MaxClimb);
  // Dives flatten towards MinHeight: with 15 m as MinHeight, at 22.5 m up room is 7.5, so a dive
  // of 20 degrees becomes 10.
  return elevation >= 0 ? elevation : elevation * engine::InverseLerp(0, _settings.MinHeight, room);
}

float JetDriverBrain::HeightAboveGround() const {
  using scene::WaterLevel;
  float ground =
      WaterLevel::IsKnown() ? WaterLevel::SurfaceHeight() : -std::numeric_limits<float>::infinity();
  engine::Hit hit;
  // Starting far above him, the ray finds the surface even if he is already below it. With neither
  // hit nor water, the height is infinite.
  Vec3 above = CurrentPosition + Vec3::Up() * GroundProbeHeight;
  if (ThePhysics().Raycast(above, -Vec3::Up(), 2 * GroundProbeHeight, Ground(), &hit))
    ground = std::max(ground, hit.point.y);
  return CurrentPosition.y - ground;
}

// The ground around the goal, at which he dives, is none.
bool JetDriverBrain::IsObstacleAhead(Vec3 goal) const {
  float reach = _settings.Speed * _settings.ObstacleLookAheadSeconds;
  Vec3 forward = VehicleTransform->Forward();
  if (reach <= 0 || forward.Flat().SqrLength() < 0.01f) return false;
  // Anything at his own height within reach blocks the way, 210 m ahead by default. Along the nose
  // a hit counts if it lies more than MinHeight above the goal.
  if (ThePhysics().SphereCast(CurrentPosition, ObstacleProbeRadius, forward.Flat(), reach, Ground()))
    return true;
  engine::Hit hit;
  return ThePhysics().SphereCast(CurrentPosition, ObstacleProbeRadius, forward, reach, Ground(), &hit) &&
         hit.point.y > goal.y + _settings.MinHeight;
}

}  // namespace vehicles
