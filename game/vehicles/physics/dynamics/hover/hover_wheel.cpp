/*
 * Holds a vehicle up on a springy cushion and pushes it along. Each fixed step a pad finds the
 * ground below it, derives compression from the distance, then adds lift and after that drive,
 * brake and steering force to the vehicle's body. The engine and the steering set the targets and
 * the float state it works from. Off the ground, switched off or detached, it adds no force. Each
 * frame the visual wheel is tilted by the same inputs, without touching the physics.
 */
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

using engine::Clamp;
using engine::Quat;
using engine::TheClock;
using engine::Vec3;

namespace {
float ClampAxis(float value) { return Clamp(value, -1.0f, 1.0f); }
}  // namespace

void HoverWheelSettings::Fields(engine::Archive& a) {
  a("hoverDistance", hoverDistance)("bufferDistance", bufferDistance)("floatForce", floatForce);
  a("bufferFloatForce", bufferFloatForce)("floatExponent", floatExponent)("floatDampening", floatDampening);
  a("floatForceCurve", floatForceCurve)("brakeForce", brakeForce)("ebrakeForce", ebrakeForce);
  a("steerFactor", steerFactor)("sideFriction", sideFriction)("useJetParticles", useJetParticles);
  a("visualTiltRate", visualTiltRate)("visualTiltAmount", visualTiltAmount)("detachForce", detachForce)(
      "mass", mass);
}

void HoverWheel::OnCreated() {
  _vp = F::GetTopmostParentComponent<VehicleParent>(GetNode());
  _rb = &_vp->GetNode().Require<engine::RigidBody>();
  // Pads on the two sides face opposite ways. The factor is -1 when the pad's z points to the
  // vehicle's right, so that one drive or steer value pushes both sides the same way.
  flippedSideFactor = Vec3::Dot(GetNode().Forward(), _vp->GetNode().Right()) >= 0 ? -1 : 1;
  // The default detachForce is infinite, which means that the pad can't come off. Detach also
  // needs the visual wheel, whose size it measures.
  canDetach = std::isfinite(detachForce) && visualWheel;
  bufferDistance = std::min(bufferDistance, hoverDistance);
}

void HoverWheel::SetFloatState(bool on) {
  // The motor calls this every fixed step, so without this return the particles would be told to
  // play or stop each time.
  if (doFloat == on) return;
  SetJetParticlesState(on);
  doFloat = on;
}

void HoverWheel::SetJetParticlesState(bool on) {
  if (useJetParticles && jetParticles) on ? jetParticles->Play() : jetParticles->StopEmitting();
}

void HoverWheel::OnFixedUpdate() {
  // A collider that has gone, or that the vehicle may no longer touch, forces a new cast even
  // while getContact is off. ApplyFloat relies on this when it uses the collider.
  bool groundIsGone = grounded && (!contactPoint.col || !_vp->CanWheelContact(*contactPoint.col));
  if (getContact || groundIsGone) {
    GetWheelContact();
  } else if (grounded) {
    // Without a cast the point merely moves along with the pad; distance and normal stay as last
    // measured.
    contactPoint.point += _rb->PointVelocity(GetNode().Position()) * TheClock().FixedDeltaTime();
  }
  // It grows with the distance: 0.5 m of a 2 m reach gives 0.25. The lift then reads its curve at
  // 0.75, and the drive is scaled by 0.75. hoverDistance must be above 0.
  compression = engine::Clamp01(contactPoint.distance / hoverDistance);
  if (!grounded || !doFloat || !connected) return;
  ApplyFloat();
  ApplyFloatDrive();
}

void HoverWheel::GetWheelContact() {
  const engine::Node& node = GetNode();
  engine::Hit hit;
  grounded = _vp->CastForGround(node.Position(), -node.Up(), hoverDistance, hit);
  if (!grounded) {
    // A miss counts as the full reach, so compression becomes 1, and the velocity and collider of
    // the last contact are dropped.
    contactPoint = {.normal = node.Up(), .distance = hoverDistance};
    return;
  }
  Vec3 velocity = _rb->PointVelocity(node.Position());
  contactPoint = {.grounded = true,
                  .col = hit.collider,
                  .point = hit.point + velocity * TheClock().FixedDeltaTime(),
                  .normal = hit.normal,
                  .relativeVelocity = F::ToLocalDirection(node, velocity),
                  .distance = hit.distance};
}

void HoverWheel::ApplyFloat() {
  Vec3 position = GetNode().Position();
  const engine::RigidBody* ground = contactPoint.col->AttachedBody();
  // Measured against the ground's own motion, so riding on a moving body isn't taken for rising or
  // falling.
  Vec3 velocity = _rb->PointVelocity(position) - (ground ? ground->Velocity() : Vec3());
  // Clamped to 1 m/s either way, beyond which the dampening grows no further.
  float rising = ClampAxis(Vec3::Dot(velocity, _vp->norm.rotation.Forward()));
  // An exponent below 1 counts as 1. With the default curve and an exponent of 2, a pad at half
  // its reach gets 0.5 squared, a quarter of floatForce.
  float spring = std::pow(floatForceCurve(1 - compression), std::max(floatExponent, 1.0f));
  float lift = floatForce * (spring - rising * floatDampening);
  // The cushion answers only a fall: at 0.5 m/s downwards it works at half strength, and while
  // rising it adds nothing.
  if (contactPoint.distance < bufferDistance) {
    lift +=
        bufferFloatForce * floatForceCurve(contactPoint.distance / bufferDistance) * std::max(-rising, 0.0f);
  }
  _rb->AddForceAtPosition(GetNode().Up() * lift, position, _vp->suspensionForceMode);
}

float HoverWheel::Braking() const {
  // Rolling forward, the brake pedal brakes; otherwise the positive throttle does.
  float pedal = _vp->localVelocity.z > 0 ? _vp->brakeInput : engine::Clamp01(_vp->accelInput);
  return pedal * brakeForce + _vp->ebrakeInput * ebrakeForce;
}

void HoverWheel::ApplyFloatDrive() {
  constexpr float kLeastBrakeSpeed = 5;  // m/s: it brakes as firmly when it is slower
  Vec3 velocity = contactPoint.relativeVelocity;
  // The brake part opposes the motion along x and grows with speed: with a Braking() of 1 it is 20
  // at 20 m/s, but 5 at 2 m/s because of the floor.
  float along = flippedSideFactor * targetForce * ClampAxis(targetSpeed) -
                F::Sign(velocity.x) * Braking() * std::max(std::fabs(velocity.x), kLeastBrakeSpeed);
  float across = -flippedSideFactor * steerFactor * steerRate - sideFriction * velocity.z;
  _rb->AddForceAtPosition(GetNode().Rotation() * Vec3(along, 0, across) * (1 - compression),
                          GetNode().Position(), _vp->wheelForceMode);
}

void HoverWheel::OnUpdate() {
  if (visualWheel && connected) TiltWheel();
}

void HoverWheel::TiltWheel() {
  Vec3 velocity = contactPoint.relativeVelocity;
  float across =
      ClampAxis(-flippedSideFactor * steerFactor * steerRate - sideFriction * ClampAxis(velocity.z * 0.1f));
  float along = ClampAxis(flippedSideFactor * targetForce * ClampAxis(targetSpeed) -
                          Braking() * ClampAxis(velocity.x * 0.1f));
  // The jet blows against the push. With no input it points straight down, and visualTiltAmount
  // sets how far it leans.
  Vec3 jet = Vec3(-along, F::MaxAbsAb(across, along), -across) * visualTiltAmount - Vec3::Up();
  // At a rate of 10, a frame of 0.02 s covers a fifth of the remaining turn; the clamp stops a
  // long frame from overshooting.
  visualWheel->SetLocalRotation(Quat::Slerp(visualWheel->LocalRotation(),
                                            Quat::LookRotation(jet, Vec3::Forward()),
                                            engine::Clamp01(visualTiltRate * TheClock().DeltaTime())));
}

void HoverWheel::Detach() {
  if (!connected || !canDetach) return;
  connected = false;
  Vec3 size = visualWheel->Require<engine::MeshRenderer>().GetModel()->GetBounds().Size();
  _detachedWheel.Release(*visualWheel, *_rb, {size.x / 2, size.z, mass, detachedWheelMaterial});
}

void HoverWheel::Reattach() {
  if (connected) return;
  connected = true;
  _detachedWheel.PutBack(*visualWheel, *_rb);
}

}  // namespace vehicles
