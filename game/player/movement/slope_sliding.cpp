/*
 * Pushes the player down ground steeper than the capsule's slope limit, gathering speed in a slot
 * of the controller and telling PlayerState about it. On ground within the limit the speed is
 * dropped at once.
 */
#include "game/player/movement/slope_sliding.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_state.h"

namespace player {

using engine::Vec3;

constexpr float kSlideSpeed = 20;  // m/s down a vertical wall
constexpr float kGather = 2;       // share of the way to that speed a second

void SlopeSliding::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }
void SlopeSliding::OnStarted() {
  mechanicEnabled = true;
  _mechanicVectorIndex = _playerController->TakeSlot();
}

void SlopeSliding::OnUpdate() {
  Vec3& slot = _playerController->velocities[size_t(_mechanicVectorIndex)];
  if (!mechanicEnabled) {
    slot = {};
    return;
  }
  const Collisions& ground = *_playerController->collisions;
  bool isSteep = ground.slopeAngle > _playerController->characterController->slopeLimit;
  if (isSteep) {
    Vec3 normal = ground.slopeNormal;
    // The double cross product points down along the slope, and its length is the sine of the
    // angle: at 60 degrees about 17.3 m/s, on a vertical wall the full 20.
    Vec3 target = Vec3::Cross(Vec3::Cross(Vec3::Up(), normal), normal) * kSlideSpeed;
    _slopeMoveVector = Vec3::Lerp(_slopeMoveVector, target, kGather * engine::TheClock().DeltaTime());
  } else {
    _slopeMoveVector = {};
  }
  _playerController->playerState->slopeSliding = isSteep;
  slot = _slopeMoveVector;
}

}  // namespace player
