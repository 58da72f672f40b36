/*
 * Carries the player by remembering where on a platform he stood. Track() stores his place in the
 * platform's own space after his step; Carry() looks up where that place is now and moves him by
 * the difference before his next step. Turning platforms thus carry him round as well. When he
 * leaves one into the air, its level velocity goes into his slot until he is grounded or in water.
 */
#include "game/player/movement/platform_movement.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_state.h"
#include "game/scene/markers/markers.h"
#include "game/scene/water/water_level.h"

namespace player {

using engine::Node;
using engine::Vec3;

void PlatformMovement::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }
void PlatformMovement::OnStarted() {
  mechanicEnabled = true;
  _mechanicIndex = _playerController->TakeSlot();
}

void PlatformMovement::Carry() {
  YawDelta = 0;
  PlayerState& state = *_playerController->playerState;
  state.platforming = false;
  Vec3& slot = _playerController->velocities[size_t(_mechanicIndex)];
  if (!mechanicEnabled || !_playerController->characterController->IsActive()) {
    _platform.Clear();
    _inheritedVelocity = slot = {};
    return;
  }
  bool isInWater =
      scene::WaterLevel::IsKnown() && GetNode().Position().y < scene::WaterLevel::SurfaceHeight();
  if (_playerController->collisions->isGrounded || isInWater) _inheritedVelocity = {};
  slot = _inheritedVelocity;
  if (!_platform) return;
  // For a deck at 3 m/s and a frame of 0.02 s this is 0.06 m.
  Vec3 way = _platform->ToWorld(_localPoint) - _lastPoint;
  float time = engine::TheClock().DeltaTime();
  // In a pause no time passes, and the division must not happen.
  _platformVelocity = time > 0 ? way / time : Vec3();
  YawDelta = engine::DeltaAngle(_lastYaw, YawOf(_platform->Forward()));
  // Only the flag has a threshold, of 1 mm a frame. A smaller way still carries him, so a slow
  // platform does not slip away under him.
  state.platforming = way.SqrLength() > MinCarrySqr;
  if (way == Vec3()) return;
  _playerController->characterController->Move(way, _platform.Get());
  if (auto& eyes = _playerController->cameraReference->cameraReference)
    eyes->SetPosition(eyes->Position() + way);
}

float PlatformMovement::SunkSinceLastStep() const {
  return _platform ? std::max(_lastPoint.y - _platform->ToWorld(_localPoint).y, 0.0f) : 0;
}

void PlatformMovement::Track() {
  bool isOn = mechanicEnabled && _playerController->characterController->IsActive();
  Node* found = isOn ? FindPlatform() : nullptr;
  // Only into the air: who steps from a platform onto firm ground keeps nothing. This has to come
  // before the next line, which clears the velocity for the new platform.
  if (_platform && !found && !_playerController->collisions->isGrounded)
    _inheritedVelocity = _platformVelocity.Flat();
  if (!(_platform == found)) _platformVelocity = {};
  _platform = found;
  if (!found) return;
  // Stored even when the platform is the same, because his own step has moved him on it.
  _lastPoint = GetNode().Position();
  _localPoint = found->ToLocal(_lastPoint);
  _lastYaw = YawOf(found->Forward());
}

Node* PlatformMovement::FindPlatform() const {
  const engine::Hit& ground = _playerController->collisions->groundHit;
  return _playerController->collisions->isGrounded && IsCarrier(ground) ? ground.node : nullptr;
}

bool PlatformMovement::IsCarrier(const engine::Hit& hit) {
  if (!hit.node) return false;
  if (hit.node->GetComponent<scene::Platform>()) return true;
  // A body that physics moves freely carries him only if it is on a vehicle layer; a loose crate
  // does not.
  return hit.body && (hit.body->IsKinematic() || core::TagsLayers::IsVehicleLayer(hit.layer));
}

void PlatformMovement::ResetPlatform() {
  _platform.Clear();
  _platformVelocity = _inheritedVelocity = {};
  YawDelta = 0;
}

}  // namespace player
