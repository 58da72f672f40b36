/*
 * Drives a vehicle towards a target by setting the throttle, brake, steering and handbrake of the
 * VehicleParent beside it. Each fixed step it takes up a changed target, aims, moves on along the
 * waypoints and looks whether it is stuck; Drive then turns the outcome into inputs. The timers
 * and _close carry the decisions between these stages, so their order matters.
 */
#include "game/vehicles/physics/proving_ground/follow_ai.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/assists/vehicle_assist.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/proving_ground/stand_alone_input.h"

namespace vehicles {

using engine::Vec3;

void FollowAI::OnStarted() {
  _vp = &GetNode().Require<VehicleParent>();
  _va = GetNode().GetComponent<VehicleAssist>();
  _initialSpeed = speed;
}

void FollowAI::OnFixedUpdate() {
  if (!target) return;
  float step = engine::TheClock().FixedDeltaTime();
  if (target != _targetPrev) TakeTarget();
  Aim();
  if (_targetWaypoint) PassWaypoint();
  // The chain ended in PassWaypoint. This last Drive, with _close set, cuts the throttle, and its
  // inputs must do from here on, as later steps return at the top.
  if (!target) return Drive();
  _brakeTime = std::max(_brakeTime - step, 0.0f);
  _close = !_targetWaypoint && Vec3::Distance(GetNode().Position(), target->Position()) <= followDistance;
  GetUnstuck(step);
  Drive();
}

void FollowAI::TakeTarget() {
  _targetPrev = target;
  _targetBody = F::GetTopmostParentComponent<engine::RigidBody>(*target);
  if (!_targetBody) _targetBody = target->GetComponent<engine::RigidBody>();
  _targetWaypoint = target->GetComponent<VehicleWaypoint>();
  if (_targetWaypoint) _prevSpeed = _targetWaypoint->speed;
}

// At where the target will be in a second; at where it was last seen while it is hidden.
void FollowAI::Aim() {
  if (!_targetWaypoint &&
      engine::ThePhysics().Linecast(GetNode().Position(), target->Position(), viewBlockMask))
    return;
  _targetPoint = target->Position() + (_targetBody ? _targetBody->Velocity() : Vec3());
}

void FollowAI::PassWaypoint() {
  if (Vec3::Distance(GetNode().Position(), target->Position()) > _targetWaypoint->radius) return;
  VehicleWaypoint* next = _targetWaypoint->nextPoint.Get();
  target = next ? &next->GetNode() : nullptr;
  _close = !next;  // the end of the chain
  if (!next) return;
  // Scaled from the initial throttle, not the current one, so that slow points do not add up: 0.5
  // after a start at 0.8 gives 0.4.
  speed = engine::Clamp01(next->speed * _initialSpeed);
  // From 1 to 0.5 brakes for 2 s, at first with nearly 0.4 and then fading, as Braking returns a
  // fifth of the time left.
  if (next->speed < _prevSpeed && next->speed > 0) _brakeTime = _prevSpeed / next->speed;
}

void FollowAI::GetUnstuck(float step) {
  bool stands = std::fabs(_vp->localVelocity.z) < 1 && !_close && _vp->groundedWheels > 0;
  _stoppedTime = stands ? _stoppedTime + step : 0;
  // A new attempt waits until the last one has run out.
  if (_stoppedTime > stopTimeReverse && _reverseTime == 0) {
    _reverseTime = reverseAttemptTime;
    ++_reverseAttempts;
  }
  // Driving freely in between does not clear the count. With a limit of 1, the second attempt sets
  // it down instead of backing up.
  if (resetReverseCount >= 0 && _reverseAttempts > resetReverseCount) {
    _reverseAttempts = 0;
    _reverseTime = 0;
    const VehicleWaypoint* next = _targetWaypoint ? _targetWaypoint->nextPoint.Get() : nullptr;
    StartCoroutine(
        SetDown(GetNode(), _targetPoint, next ? next->GetNode().Position() - _targetPoint : _vp->forwardDir));
  }
  _reverseTime = std::max(_reverseTime - step, 0.0f);

  // Without a VehicleAssist this stays 0, and it is never set upright.
  _rolledOverTime = _va && _va->rolledOver ? _rolledOverTime + step : 0;
  if (rollResetTime >= 0 && _rolledOverTime > rollResetTime) {
    _rolledOverTime = 0;
    StartCoroutine(SetUpright(GetNode()));
  }
}

void FollowAI::Drive() {
  Vec3 position = GetNode().Position(), dirToTarget = (_targetPoint - position).Normalized();
  float lookDot = Vec3::Dot(_vp->forwardDir, dirToTarget), steerDot = Vec3::Dot(_vp->rightDir, dirToTarget);
  float distance = target ? Vec3::Distance(position, target->Position()) : 0,
        forwardSpeed = _vp->localVelocity.z;
  bool reverses = _reverseTime > 0;

  // Eases off over the last 1 m/s: with a target of 17 it gives full throttle up to 16, half at
  // 16.5 and none from 17.
  float speedLimit = targetVelocity > 0 ? engine::Clamp01(targetVelocity - forwardSpeed) : 1;
  // With the target behind, it still drives while slower than 5, as it can't turn around standing.
  bool drives = !_close && !reverses && _vp->groundedWheels > 0 && (lookDot > 0 || forwardSpeed < 5);
  _vp->SetAccel(drives ? speed * speedLimit : 0);
  _vp->SetBrake(Braking(lookDot, distance));
  if (reverses) {
    // Mirrored, because the nose swings the other way in reverse.
    _vp->SetSteer(_close ? 0 : -F::Sign(steerDot));
  } else {
    // Within about 4.5 m the direction swings fast, so small errors steer less: 0.5 becomes 0.25.
    _vp->SetSteer(distance * distance <= 20 ? steerDot * std::fabs(steerDot) : steerDot);
  }
  _vp->SetEbrake((_close && forwardSpeed <= 0.1f) || (lookDot <= 0 && _vp->velMag > 20) ? 1 : 0);
}

// The first case that fits wins. Reversing comes first, because full brake without throttle is how
// Drive asks to back up.
float FollowAI::Braking(float lookDot, float distance) const {
  float forwardSpeed = _vp->localVelocity.z;
  if (_reverseTime > 0) return 1;
  if (_brakeTime > 0) return _brakeTime * 0.2f;
  // With a followDistance of 10 it brakes by 0.6 at 4 m; the lower bound of 0.01 keeps a distance
  // of 0 from dividing by zero.
  if (_close && forwardSpeed > 0.1f) return 1 - std::min(distance / std::max(followDistance, 0.01f), 1.0f);
  // For a target 60 to 90 degrees off the nose, harder the further it lies to the side.
  return lookDot > 0 && lookDot < 0.5f && forwardSpeed > 10 ? 0.5f - lookDot : 0;
}

}  // namespace vehicles
