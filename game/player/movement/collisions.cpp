#include "game/player/movement/collisions.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/player/movement/platform_movement.h"

namespace player {

using engine::Hit;
using engine::ThePhysics;
using engine::Vec3;

void Collisions::OnStarted() {
  _playerController = &GetNode().Require<PlayerController>();
  _capsule = _playerController->characterController;
  _initialHeight = _capsule->Height();
  _lastYPos = GetNode().Position().y;
}

void Collisions::OnUpdate() {
  SetSphereCastPosition();
  CheckGround();
  CheckFrontCollision();
  SphereCastAbove();
  CheckIfLanded();
  LineCastDown();
}

void Collisions::SetSphereCastPosition() { _castPos = GetNode().Position(); }

void Collisions::CheckGround() {
  float length = _capsule->Height() + 2 * _capsule->skinWidth;
  downHit = {};
  bool isHit =
      ThePhysics().SphereCast(_castPos, _capsule->Radius(), -Vec3::Up(), length, groundLayer, &downHit);
  // A lift on its way down is ahead of him until he is carried after it, later in this frame.
  float reach = 2 * _capsule->skinWidth + _playerController->platformMovement->SunkSinceLastStep();
  isGrounded = isHit && downHit.distance <= _capsule->Height() / 2 - _capsule->Radius() + reach;
  groundHit = isGrounded ? downHit : Hit();
  _groundBody = groundHit.body;
  // Wedged between two things he stands as well, though there is nothing under him.
  if (!isGrounded && _capsule->IsGrounded() && _playerController->playerVelocity.y == 0) {
    isGrounded = true;
    groundHit.point = _castPos - Vec3::Up() * (_capsule->Height() / 2);
    groundHit.normal = Vec3::Up();
  }
  slopeAngle = isHit ? Vec3::Angle(Vec3::Up(), downHit.normal) : 0;
  slopeNormal = isHit ? downHit.normal : Vec3();
  _fallingTime = isGrounded ? 0 : _fallingTime + engine::TheClock().DeltaTime();
}

void Collisions::CheckFrontCollision() {
  Vec3 low = _castPos - Vec3::Up() * (_capsule->Height() / 2 - _capsule->Radius());
  frontHit = {};
  frontCollision = ThePhysics().SphereCast(low, _capsule->Radius(), GetNode().Forward(),
                                           _capsule->Radius() / 2, ~ignoredLayers, &frontHit);
}

void Collisions::SphereCastAbove() {
  float length = 2 * (_initialHeight + _capsule->skinWidth);
  aboveHit = {};
  bool isHit =
      ThePhysics().SphereCast(_castPos, _capsule->Radius(), Vec3::Up(), length, ~ignoredLayers, &aboveHit);
  aboveDistance =
      isHit ? Vec3::Distance(aboveHit.point, _castPos) - (_capsule->Height() / 2 + _capsule->skinWidth)
            : length;
}

void Collisions::CheckIfLanded() {
  float height = GetNode().Position().y;
  if (!_fallingStarted && !isGrounded && _playerController->playerVelocity.y < 0) {
    _lastYPos = height;
    _fallingStarted = true;
  }
  if (!isGrounded) _landed = false;
  if (isGrounded && _landed) _lastYPos = height;  // what a lift or a slope takes him down is no fall
  if (!isGrounded || _landed) return;
  _landed = true;
  _fallingStarted = false;
  float fall = _lastYPos - height;
  _lastYPos = height;
  if (fall <= 0) return;
  OnLand();
  onFall(fall);
}

void Collisions::LineCastDown() {
  float length = 2 * (_initialHeight + _capsule->skinWidth);
  downLineHit = {};
  bool isHit = ThePhysics().Raycast(_castPos, -Vec3::Up(), length, ~ignoredLayers, &downLineHit);
  slopeAngle1 = isHit ? Vec3::Angle(Vec3::Up(), downLineHit.normal) : 0;
}

void Collisions::RestartFall() {
  _lastYPos = GetNode().Position().y;
  _fallingStarted = false;
  _fallingTime = 0;
}

}  // namespace player
