#pragma once
// The robot's legs, for whoever makes it walk. In its shape "ironpal" they stand still as its body, and its turret is
// all that lies above the hips.

#include "engine/math/vec.h"
#include "engine/render/model.h"

namespace vehicles {

// Metres.
struct RobotLimbs {
  static constexpr float kHipHeight = 1.82f, kHipX = 0.56f, kAnkleHeight = 0.36f;
  static constexpr float kThigh = 0.82f, kShin = 0.8f;

  // Each has its origin in its upper joint. Thigh and shin hang straight down.
  engine::ModelRef pelvis, thigh, shin, foot;

  // Degrees about x, each against the part above it, that bring the ankle so far ahead of the hip and below it.
  struct Bend {
    float hip, knee;
  };
  static Bend Reach(float ahead, float below);
};

const RobotLimbs& TheRobotLimbs();  // main thread

}  // namespace vehicles
