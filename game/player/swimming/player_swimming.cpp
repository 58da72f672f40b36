#include "game/player/swimming/player_swimming.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/base/tags_layers.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/gravity.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"
#include "game/player/movement/sliding.h"
#include "game/player/movement/slope_sliding.h"
#include "game/scene/water/water_configs.h"
#include "game/scene/water/water_level.h"
#include "game/scene/water/water_splash_sound.h"

namespace player {

using engine::Vec3;
using scene::WaterLevel;

namespace {
constexpr float kStill = 0.1f;       // m/s
constexpr float kLedgeDepth = 0.3f;  // metres behind its edge at which a ledge is felt for
constexpr float kLongestClimb = 1;   // seconds
}  // namespace

void PlayerSwimSettings::Fields(engine::Archive& a) {
  a("chestHeightRatio", chestHeightRatio)("exitMargin", exitMargin)("surfaceOffset", surfaceOffset);
  a("swimSpeed", swimSpeed)("driftSpeed", driftSpeed)("headHeightRatio", headHeightRatio);
  a("headExitMargin", headExitMargin)("enterBlendDuration", enterBlendDuration);
  a("climbProbeDistance", climbProbeDistance)("maxClimbHeight", maxClimbHeight)("climbSpeed", climbSpeed);
  a("diveThresholdAngle", diveThresholdAngle)("splashForwardOffset", splashForwardOffset);
}

void PlayerSwimming::Init(engine::Node* cameraTransform, const scene::WaterEffectsConfig* effects) {
  _cameraTransform = cameraTransform;
  _splash.emplace(GetNode(), effects ? effects->SwimSplash : nullptr);
  _swimSound = effects ? effects->AddSwimSound(GetNode()) : nullptr;
}

void PlayerSwimming::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }
void PlayerSwimming::OnStarted() { _velocityIndex = _playerController->TakeSlot(); }
void PlayerSwimming::OnDisabled() { ForceExit(); }

float PlayerSwimming::GetWaterSurfaceHeight() { return WaterLevel::SurfaceHeight(); }

bool PlayerSwimming::HasMoveInput() const {
  return _playerController && _playerController->inputManager->MoveInput().SqrLength() >= 1e-10f;
}

float PlayerSwimming::HalfHeight() const { return _playerController->characterController->Height() / 2; }
float PlayerSwimming::ChestHeight() const {
  return GetNode().Position().y + HalfHeight() * settings.chestHeightRatio;
}

float PlayerSwimming::HeadHeight() const {
  if (_cameraTransform) return _cameraTransform->Position().y;
  return GetNode().Position().y + HalfHeight() * settings.headHeightRatio;
}

const engine::Node& PlayerSwimming::Reference() const {
  return _cameraTransform ? *_cameraTransform : GetNode();
}

void PlayerSwimming::OnUpdate() {
  float seconds = engine::TheClock().DeltaTime();
  if (seconds <= 0) return;
  if (_isSwimming) UpdateClimb(seconds);
  if (WantsToSwim() != _isSwimming) SetSwimming(!_isSwimming);
  if (!_isSwimming) return;

  SetGroundMechanics(false);                     // healing switches some of them on
  _playerController->collisions->RestartFall();  // water breaks any fall, and diving is none
  UpdateUnderwater();
  Vec3 velocity = Velocity(seconds);
  _playerController->velocities[size_t(_velocityIndex)] = velocity;
  ShowWake(velocity);
}

// --- in and out ---

bool PlayerSwimming::WantsToSwim() const {
  if (!WaterLevel::IsKnown() || _climb) return _isSwimming;
  float surface = WaterLevel::SurfaceHeight();
  return _isSwimming ? surface >= ChestHeight() - settings.exitMargin : surface > ChestHeight();
}

void PlayerSwimming::ForceExit() {
  if (_isSwimming) SetSwimming(false);
}

void PlayerSwimming::SetGroundMechanics(bool enabled) {
  PlayerController& body = *_playerController;
  body.gravity->mechanicEnabled = body.defaultMovement->mechanicEnabled = body.jumping->mechanicEnabled =
      enabled;
  body.crouching->mechanicEnabled = body.sliding->mechanicEnabled = body.slopeSliding->mechanicEnabled =
      enabled;
}

void PlayerSwimming::SetSwimming(bool swimming) {
  PlayerController& body = *_playerController;
  _isSwimming = swimming;
  SetGroundMechanics(!swimming);
  if (swimming) {
    body.jumping->ResetJumping();
    body.crouching->Crouch(false);
    body.playerState->slopeSliding = body.playerState->sliding = false;
    _enterVelocity = body.playerVelocity;
    _enterBlendTimer = settings.enterBlendDuration;
    PlaySplashSound(-_enterVelocity.y);
    constexpr float kHardestPlunge = 25;  // m/s: faster, and he would pass through the bottom
    _enterVelocity.y = std::max(_enterVelocity.y, -kHardestPlunge);
    OnEnterSwimEvent();
    return;
  }
  _climb.reset();
  body.velocities[size_t(_velocityIndex)] = {};
  ShowWake({});
  if (_isUnderwater) OnExitUnderwaterEvent();
  _isUnderwater = false;
  body.gravity->ResetGravity();
  OnExitSwimEvent();
}

void PlayerSwimming::UpdateUnderwater() {
  if (!WaterLevel::IsKnown()) return;
  float depth = WaterLevel::SurfaceHeight() - HeadHeight();
  if (!_isUnderwater && depth > 0) {
    _isUnderwater = true;
    OnEnterUnderwaterEvent();
  } else if (_isUnderwater && depth < -settings.headExitMargin) {
    _isUnderwater = false;
    PlaySplashSound(_playerController->playerVelocity.y);
    OnExitUnderwaterEvent();
  }
}

// --- climbing out: he counts as swimming until his feet are over the edge ---

void PlayerSwimming::UpdateClimb(float seconds) {
  if (_isUnderwater || _playerController->inputManager->MoveInput().y <= 0) return _climb.reset();
  if (!_climb) {
    if (std::optional<float> ledge = FindLedge()) _climb = {*ledge, kLongestClimb};
    return;
  }
  _climb->timeLeft -= seconds;
  if (GetNode().Position().y - HalfHeight() > _climb->ledge || _climb->timeLeft <= 0) _climb.reset();
}

std::optional<float> PlayerSwimming::FindLedge() const {
  engine::Physics& physics = engine::ThePhysics();
  auto ground = engine::LayerMask(core::TagsLayers::GetGroundLayers());
  Vec3 ahead = Reference().Forward().Flat().Normalized(), place = GetNode().Position();
  if (ahead == Vec3()) return {};
  engine::Hit wall, top;
  if (!physics.Raycast({place.x, ChestHeight(), place.z}, ahead, settings.climbProbeDistance, ground, &wall))
    return {};
  Vec3 above = wall.point + ahead * kLedgeDepth + Vec3::Up() * settings.maxClimbHeight;
  if (!physics.Raycast(above, -Vec3::Up(), settings.maxClimbHeight + kLedgeDepth, ground, &top)) return {};
  float height = top.point.y - place.y;
  if (height <= settings.surfaceOffset || height > settings.maxClimbHeight) return {};
  return top.point.y;
}

// --- moving ---

Vec3 PlayerSwimming::Velocity(float seconds) {
  Vec3 velocity = _climb ? Reference().Forward().Flat().Normalized() * settings.swimSpeed +
                               Vec3::Up() * settings.climbSpeed
                         : SwimVelocity(seconds);
  if (_enterBlendTimer <= 0) return velocity;
  _enterBlendTimer -= seconds;
  return Vec3::Lerp(velocity, _enterVelocity, _enterBlendTimer / settings.enterBlendDuration);
}

Vec3 PlayerSwimming::SwimVelocity(float seconds) const {
  engine::Vec2 input = _playerController->inputManager->MoveInput();
  Vec3 velocity = HasMoveInput()
                      ? (SwimForward() * input.y + Reference().Right() * input.x) * settings.swimSpeed
                      : Vec3::Up() * settings.driftSpeed;
  if (_playerController->inputManager->Jump) velocity.y = std::max(velocity.y, settings.climbSpeed);
  if (_isUnderwater) return velocity;
  if (velocity.y > -0.01f) velocity.y = settings.driftSpeed;  // whoever does not dive comes up to breathe
  float roomAbove = WaterLevel::SurfaceHeight() + settings.surfaceOffset - ChestHeight();
  velocity.y = std::min(velocity.y, roomAbove / std::max(seconds, 0.0001f));
  return velocity;
}

// At the surface he swims level until he looks well down; from there the dive steepens to straight down.
Vec3 PlayerSwimming::SwimForward() const {
  Vec3 look = Reference().Forward();
  if (_isUnderwater) return look;
  Vec3 flat = look.Flat().Normalized();
  if (flat == Vec3()) flat = GetNode().Forward().Flat().Normalized();
  float down = -std::asin(engine::Clamp(look.y, -1.0f, 1.0f)) * engine::kRadToDeg;
  float dive = down * engine::InverseLerp(settings.diveThresholdAngle, 90, down) * engine::kDegToRad;
  return flat * std::cos(dive) - Vec3::Up() * std::sin(dive);
}

// --- what is seen and heard ---

void PlayerSwimming::PlaySplashSound(float speed) const {
  Vec3 place = GetNode().Position();
  scene::WaterSplashSound::Play({place.x, WaterLevel::SurfaceHeight(), place.z},
                                engine::Clamp01(speed / DiveSpeedForFullSplash));
}

void PlayerSwimming::ShowWake(Vec3 velocity) {
  Vec3 flat = velocity.Flat(), direction = flat.Normalized();
  if (_splash && !_isUnderwater && flat.Length() >= kStill) {
    _splash->Update(GetNode().Position() + direction * settings.splashForwardOffset,
                    engine::Quat::LookRotation(direction), flat.Length() / settings.swimSpeed);
  } else if (_splash) {
    _splash->Stop();
  }
  if (!_swimSound) return;
  if (velocity.Length() < kStill) return _swimSound->Stop();
  _swimSound->volume = engine::Clamp01(velocity.Length() / settings.swimSpeed);
  if (!_swimSound->IsPlaying()) _swimSound->Play();
}

}  // namespace player
