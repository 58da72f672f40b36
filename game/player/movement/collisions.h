#pragma once
// What is under, before and above the walking player, looked up once a frame; and when he lands, from how high.

#include "engine/base/event.h"
#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

class Collisions : public engine::Component {
 public:
  engine::LayerMask groundLayer = engine::kAllLayers;
  engine::LayerMask ignoredLayers = 0;  // by the checks before, above and straight down

  engine::Event<float> onFall;  // landed, so many metres below
  engine::Event<> OnLand;       // landed after going down

  bool isGrounded = false, frontCollision = false;
  float slopeAngle = 0;     // of the ground under the capsule, in degrees
  float slopeAngle1 = 0;    // straight under its middle
  float aboveDistance = 0;  // free above the head, in metres
  engine::Vec3 slopeNormal;
  engine::Hit frontHit, aboveHit, downHit, downLineHit, groundHit;  // valid within the frame
  float FallingTime() const { return _fallingTime; }                // seconds since he last stood

  engine::RigidBody* GroundBody() const { return _groundBody.Get(); }  // also in later frames

  // He is somewhere else now: what he fell before does not count.
  void RestartFall();

  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigCollisions; }

 private:
  void SetSphereCastPosition();
  void CheckGround();
  void CheckFrontCollision();
  void SphereCastAbove();
  void CheckIfLanded();
  void LineCastDown();

  PlayerController* _playerController = nullptr;
  engine::CharacterCapsule* _capsule = nullptr;
  float _lastYPos = 0, _initialHeight = 0, _fallingTime = 0;
  bool _landed = false, _fallingStarted = false;
  engine::Vec3 _castPos;
  engine::Ref<engine::RigidBody> _groundBody;
};

}  // namespace player
