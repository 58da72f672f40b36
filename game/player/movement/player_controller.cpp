/*
 * Moves the player once per update by the sum of the velocity slots, in which each mechanic keeps
 * its own share. Init() must come before the mechanics start, as they reach one another through
 * the references it fills. The platform's carrying frames the step: Carry() before it, Track()
 * after it. The speed is then measured from the way really made.
 */
#include "game/player/movement/player_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/health/collision_damage.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/gravity.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/platform_movement.h"
#include "game/player/movement/player_state.h"
#include "game/player/movement/sliding.h"
#include "game/player/movement/slope_sliding.h"

namespace player {

using engine::Vec3;

void PlayerController::Init(InputManager& input) {
  inputManager = input;
  engine::Node& node = GetNode();
  healthManager = &node.Require<HealthManager>();
  playerState = &node.Require<PlayerState>();
  collisions = &node.Require<Collisions>();
  defaultMovement = &node.Require<DefaultMovement>();
  jumping = &node.Require<Jumping>();
  crouching = &node.Require<Crouching>();
  slopeSliding = &node.Require<SlopeSliding>();
  sliding = &node.Require<Sliding>();
  gravity = &node.Require<Gravity>();
  platformMovement = &node.Require<PlatformMovement>();
  characterController = &node.Require<engine::CharacterCapsule>();
  cameraReference = &node.Require<SetCameraReferencePosition>();
  node.Require<CollisionDamage>().Init(*healthManager);
  // Taken while the capsule still has its full height. Crouching returns to it, and Jumping works
  // out the room it needs from it.
  CCInitialHeight = characterController->Height();
  _lastPlayerPos = node.Position();
}

int PlayerController::TakeSlot() {
  if (velocityVectorsCount >= kMaxVelocities)
    throw engine::InvalidOperation("The player has no velocity slot left.");
  // A slot stays with its mechanic for good; none is given back.
  return velocityVectorsCount++;
}

void PlayerController::StopMovement() {
  velocity = playerVelocity = {};
  velocities.fill({});
  // Otherwise the next update would take the way from the old place for speed.
  _lastPlayerPos = GetNode().Position();
}

void PlayerController::OnTeleported() {
  // Emptying the slots is not enough: the mechanics keep vectors of their own, such as the
  // gathered fall, and would fill them again in the next update. So each of these is reset too.
  StopMovement();
  platformMovement->ResetPlatform();
  gravity->ResetGravity();
  jumping->ResetJumping();
  collisions->RestartFall();
  cameraReference->Snap();
}

void PlayerController::OnCreated() { engine::ThePhysics().OnRescued.Add(this, &PlayerController::OnRescued); }

void PlayerController::OnRescued(engine::Node& node) {
  // The event comes from the physics and names the node, which may be another one.
  if (&node == &GetNode()) OnTeleported();
}

void PlayerController::OnUpdate() {
  float time = engine::TheClock().DeltaTime();
  platformMovement->Carry();
  velocity = {};
  for (int i = 0; i < velocityVectorsCount; ++i) velocity += velocities[size_t(i)];
  if (characterController->IsActive() && time > 0) characterController->Move(velocity * time);
  platformMovement->Track();
  if (time <= 0) return;  // paused: nothing to measure
  Vec3 position = GetNode().Position();
  // Holds what walls and platforms made of the step: who runs against a wall has a `velocity` but
  // hardly a `playerVelocity`.
  playerVelocity = (position - _lastPlayerPos) / time;
  _lastPlayerPos = position;
}

}  // namespace player
