#include "engine/physics/wheel_collider.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

constexpr float kWalkingPace = 1;  // m/s: below it a tyre sticks, where its curve would let it creep

float Within(float value, float most) { return Clamp(value, -most, most); }

}  // namespace

float WheelFrictionCurve::Evaluate(float slip) const {
  slip = std::fabs(slip);
  if (slip < extremumSlip) return stiffness * extremumValue * slip / extremumSlip;
  return stiffness * Lerp(extremumValue, asymptoteValue, InverseLerp(extremumSlip, asymptoteSlip, slip));
}

void WheelCollider::OnEnabled() {
  _body = GetNode().GetInParents<RigidBody>();
  if (_body) _wheelsOfBody = int(_body->GetNode().GetBelow<WheelCollider>(true).size());
  _spin = 0;
  _ground.Clear();
}

void WheelCollider::OnFixedUpdate() {
  const float seconds = TheClock().FixedDeltaTime(), reach = suspensionDistance + radius;
  const float brakeLeft = ApplyTorques(seconds);
  const Vec3 up = GetNode().Up();
  const bool touches = _body && ThePhysics().Raycast(GetNode().Position(), -up, reach, layers, &_hit);
  _ground = touches ? _hit.collider : nullptr;
  if (!touches) return;
  const float sinking = -Vec3::Dot(_body->PointVelocity(_hit.point), _hit.normal);
  const float load = std::max(spring * (reach - _hit.distance) + damper * sinking, 0.0f);
  _body->AddForceAtPosition(_hit.normal * load, _hit.point);
  Grip(load, brakeLeft, seconds);
}

// Gives what the brake has to spare once the wheel stands still, in N m s.
float WheelCollider::ApplyTorques(float seconds) {
  const float momentum = _spin * Inertia() + motorTorque * seconds, brake = brakeTorque * seconds;
  _spin = MoveTowards(momentum, 0, brake) / Inertia();
  return std::max(brake - std::fabs(momentum), 0.0f);
}

// However high its curves go, a tyre never pushes harder than it takes to end its slip within the step.
void WheelCollider::Grip(float load, float brakeLeft, float seconds) {
  const Vec3 heading = GetNode().Rotation() * Quat::Yaw(steerAngle).Forward();
  const Vec3 forward = Vec3::ProjectOnPlane(heading, _hit.normal).Normalized();
  const Vec3 right = Vec3::Cross(_hit.normal, forward);
  const Vec3 velocity = _body->PointVelocity(_hit.point) + ThePhysics().Gravity() * seconds;
  const float travel = Vec3::Dot(velocity, forward), slide = Vec3::Dot(velocity, right);
  const float share = _body->Mass() / float(_wheelsOfBody), pace = std::max(std::fabs(travel), kWalkingPace);
  float overrun = _spin * radius - travel;
  _hit.forwardSlip = overrun / pace;
  _hit.sidewaysSlip = slide / pace;
  auto mostImpulse = [&](const WheelFrictionCurve& curve, float slip) {
    if (std::fabs(travel) < kWalkingPace) slip = std::max(std::fabs(slip), curve.extremumSlip);
    return curve.Evaluate(slip) * load * seconds;
  };

  // First against the brake, for as long as that holds the wheel; then against the wheel's own weight.
  const float most = mostImpulse(forwardFriction, _hit.forwardSlip);
  const float held = Within(overrun * share, std::min(most, brakeLeft / radius));
  overrun -= held / share;
  const float rolled = Within(overrun / (1 / share + radius * radius / Inertia()), most - std::fabs(held));
  _spin -= rolled * radius / Inertia();

  const float sideways = Within(-slide * share, mostImpulse(sidewaysFriction, _hit.sidewaysSlip));
  _body->AddForceAtPosition((forward * (held + rolled) + right * sideways) / seconds, _hit.point);
}

}  // namespace engine
