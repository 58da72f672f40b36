/*
 * Holds the vehicle up on one wheel by a spring force and links that wheel to the drive. In each
 * physics step OnFixedUpdate turns the wheel's distance to the ground into compression and
 * penetration, pushes the vehicle's body by them, refits the hard collider if its measures
 * changed, and passes the drive on. Initialize has to run first, as it finds the body, vehicle and
 * DriveForce that the steps use without a check.
 */
#include "game/vehicles/physics/dynamics/wheels/suspension.h"

#include "engine/data/archive.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension_properties.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Clamp;
using engine::kDegToRad;
using engine::Node;
using engine::Vec3;

void SuspensionSettings::Fields(engine::Archive& a) {
  a("suspensionDistance", suspensionDistance)("springForce", springForce)("springExponent", springExponent);
  a("springDampening", springDampening)("springForceCurve", springForceCurve)("extendSpeed", extendSpeed);
  a("applyForceAtGroundContact", applyForceAtGroundContact)("leaningForce", leaningForce);
  a("generateHardCollider", generateHardCollider)("hardColliderRadiusFactor", hardColliderRadiusFactor);
  a("applyHardContactForce", applyHardContactForce)("hardContactForce", hardContactForce);
  a("hardContactSensitivity", hardContactSensitivity)("brakeForce", brakeForce)("ebrakeForce", ebrakeForce);
  a("steerRangeMin", steerRangeMin)("steerRangeMax", steerRangeMax)("steerFactor", steerFactor);
  a("ackermannFactor", ackermannFactor)("camberCurve", camberCurve)("camberOffset", camberOffset);
  a("sideAngle", sideAngle)("casterAngle", casterAngle)("toeAngle", toeAngle);
  a("solidAxleCamber", solidAxleCamber)("pivotOffset", pivotOffset);
  a("steerEnabled", steerEnabled)("steerInverted", steerInverted);
  a("driveEnabled", driveEnabled)("driveInverted", driveInverted);
  a("ebrakeEnabled", ebrakeEnabled)("skidSteerBrake", skidSteerBrake);
  a("damagePivot", damagePivot)("detachedCompression", detachedCompression)("jamForce", jamForce);
}

void Suspension::Initialize() {
  // A second call does nothing, so the hard collider is made only once. The wheel has to be set
  // before the first call, since GetCamber reads it.
  if (_vp) return;
  Node& node = GetNode();
  _vp = F::GetTopmostParentComponent<VehicleParent>(node);
  _rb = &_vp->GetNode().Require<engine::RigidBody>();
  targetDrive = &node.Require<DriveForce>();
  flippedSide = Vec3::Dot(node.Forward(), _vp->GetNode().Right()) < 0;
  flippedSideFactor = flippedSide ? -1 : 1;
  initialRotation = node.LocalRotation();
  GetCamber();
  GetSpringVectors();
  if (generateHardCollider) {
    Node& stop = Node::Create("Compress Collider", &node);
    stop.layer = GlobalControl::ignoreWheelCastLayer;
    stop.SetLocalRotation(engine::Quat::FromEuler(camberAngle, 0, flippedSideFactor * -casterAngle));
    _compressCol = &stop.AddComponent<engine::CapsuleCollider>(hardColliderRadiusFactor * wheel->rimWidth,
                                                               2 * wheel->Radius());
    _compressCol->SetMaterial(GlobalControl::frictionlessMatStatic);
    _hardColliderRadiusFactorPrev = hardColliderRadiusFactor;
  }
  steerRangeMax = std::max(steerRangeMin, steerRangeMax);
  properties = node.GetComponent<SuspensionPropertyToggle>();
  UpdateProperties();
}

void Suspension::GetSpringVectors() {
  const Node& node = GetNode();
  upDir = node.Up();
  forwardDir = node.Forward();
  maxCompressPoint = node.Position();
  // The node looks outwards, so its x points opposite ways along the vehicle on the two sides; the
  // factor makes the caster lean the same way on both.
  float caster = flippedSideFactor * std::sin(casterAngle * kDegToRad),
        side = std::sin(sideAngle * kDegToRad);
  springDirection = (node.Rotation() * Vec3(-caster, F::MaxAbsAb(caster, side) - 1, -side)).Normalized();
}

void Suspension::GetCamber() {
  if (!solidAxleCamber || !oppositeWheel || !wheel->Connected) {
    camberAngle = camberCurve(wheel->Connected ? wheel->TravelDist : targetCompression) + camberOffset;
  } else if (wheel->Rim && oppositeWheel->wheel->Rim) {
    // The opposite rim lies along -z: level with this one, atan2(-1, 0) is -90 and the 90 brings
    // the camber to 0. If it is 0.1 m higher at 1 m away, the camber is about 5.7 degrees. Without
    // both rims the last angle stays.
    Vec3 axle =
        F::ToLocalDirection(GetNode(), oppositeWheel->wheel->Rim->Position() - wheel->Rim->Position());
    camberAngle = std::atan2(axle.z, axle.y) * engine::kRadToDeg + 90 + camberOffset;
  }
}

void Suspension::OnUpdate() {
  GetCamber();
  // The sign comes from the range, not from steerAngle: with a range of -30 to 35, an input of
  // -0.5 gives -15 degrees and 0.5 gives 17.5.
  steerDegrees = std::fabs(steerAngle) * (steerAngle > 0 ? steerRangeMax : steerRangeMin);
}

void Suspension::OnFixedUpdate() {
  // Has to come before GetCamber, which reads it in place of the travel while the wheel is off.
  targetCompression = 1;
  GetCamber();
  GetSpringVectors();
  if (wheel->Connected) {
    float gap = wheel->ContactPoint.distance;
    // With 0.2 m of travel, a gap of 0.05 gives 0.25; a gap of -0.03 gives 0 and a penetration of
    // -0.03. Without travel the spring counts as used up.
    compression = suspensionDistance > 0 ? engine::Clamp01(gap / suspensionDistance) : 0;
    penetration = std::min(gap, 0.0f);
  } else {
    compression = detachedCompression;
    penetration = 0;
  }
  ApplySuspensionForce();
  if (_compressCol) FitHardCollider();
  RelayDrive();
}

void Suspension::ApplySuspensionForce() {
  const WheelContact& contact = wheel->ContactPoint;
  if (!wheel->Grounded || !wheel->Connected || !contact.col || !_vp->CanWheelContact(*contact.col)) return;
  engine::RigidBody* ground = contact.col->AttachedBody();
  Vec3 normal = _vp->norm.rotation.Forward();
  // Speed of the spring's top away from the ground, below 0 while it sinks; a moving ground's own
  // speed is taken off, so riding along on it is not damped.
  float rising =
      Vec3::Dot(normal, _rb->PointVelocity(maxCompressPoint) - (ground ? ground->Velocity() : Vec3()));
  Vec3 point = applyForceAtGroundContact ? contact.point : wheel->GetNode().Position();

  if (suspensionDistance > 0) {
    Vec3 direction = normal;
    // The fifth power drops quickly: upright, the push follows the ground's normal, but at a dot
    // of 0.5 the normal's share is only 0.03 and the push goes almost along the node's up.
    if (leaningForce)
      direction = Vec3::Lerp(upDir, normal, std::pow(std::fabs(Vec3::Dot(normal, _vp->upDir)), 5.0f));
    // At a compression of 0.25 a linear curve gives 0.75, and an exponent of 2 makes it 0.56.
    // Rising at 0.5 m/s with a dampening of 0.2 takes off 0.1, leaving 0.46 of springForce. The
    // clamp keeps the damping within springDampening either way.
    float spring = std::pow(springForceCurve(1 - compression), std::max(springExponent, 1.0f));
    Vec3 force = direction * (springForce * (spring - Clamp(rising, -1.0f, 1.0f) * springDampening));
    _rb->AddForceAtPosition(force, point, _vp->suspensionForceMode);
    if (ground) ground->AddForceAtPosition(-force, contact.point, _vp->suspensionForceMode);
  }
  if (compression == 0 && !_compressCol && applyHardContactForce) {
    // Both terms are 0 or less, so a positive hardContactForce pushes only away from the ground.
    // With a time factor of 1, a sensitivity of 2 and a force of 50, sinking at 3 m/s counts as
    // -2; a penetration of -0.03 makes it -2.03 and the push 101.5.
    float sinking = Clamp(rising, -TimeMaster::FixedTimeFactor * hardContactSensitivity, 0.0f) + penetration;
    float push = -sinking * hardContactForce * engine::Clamp01(TimeMaster::FixedTimeFactor);
    _rb->AddForceAtPosition(normal * push, point, _vp->suspensionForceMode);
  }
}

void Suspension::FitHardCollider() {
  if (hardColliderRadiusFactor == _hardColliderRadiusFactorPrev && !wheel->UpdatedSize &&
      !wheel->UpdatedPopped) {
    return;
  }
  _hardColliderRadiusFactorPrev = hardColliderRadiusFactor;
  float radius = wheel->Radius(), width = wheel->rimWidth;
  // The capsule lies along the longer measure, so that at a factor of 1 it is never shorter than
  // its own thickness: a width of 0.3 and radius of 0.4 stand 0.8 m tall, 0.6 thick.
  if (width > radius) {
    _compressCol->Set(hardColliderRadiusFactor * radius, 2 * width, {}, engine::Axis::Z);
  } else {
    _compressCol->Set(hardColliderRadiusFactor * width, 2 * radius, {}, engine::Axis::Y);
  }
}

void Suspension::RelayDrive() {
  if (!wheel->Connected) {
    targetDrive->feedbackRPM = targetDrive->rpm;  // the engine finds a wheel that spins freely
    return;
  }
  targetDrive->active = driveEnabled;
  targetDrive->feedbackRPM = wheel->TargetDrive->feedbackRPM;
  wheel->TargetDrive->SetDrive(*targetDrive);
}

// A switch without an entry keeps its setting, and of two entries for one property the last wins.
// Entries changed later count only after another call.
void Suspension::UpdateProperties() {
  if (!properties) return;
  bool* const switches[] = {&steerEnabled,  &steerInverted, &driveEnabled,
                            &driveInverted, &ebrakeEnabled, &skidSteerBrake};  // in the order of Properties
  for (const SuspensionToggledProperty& entry : properties->properties) {
    *switches[size_t(entry.property)] = entry.toggled;
  }
}

}  // namespace vehicles
