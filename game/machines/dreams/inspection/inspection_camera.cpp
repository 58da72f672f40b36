/*
 * Keeps a camera circling a podium's model: swipes feed a smoothed turn, and the turned pose is
 * taken only if nothing solid stands in its way. Tick drives it all through TryPose, where Frame
 * works out the position and IsClear may refuse it. The distance is kept in _distance between
 * frames, and zero there means that it must be measured anew.
 */
#include "game/machines/dreams/inspection/inspection_camera.h"

#include <array>
#include <cmath>

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/matrix.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/machines/dreams/podium/dream_podium_view.h"

namespace machines {

using engine::Quat;
using engine::Vec2;
using engine::Vec3;

// The box of 5 by 3 by 5 metres stands in until SetBounds brings the model's own. It is laid out
// from podium.modelAnchor, which must therefore be set already.
DreamMachineInspectionCamera& DreamMachineInspectionCamera::Make(engine::Camera& output,
                                                                 DreamMachinePodiumView& podium,
                                                                 engine::Node* player) {
  engine::Node& node = engine::Node::Create("Dream Machine Inspection Camera");
  node.SetPose(output.GetNode().Position(), output.GetNode().Rotation());
  auto& camera = node.AddComponent<DreamMachineInspectionCamera>();
  camera.fieldOfView = output.fieldOfView;
  camera._output = output;
  camera._podium = podium;
  camera._player = player;
  camera._orbit = podium.InspectionOrbit();
  camera._bounds = engine::Bounds::FromCenter(podium.modelAnchor->Position() + Vec3::Up() * 2, {5, 3, 5});
  camera._parts = {camera._bounds};
  return camera;
}

// Clearing _hasPose lets the next Tick search for a clear side again. _orbit stays, so that search
// begins at the angle he had turned to.
void DreamMachineInspectionCamera::SetBounds(const engine::Bounds& bounds,
                                             std::vector<engine::Bounds> parts) {
  _bounds = bounds;
  _parts = std::move(parts);
  _distance = 0;
  _hasPose = false;
  _isDirty = true;
}

void DreamMachineInspectionCamera::Tick(float panelFraction) {
  const float seconds = engine::TheClock().UnscaledDeltaTime();
  if (!_output || !_podium || seconds <= 0) return;
  // _swipe dies away to zero and _rotation trails after it, so one call of Orbit gives a turn that
  // starts and ends softly.
  _swipe = engine::SmoothDamp(_swipe, Vec2(), _swipeVelocity, SwipeSmoothTime, seconds, SwipeMaxSpeed);
  _rotation =
      engine::SmoothDamp(_rotation, _swipe, _rotationVelocity, RotationSmoothTime, seconds, RotationMaxSpeed);
  const engine::Matrix projection = _output->Projection();
  const float aspect = projection.At(1, 1) / projection.At(0, 0);
  const bool isSameView =
      std::fabs(aspect - _aspect) < 1e-3f && std::fabs(panelFraction - _panelFraction) < 1e-3f;
  if (!_isDirty && isSameView && _rotation.Length() < 1e-5f) return;
  if (!isSameView) _distance = 0;
  _isDirty = false;
  // Frame and MeasureDistance read both of these, so they must be stored before TryPose.
  _aspect = aspect;
  _panelFraction = panelFraction;
  const float pitch = engine::Clamp(_orbit.y - _rotation.y, MinimumPitch, MaximumPitch);
  const float yaw = _orbit.x + _rotation.x;
  // A blocked turn leaves the camera at its last clear pose. Only without one are the other sides
  // tried, from 45 to 315 degrees further round.
  if (TryPose(yaw, pitch) || _hasPose) return;
  for (int i = 1; i < 8; ++i) {
    if (TryPose(yaw + 45.0f * float(i), pitch)) return;
  }
}

bool DreamMachineInspectionCamera::TryPose(float yaw, float pitch) {
  const Quat rotation = Quat::FromEuler({pitch, yaw, 0});
  const Vec3 position = Frame(rotation);
  if (!IsClear(position)) return false;
  GetNode().SetPose(position, rotation);
  _hasPose = true;
  // Moves only with an accepted pose, so swiping against a wall stores up no hidden turn.
  _orbit = {yaw, pitch};
  return true;
}

Vec3 DreamMachineInspectionCamera::Frame(const Quat& rotation) {
  if (_distance == 0) {
    // The largest need over 12 yaws and 7 pitches serves all of them, so the camera does not move
    // in and out as it turns.
    for (int yaw = 0; yaw < 360; yaw += 30) {
      for (int pitch = 28; pitch <= 76; pitch += 8)
        _distance = std::max(_distance, MeasureDistance(Quat::FromEuler({float(pitch), float(yaw), 0})));
    }
    _distance *= _podium->inspectionDistanceScale * 1.04f;
  }
  const float t = std::tan(fieldOfView * engine::kDegToRad / 2);
  // Lowering the camera raises the model into the middle of the free part: with a panel of 0.4
  // that middle lies 0.4 half-heights above the screen's own.
  const float lift = _panelFraction - 2 * _podium->inspectionVerticalOffset;
  return _bounds.Center() - rotation.Forward() * _distance - rotation * Vec3::Up() * (lift * t * _distance);
}

float DreamMachineInspectionCamera::MeasureDistance(const Quat& rotation) const {
  constexpr float kSides = 0.9f, kMargin = 0.04f, kLeastRoom = 0.15f;
  const float t = std::tan(fieldOfView * engine::kDegToRad / 2);
  // Half the free height at one metre's distance; a panel of 0.9 would leave 0.06, so 0.15 is used
  // instead.
  const float room = t * std::max(1 - _panelFraction - kMargin, kLeastRoom);
  const float header = _podium->HeaderWorldHeight();
  const Quat toView = rotation.Inverse();
  float distance = 1;
  for (const engine::Bounds& part : _parts) {
    for (int corner = 0; corner < 8; ++corner) {
      const Vec3 at{corner & 1 ? part.max.x : part.min.x, corner & 2 ? part.max.y : part.min.y,
                    corner & 4 ? part.max.z : part.min.z};
      const Vec3 seen = toView * (at - _bounds.Center());
      // A corner lies at depth distance + seen.z, hence the subtraction: nearer corners, with
      // negative z, ask for more distance.
      const float across = std::fabs(seen.x) / (t * _aspect * kSides) - seen.z;
      const float up = std::max(std::fabs(seen.y), seen.y + header) + t * std::fabs(seen.z) * _panelFraction;
      distance = std::max({distance, across, up / room - seen.z});
    }
  }
  return distance;
}

// Walls and houses; a lamp post or a passing car never is in the way.
bool DreamMachineInspectionCamera::IsClear(Vec3 position) const {
  const engine::LayerMask layers = ~core::TagsLayers::MaskOf({core::TagsLayers::LayerIgnoreRaycast});
  auto isObstacle = [&](const engine::Found& found) {
    // The sweep starts inside the model, so the podium's own shapes must not count, nor the
    // player's.
    if (found.body || !found.node || found.node->IsBelow(_podium->GetNode())) return false;
    if (_player && found.node->IsBelow(*_player)) return false;
    const Vec3 size = found.collider->GetBounds().Size();
    return size.x >= MinObstacleWidth && size.z >= MinObstacleWidth;
  };
  std::array<engine::Hit, 32> hits;
  const Vec3 way = position - _bounds.Center();
  const int count = engine::ThePhysics().SphereCastAll(_bounds.Center(), CollisionRadius, way.Normalized(),
                                                       way.Length(), layers, hits);
  for (int i = 0; i < count; ++i) {
    if (isObstacle(hits[size_t(i)])) return false;
  }
  for (const engine::Found& found : engine::ThePhysics().OverlapSphere(position, CollisionRadius, layers)) {
    if (isObstacle(found)) return false;
  }
  return true;
}

}  // namespace machines
