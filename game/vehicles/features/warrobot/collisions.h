#pragma once
// What the robot feels around itself: the ground and its slope, a wall ahead, a roof above, and when it has landed.

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class Archive;
class CharacterCapsule;
class Node;
}  // namespace engine

namespace vehicles::warrobot {

struct CollisionSettings {
  core::LayerSet groundLayer;    // all that its capsule can stand on
  core::LayerSet ignoredLayers;  // no wall and no roof
  void Fields(engine::Archive& a);
};

class Collisions {
 public:
  // `directionTarget` lies at the capsule's lower end, and looks where the robot does.
  Collisions(const CollisionSettings& settings, const engine::CharacterCapsule& capsule,
             const engine::Node& directionTarget)
      : _settings(settings), _capsule(capsule), _directionTarget(directionTarget) {}

  engine::Event<> OnLand;       // only below the height at which the fall began
  engine::Event<float> onFall;  // right after it: the metres fallen

  bool isGrounded = false, frontCollision = false;
  float slopeAngle = 0;   // degrees, of whatever part of the ground the capsule would come down on
  float slopeAngle1 = 0;  // straight under its middle
  engine::Vec3 slopeNormal = engine::Vec3::Up();
  float aboveDistance = 0;  // m from its middle to a roof

  void Update(float seconds, float verticalSpeed);
  void Reset();  // it has not been falling
  float FallingTime() const { return _fallingTime; }
  bool IsTooSteep() const;
  bool HasHeadroom() const;  // for a jump

 private:
  void Probe();
  void DetectLanding(float verticalSpeed);

  const CollisionSettings& _settings;
  const engine::CharacterCapsule& _capsule;
  const engine::Node& _directionTarget;
  float _fallingTime = 0;
  float _lastYPos = 0;  // where the fall began
  bool _landed = true, _fallingStarted = false;
};

}  // namespace vehicles::warrobot
