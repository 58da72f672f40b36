/*
 * Hangs a chase camera behind a vehicle and keeps it out of obstacles. Initialize picks up the
 * target's VehicleParent and must run again whenever the target changes; until it finds one, the
 * late update does nothing. The smoothed look, up and turn carry over from frame to frame, and
 * BasicCameraInput feeds in the direction to look.
 */
#include "game/vehicles/physics/proving_ground/camera_control.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

using engine::Vec3;

void CameraControl::Initialize() {
  _vp = target ? target->GetComponent<VehicleParent>() : nullptr;
  if (!_vp) return;
  _forwardLook = target->Forward();
  _upLook = GlobalControl::worldUpDir;
  _smoothYRot = 0;
}

// Every frame, not every step: the vehicle is drawn between two steps, and would tremble otherwise.
void CameraControl::OnLateUpdate() {
  if (!_vp) return;
  constexpr float kRate = 6;  // a second
  // The share of the gap to close this frame, whatever the frame rate: about 0.095 at 60 frames a
  // second, and two half frames close as much as one whole.
  float blend = 1 - std::exp(-kRate * engine::TheClock().DeltaTime());
  bool isGrounded = _vp->groundedWheels > 0;
  Vec3 up = stayFlat || !isGrounded ? GlobalControl::worldUpDir : _vp->wheelNormalAverage;
  // In the air it keeps its own look, so a tumbling vehicle does not whirl the view around.
  Vec3 forward = Vec3::ProjectOnPlane(isGrounded ? target->Forward() : _forwardLook, up).Normalized();
  _upLook = Vec3::Lerp(_upLook, up, blend).Normalized();
  if (forward != Vec3()) _forwardLook = Vec3::Lerp(_forwardLook, forward, blend).Normalized();
  // Right alone (1, 0) gives 90 degrees, straight back (0, -1) gives 180.
  float wantedTurn = xInput == 0 && yInput == 0 ? 0 : std::atan2(xInput, yInput) * engine::kRadToDeg;
  _smoothYRot = engine::LerpAngle(_smoothYRot, wantedTurn, blend);

  Vec3 lookDir = engine::Quat::AngleAxis(_smoothYRot, _upLook) * _forwardLook,
       pivot = target->Position() + _upLook;
  Vec3 place = target->Position() - lookDir * (distance + _vp->cameraDistanceChange) +
               _upLook * (height + _vp->cameraHeightChange);
  engine::Hit hit;
  if (engine::ThePhysics().Linecast(pivot, place, castMask, &hit)) {
    // Pulled in from the hit by three near-plane distances, so that the view does not cut into the
    // surface.
    place = Vec3::MoveTowards(hit.point, pivot, GetNode().Require<engine::Camera>().near * 3);
  }
  GetNode().SetPosition(place);
  GetNode().LookAt(pivot, _upLook);
}

void BasicCameraInput::OnFixedUpdate() {
  if (xInputAxis.empty() || yInputAxis.empty()) return;
  const engine::Input& input = engine::TheInput();
  GetNode().Require<CameraControl>().SetInput(input.Axis(xInputAxis), input.Axis(yInputAxis));
}

}  // namespace vehicles
