#pragma once
// Two ways to keep a vehicle with a single track from falling over.

#include "engine/anim/curve.h"
#include "game/vehicles/physics/dynamics/assists/body_assist.h"

namespace vehicles {

struct BalanceSettings {
  float pitchForce = 100, yawForce = 100, rollForce = 100;
  engine::Vec3 leanFactor;  // pitch, yaw, roll
  float leanSmoothness = 0;
  engine::Curve leanRollCurve = engine::Curve::Linear(0, 0, 10, 1);  // by m/s
  engine::Curve leanPitchCurve = engine::Curve::Linear(0, 0, 1, 1);  // by the pitch input
  engine::Curve leanYawCurve = engine::Curve::Linear(0, 0, 1, 1);    // by the steering
  float endoSpeedThreshold = 0;  // m/s: the nose goes down only up to here
  float pitchExponent = 0;
  float slideLeanFactor = 1;
  void Fields(engine::Archive& a);
};

// Leans towards a direction that follows the ground, the slide and the inputs; it can do wheelies.
class VehicleBalance : public BodyAssist, public BalanceSettings {
 public:
  explicit VehicleBalance(const BalanceSettings& settings = {}) : BalanceSettings(settings) {}
  float actualPitchInput = 0;
  engine::Vec3 targetLean;        // where its up should point, in the ground's frame
  engine::Vec3 targetLeanActual;  // smoothed, in the world

  void OnFixedUpdate() override;

 private:
  void FindLean();
  void Lean();
};

struct BikeBalanceSettings {
  float velocityDamping = 0.8f;  // of its spin that is kept in each step
  float minAdjustFactor = 0.8f, maxAdjustFactor = 1.5f;
  float maxAngle = 20;  // degrees
  float minSpeed = 60;  // (m/s)², from which it leans fully into a bend
  void Fields(engine::Archive& a);
};

// Simply pulls it upright, and into the bend by the steering.
class BikeBalance : public BodyAssist, public BikeBalanceSettings {
 public:
  explicit BikeBalance(const BikeBalanceSettings& settings = {}) : BikeBalanceSettings(settings) {}
  void OnFixedUpdate() override;
};

}  // namespace vehicles
