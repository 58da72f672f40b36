/*
 * Turns a press of crouch into a slide. CheckForSlide decides on the input event whether one
 * begins; OnUpdate then runs down its time, holds the default movement off and writes the velocity
 * into this mechanic's slot. CancelSlide ends it, after a landing, at an obstacle in front, when
 * he no longer crouches on the ground or when the time is up.
 */
#include "game/player/movement/sliding.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/player_state.h"

namespace player {

using engine::Vec2;
using engine::Vec3;

void Sliding::OnCreated() {
  _playerController = &GetNode().Require<PlayerController>();
  _playerController->collisions->OnLand.Add(this, &Sliding::CancelSlide);
}

void Sliding::OnStarted() {
  mechanicEnabled = true;
  _slideDuration = slideDuration;
  _playerController->inputManager->onCrouchInputDown.Add(this, &Sliding::CheckForSlide);
  _mechanicIndex = _playerController->TakeSlot();
}

void Sliding::CheckForSlide() {
  const Collisions& around = *_playerController->collisions;
  if (!IsActive() || !mechanicEnabled || _slide) return;
  if (around.frontCollision || _slideTimer < timeBetweenSlides) return;
  // The wait begins anew even if the next line finds him too slow or in the air.
  _slideTimer = 0;
  _slide = _playerController->playerVelocity.Flat().Length() > slidingSpeedThreshold && around.isGrounded;
  if (_slide) OnSlide();
}

void Sliding::CancelSlide() {
  _slide = false;
  PlayerState& state = *_playerController->playerState;
  state.sliding = false;
  _slideDuration = slideDuration;
  if (state.crouching && endOfSlideCancelsCrouch) _playerController->crouching->Crouch(false);
  _playerController->velocities[size_t(_mechanicIndex)] = {};
}

void Sliding::OnUpdate() {
  Vec3& slot = _playerController->velocities[size_t(_mechanicIndex)];
  if (!mechanicEnabled) {
    slot = {};
    return;
  }
  float time = engine::TheClock().DeltaTime();
  const Collisions& around = *_playerController->collisions;
  PlayerState& state = *_playerController->playerState;
  Vec2 input = _playerController->inputManager->MoveInput();
  // The direction is frozen while he slides; without input the last one stays.
  if (!_slide && !(input == Vec2())) {
    _slideDirection = (GetNode().Right() * input.x + GetNode().Forward() * input.y).Normalized();
  }
  // In the air neither of the other branches applies, so the slide goes on and its time stands
  // still.
  if (!_slide) {
    state.sliding = false;
  } else if (around.isGrounded && state.crouching) {
    _slideDuration -= time;
    state.sliding = true;
    if (_slideDuration <= 0) CancelSlide();
  } else if (around.isGrounded) {
    CancelSlide();
  }
  if (_slide) {
    _playerController->defaultMovement->mechanicEnabled = false;
    // Hands the default movement back once, not every frame, so that others can switch it off
    // between slides.
    _reset = false;
  } else if (!_reset) {
    // The dead don't walk on.
    _playerController->defaultMovement->mechanicEnabled = _playerController->healthManager->Health() > 0;
    _reset = true;
  }
  if (_slide && around.frontCollision) CancelSlide();
  if (_slideTimer < timeBetweenSlides) _slideTimer += time;
  // Slows evenly with the time left: 9 m/s with 0.4 of 0.8 seconds to go gives 4.5. After a cancel
  // the slot stays at zero.
  if (_slide) slot = _slideDirection * (slidingVelocity * (_slideDuration / slideDuration));
}

}  // namespace player
