#pragma once
// The walking player: an upright capsule moved by several small mechanics on the same node. Each writes its velocity
// into a slot of its own; the controller adds them up and moves the capsule once a frame.
//
// Order within a frame: input, Collisions, the mechanics, PlayerController, PlayerState, the camera reference.

#include <array>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "engine/physics/character_capsule.h"
#include "engine/scene/component.h"

namespace player {

class Collisions;
class Crouching;
class DefaultMovement;
class Gravity;
class HealthManager;
class InputManager;
class Jumping;
class PlatformMovement;
class PlayerState;
class SetCameraReferencePosition;
class Sliding;
class SlopeSliding;

// When the parts of the rig have their turn in a frame (Component::UpdateOrder).
// Lifts move between his look at the ground and his own step, so that he stands on them as on the street.
enum RigOrder : int {
  kRigInput = -90,
  kRigCollisions = -60,
  kRigMechanics = -50,
  kRigPlatforms = -45,
  kRigController = -40,
  kRigState = -30,
};

class PlayerController : public engine::Component {
 public:
  static constexpr int kMaxVelocities = 128;

  engine::Ref<InputManager> inputManager;
  PlayerState* playerState = nullptr;
  Collisions* collisions = nullptr;
  DefaultMovement* defaultMovement = nullptr;
  Jumping* jumping = nullptr;
  Crouching* crouching = nullptr;
  SlopeSliding* slopeSliding = nullptr;
  Sliding* sliding = nullptr;
  Gravity* gravity = nullptr;
  PlatformMovement* platformMovement = nullptr;
  HealthManager* healthManager = nullptr;
  engine::CharacterCapsule* characterController = nullptr;
  SetCameraReferencePosition* cameraReference = nullptr;

  float CCInitialHeight = 0;                            // standing, in metres
  std::array<engine::Vec3, kMaxVelocities> velocities;  // m/s
  int velocityVectorsCount = 0;
  engine::Vec3 velocity;        // the sum of this frame
  engine::Vec3 playerVelocity;  // as measured over the last frame

  // Once, before the rig is switched on for the first time: its parts read all this when they wake.
  void Init(InputManager& input);
  // For a mechanic: its index in `velocities`, which is its own from now on.
  int TakeSlot();

  // Stands still. The mechanics keep what they have gathered, a fall its speed.
  void StopMovement();
  // After the node was put somewhere else: no fall, jump or platform from the old place goes on, and the camera is
  // there at once.
  void OnTeleported();

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigController; }

 private:
  void OnRescued(engine::Node& node);
  engine::Vec3 _lastPlayerPos;
};

}  // namespace player
