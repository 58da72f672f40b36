// A wheel's step, and how it finds the ground.

#include "game/vehicles/physics/dynamics/wheels/wheel.h"

#include "engine/audio/clip.h"
#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/material.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"

namespace vehicles {

using engine::Node;
using engine::TheClock;
using engine::Vec3;

void WheelSettings::Fields(engine::Archive& a) {
  a("feedbackRpmBias", feedbackRpmBias)("rpmBiasCurve", rpmBiasCurve)("rpmBiasCurveLimit", rpmBiasCurveLimit);
  a("axleFriction", axleFriction)("frictionSmoothness", frictionSmoothness);
  a("forwardFriction", forwardFriction)("sidewaysFriction", sidewaysFriction);
  a("forwardRimFriction", forwardRimFriction)("sidewaysRimFriction", sidewaysRimFriction);
  a("forwardCurveStretch", forwardCurveStretch)("sidewaysCurveStretch", sidewaysCurveStretch);
  a("forwardFrictionCurve", forwardFrictionCurve)("sidewaysFrictionCurve", sidewaysFrictionCurve);
  a("slipDependence", slipDependence)("forwardSlipDependence", forwardSlipDependence);
  a("sidewaysSlipDependence", sidewaysSlipDependence)("normalFrictionCurve", normalFrictionCurve);
  a("compressionFrictionFactor", compressionFrictionFactor)("applyForceAtGroundContact",
                                                            applyForceAtGroundContact);
  a("tirePressure", tirePressure)("canPop", canPop)("deformAmount", deformAmount)("rimGlow", rimGlow);
  a("generateHardCollider", generateHardCollider)("tireHitClips", tireHitClips)("rimHitClip", rimHitClip,
                                                                                engine::MayBeMissing);
  a("tireAirClip", tireAirClip, engine::MayBeMissing)("tirePopClip", tirePopClip, engine::MayBeMissing)(
      "mass", mass)("detachForce", detachForce);
}

Wheel::Wheel(const WheelSettings& settings) : WheelSettings(settings) {}
Wheel::~Wheel() = default;

void Wheel::Initialize() {
  // Vp doubles as the mark that this has run, so a second call does nothing.
  if (Vp) return;
  Node& node = GetNode();
  Vp = F::GetTopmostParentComponent<VehicleParent>(node);
  _rb = &Vp->GetNode().Require<engine::RigidBody>();
  TargetDrive = &node.Require<DriveForce>();
  Rim = &node.Child(0);
  if (Rim->ChildCount() > 0) _tire = &Rim->Child(0);
  SuspensionParent = &node.Parent()->Require<Suspension>();
  // The suspension has to be ready first: its values are read on the next line and again in
  // LoseGround and PositionWheel.
  SuspensionParent->Initialize();
  TravelDist = SuspensionParent->targetCompression;
  // An infinite detachForce, the default, means that the wheel can't come off.
  CanDetach = std::isfinite(detachForce);
  ActualRadius = Radius();
  _initialTirePressure = tirePressure;
  _sizesPrev = {tireWidth, tireRadius, rimWidth, rimRadius, tirePressure};
  if (generateHardCollider) {
    Node& hub = Node::Create("Rim Collider", &node);
    hub.layer = GlobalControl::ignoreWheelCastLayer;
    // Half the smaller size keeps the sphere within the rim: width 0.2 and radius 0.3 give 0.1.
    _sphereCol = &hub.AddComponent<engine::SphereCollider>(std::min(rimWidth, rimRadius) * 0.5f);
    _sphereCol->SetMaterial(GlobalControl::frictionlessMatStatic);
    _sphereCol->SetEnabled(!Vp->IsOptimized());
  }
  LoseGround();
  PositionWheel();
}

// It may have been carried far while it was off: what it remembers from before would throw the vehicle.
void Wheel::OnEnabled() {
  // The next step reads the body's velocity at this point before it sets the point anew, so a
  // stale one would give a false speed.
  ForceApplicationPoint = GetNode().Position();
  _frictionForce = {};
  _airTime = 0;
}

void Wheel::OnDisabled() { LoseGround(); }

// The order matters: contact first, then the wheel's speed, then slip, which compares that speed
// with the ground's, then friction, which needs the slip. A wheel that is off stops after
// PositionWheel.
void Wheel::OnFixedUpdate() {
  const Suspension& spring = *SuspensionParent;
  float step = TheClock().FixedDeltaTime();
  ActualRadius = Radius();
  // Uses the force point left by the step before, as this step's point isn't known until the
  // contact is.
  _localVel = _rb->PointVelocity(ForceApplicationPoint);
  _actualEbrake = spring.ebrakeEnabled ? spring.ebrakeForce * Vp->ebrakeInput : 0;
  _actualTargetRpm = spring.driveInverted ? -TargetDrive->rpm : TargetDrive->rpm;
  // Burnout shifts the torque from the drive's own to the throttle's: torque 0.4, full throttle
  // and burnout 0.5 give 0.7.
  _actualTorque =
      spring.driveEnabled ? engine::Lerp(TargetDrive->torque, std::fabs(Vp->accelInput), Vp->burnout) : 0;

  // Without a new ray, a grounded wheel goes on with its last plane, and one in the air stays
  // there until GetContact is set again.
  if (GetContact) {
    GetWheelContact();
  } else if (Grounded) {
    UpdateCachedContact();
  }
  _airTime = Grounded ? 0 : _airTime + step;
  ForceApplicationPoint = applyForceAtGroundContact && Grounded ? ContactPoint.point : GetNode().Position();

  if (Connected) {
    GetRawRPM();
    ApplyDrive();
  } else {
    RawRpm = _currentRpm = TargetDrive->feedbackRPM = 0;
  }
  // In the air the seen wheel eases down to the longer spring; otherwise it follows at once. From
  // 0.2 towards 1 with extendSpeed 20 and a step of 0.02 s, it reaches 0.52.
  bool drops = !Grounded && spring.compression >= TravelDist;
  TravelDist =
      drops ? engine::Lerp(TravelDist, spring.compression, spring.extendSpeed * step) : spring.compression;
  PositionWheel();
  if (!Connected) return;

  TrackSizes();
  GetSlip();
  ApplyFriction();
  if (IsBurningOut()) ApplyBurnoutSpin();
  TrackPopped();
  if (_airLeakTime >= 0) Leak();
}

float Wheel::CastLength() const {
  float travel = SuspensionParent->suspensionDistance * std::max(SuspensionParent->targetCompression, 0.001f);
  return ActualRadius + travel + GroundCastOffset;
}

// Starts back against the spring's direction, so that ground above the fully compressed wheel is
// still found. Touch takes the same offset off again.
Vec3 Wheel::CastOrigin() const {
  return SuspensionParent->maxCompressPoint - SuspensionParent->springDirection * GroundCastOffset;
}

void Wheel::GetWheelContact() {
  engine::Hit hit;
  if (!Connected || !Vp->CastForGround(CastOrigin(), SuspensionParent->springDirection, CastLength(), hit)) {
    return LoseGround();
  }
  // Must come before Touch, which sets Grounded. _airTime still holds the length of the flight
  // here, as the step clears it later.
  if (!Grounded) SoundLanding();
  _validHitPoint = hit.point;
  Touch(*hit.collider, hit.point, hit.normal, hit.distance);
  ReadSurface();
  // A leak already running isn't started again, which would set its time back to zero.
  if (canPop && !popped && _airLeakTime < 0 && hit.collider->GetNode().tag == GroundSurface::PopTireTag)
    Deflate();
}

// Takes the ground for the plane that the last ray has hit.
void Wheel::UpdateCachedContact() {
  engine::Collider* ground = ContactPoint.col.Get();
  if (!ground || !ground->IsActive() || !Vp->CanWheelContact(*ground)) return LoseGround();
  if (engine::RigidBody* body = ground->AttachedBody()) {
    // Carries the remembered point along with a moving body, so that the plane moves with it.
    _validHitPoint += body->PointVelocity(_validHitPoint) * TheClock().FixedDeltaTime();
  }
  Vec3 origin = CastOrigin(), direction = SuspensionParent->springDirection, normal = ContactPoint.normal;
  // Where ray and plane meet is normal · (point - origin) / normal · direction. With the origin at
  // height 2, a level plane at 0.5 and a ray straight down: -1.5 / -1 = 1.5 m. A ray nearly
  // parallel to the plane would divide by almost zero, so the old contact is kept.
  float slant = Vec3::Dot(normal, direction);
  if (std::fabs(slant) <= 0.001f) return;
  float length = Vec3::Dot(normal, _validHitPoint - origin) / slant;
  if (length < 0 || length > CastLength()) return LoseGround();
  Touch(*ground, origin + direction * length, normal, length);
}

void Wheel::Touch(engine::Collider& ground, Vec3 point, Vec3 normal, float rayLength) {
  Grounded = ContactPoint.grounded = true;
  ContactPoint.col = &ground;
  ContactPoint.normal = normal;
  // What remains is the spring's length: a ray of 1.75 m with radius 0.35 leaves 1.75 - 0.35 - 1.2
  // = 0.2 m.
  ContactPoint.distance = rayLength - ActualRadius - GroundCastOffset;
  ContactPoint.point = point + _localVel * TheClock().FixedDeltaTime();
  engine::RigidBody* body = ground.AttachedBody();
  ContactVelocity = body ? body->PointVelocity(ContactPoint.point) : Vec3();
  // Relative to the ground, so that a wheel standing on a moving platform has no slip from the
  // platform's own speed.
  ContactPoint.relativeVelocity = F::ToLocalDirection(GetNode(), _localVel - ContactVelocity);
}

// Called after a real ray hit. Touch leaves surface type and friction alone, so cached contacts
// keep the last ones read.
void Wheel::ReadSurface() {
  SurfaceGrip grip = GroundSurfaceMaster::GripAt(*ContactPoint.col, ContactPoint.point);
  ContactPoint.surfaceType = grip.surfaceType;
  ContactPoint.surfaceFriction = grip.friction;
}

void Wheel::LoseGround() {
  Grounded = false;
  ContactVelocity = {};
  // Replaces the whole contact: collider and friction go too, and the distance becomes that of a
  // spring at full length.
  ContactPoint = {.normal = GetNode().Up(), .distance = SuspensionParent->suspensionDistance};
}

}  // namespace vehicles
