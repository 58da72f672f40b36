#pragma once
// Numbers of the player character. The parts of the walking player take theirs over as their own fields.

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"
#include "game/player/swimming/player_swim_settings.h"

namespace player {

// Boarding and leaving a vehicle, animal or robot.
class RigAnimatorSettings : public engine::Asset {
 public:
  float boardingHeightOffset = 0;
  float boardingRiseUpDuration = 0;
  float boardingFallDownDuration = 0;
  float boardingRigDuration = 0;
  float unBoardingHeightOffset = 0;
  float unBoardingRiseUpDuration = 0;
  float unBoardingFallDownDuration = 0;
  float unBoardingRigDuration = 0;
  core::EffectName riseEffect = core::EffectName::Whoosh;
  core::EffectName popEffect = core::EffectName::Pop;
  void Fields(engine::Archive& a) override;
};

class PlayerImmortalSettings : public engine::Asset {
 public:
  core::WorkerSettings* worker = nullptr;
  int duration = 180;  // seconds
  void Fields(engine::Archive& a) override;
};

// Brings the player back when he has left the map for too long.
class PlayerMapLimiterSettings : public engine::Asset {
 public:
  core::WorkerSettings* worker = nullptr;
  float maxDuration = 5;  // seconds
  void Fields(engine::Archive& a) override;
};

// --- the walking player ---

struct BodySettings {
  float height = 1.8f, radius = 0.35f;  // metres
  float skinWidth = 0.05f;              // metres that he keeps to everything
  float slopeLimit = 45;                // degrees; he slides down what is steeper
  float stepHeight = 0.35f;             // metres that he climbs without a jump
  int maxHealth = 100;
  float gravity = -20;  // m/s²
  void Fields(engine::Archive& a);
};

struct WalkingSettings {
  float runSpeed = 6.5f, walkSpeed = 3, strafeSpeed = 5, crouchSpeed = 1.5f, crouchStrafeSpeed = 1.5f;  // m/s
  float strafeControl = 1;  // how far each frame in the air bends the way towards the input, in tenths
  void Fields(engine::Archive& a);
};

struct JumpSettings {
  int airJumps = 0;         // jumps in the air between two landings
  float jumpVelocity = 7;   // m/s
  float coyoteTime = 0.3f;  // seconds after an edge in which a jump still counts as one from the ground
  bool jumpWhileCrouching = false;
  void Fields(engine::Archive& a);
};

struct FallSettings {
  int fallDamage = 25;                // hit points, however deep the fall
  int fallDamageHeightThreshold = 6;  // metres from which it hurts
  void Fields(engine::Archive& a);
};

ENGINE_ENUM(CrouchMode, Hold, Toggle);

struct CrouchSettings {
  ::player::CrouchMode crouchMode = ::player::CrouchMode::Toggle;
  float crouchingSpeed = 10;  // share of the way to the other height a second
  float crouchHeight = 1.1f;  // metres
  void Fields(engine::Archive& a);
};

struct SlideSettings {
  float slidingVelocity = 9;           // m/s at first
  float slideDuration = 0.8f;          // seconds
  float slidingSpeedThreshold = 5.5f;  // m/s that a slide needs
  float timeBetweenSlides = 1;         // seconds
  bool endOfSlideCancelsCrouch = true;
  void Fields(engine::Archive& a);
};

struct ClimbSettings {
  float climbingSpeed = 2.5f;        // m/s
  core::LayerSet climbingLayerMask;  // none: he does not climb
  void Fields(engine::Archive& a);
};

// How the view moves with the steps.
struct HeadbobClip {
  float steps = 0;             // a second
  float height = 0, sway = 0;  // metres up and down, left and right
  float pitch = 0, roll = 0;   // degrees
  void Fields(engine::Archive& a);
};
// One nod: down and back.
struct NodClip {
  float length = 0.3f;          // seconds
  float height = 0, pitch = 0;  // metres down, degrees down
  void Fields(engine::Archive& a);
};

struct ViewSettings {
  float fieldOfView = 70;                      // degrees from bottom to top
  float near = 0.07f;                          // metres; less than what is kept free around the head
  float interactDistance = 3, rayRange = 100;  // metres
  core::LayerSet raycastIgnoredLayers;
  float aimAssistRadius = 0.4f;  // metres
  HeadbobClip walking, running;
  NodClip jump, landing;
  float blendTime = 0.15f;      // seconds from one motion to the next
  float stepSmoothing = 0.08f;  // seconds that the view takes for a kerb
  void Fields(engine::Archive& a);
};

// What runs into him. A force is its mass times its speed towards him.
struct KnockSettings {
  int maxDamage = 100;  // at maxDamageForce; a harder knock does more
  float maxDamageForce = 1000, minDamageForce = 100;
  float damageTimeout = 2;       // seconds from one damage to the next
  float exitedVehicleGrace = 2;  // seconds
  void Fields(engine::Archive& a);
};

class PlayerRigSettings : public engine::Asset {
 public:
  BodySettings body;
  WalkingSettings walking;
  JumpSettings jumping;
  FallSettings falling;
  KnockSettings knocks;
  CrouchSettings crouching;
  SlideSettings sliding;
  ClimbSettings climbing;
  PlayerSwimSettings swimming;
  ViewSettings view;
  void Fields(engine::Archive& a) override;
};

}  // namespace player
