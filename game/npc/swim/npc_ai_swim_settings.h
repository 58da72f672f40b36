#pragma once

#include "game/scene/water/ragdoll_buoyancy.h"

namespace npc {

// Metres, seconds and degrees.
struct NpcAiSwimSettings {
  float enterMargin = 0.2f;     // hips this far below the surface are submerged
  float exitMargin = 0.3f;      // with the hips this far above it he may leave anywhere
  float headExitMargin = 0.3f;  // with the head this far above it he is no longer under water
  float feetInWaterMargin = 0.5f;
  float wadeDepth = 0.8f;  // still shallow

  float swimSpeed = 2, swimAcceleration = 4, verticalSpeed = 2, turnSpeed = 240;
  float enterSpeed = 4;                                // while he wades in
  float swimHipsDepth = 0.15f, floatHipsDepth = 0.7f;  // at full speed, and at rest
  float animationBlendSpeed = 3;                       // a second
  float boatLookAhead = 4, boatAvoidRadius = 0.6f;
  scene::RagdollBuoyancySettings ragdollBuoyancy;

  float shoreSearchRadius = 250, shoreSearchStep = 5;
  int shoreSearchDirections = 8;
  float shoreInlandDistance = 15;       // how far inland a shore must lead
  float shoreMaxClimbHeight = 0.8f;     // the highest to stand up on
  float shoreMaxClimbOutHeight = 2.5f;  // the highest to swim to
  float standUpReach = 1.5f;
  float shoreResampleInterval = 0.5f;

  float chaseStopDistance = 1.5f;  // while he closes in over water
  float waterCheckInterval = 0.5f;
  float waterChaseChance = 0.5f;
  float waterProbeDistance = 0.5f;  // within which the mesh says ground or water
  float waterEnterDistance = 3;     // from the end of his way, from which he may go in
  float waterApproachRadius = 60;   // round the target, in which he looks for ground
  float waterEnterHeight = 2.5f;    // above the surface, from which he still goes in
  float waterEnterTimeout = 5;
};

}  // namespace npc
