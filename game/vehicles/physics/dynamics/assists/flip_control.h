#pragma once

#include "game/vehicles/physics/dynamics/assists/body_assist.h"

namespace vehicles {

// Vectors are about the vehicle's x (pitch), y (yaw) and z (roll).
struct FlipSettings {
  bool disableDuringCrash = false;
  engine::Vec3 flipPower;
  bool freeSpinFlip = false;        // the inputs only push, and nothing is damped
  bool stopFlip = false;            // damps what no input turns
  engine::Vec3 rotationCorrection;  // turns it to land on its wheels
  float groundCheckDistance = 100;  // m
  float groundSteepnessLimit = 0.5f;
  float diveFactor = 0;  // lowers the nose along the flight
  void Fields(engine::Archive& a);
};

// Steers a vehicle while it is in the air.
class FlipControl : public BodyAssist, public FlipSettings {
 public:
  explicit FlipControl(const FlipSettings& settings = {}) : FlipSettings(settings) {}
  engine::Quat velDir;  // looks along the flight

  void OnFixedUpdate() override;

 private:
  void Flip();
  void StopUnwantedSpin();
  void TurnToLand();
  engine::Vec3 LandingNormal() const;
  engine::Vec3 Inputs() const { return {vp->pitchInput, vp->yawInput, vp->rollInput}; }
};

}  // namespace vehicles
