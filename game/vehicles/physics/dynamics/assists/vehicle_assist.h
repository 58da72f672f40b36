#pragma once

#include "engine/anim/curve.h"
#include "game/vehicles/physics/dynamics/assists/body_assist.h"

namespace vehicles {

struct AssistSettings {
  bool basedOnWheelsGrounded = false;  // on the ground it helps only while all wheels touch
  // Drifting.
  float driftSpinAssist = 0;
  float driftSpinSpeed = 0;  // rad/s at full lock
  float driftSpinExponent = 1;
  engine::Curve driftSpinCurve = engine::Curve::Linear(0, 0, 10, 1);  // by m/s sideways
  bool autoSteerDrift = false;                                        // steers for an angle, not for a rate
  float maxDriftAngle = 70;                                           // degrees
  float driftPush = 0;
  bool straightenAssist = false;
  // Downforce.
  float downforce = 1;  // m/s²
  bool invertDownforceInReverse = false, applyDownforceInAir = false;
  engine::Curve downforceCurve = engine::Curve::Linear(0, 0, 20, 1);  // by m/s
  // Getting off its roof.
  bool autoRollOver = false, steerRollOver = false;
  float rollCheckDistance = 1, rollOverForce = 1, rollSpeedThreshold = 0;
  // In the air.
  bool angularDragOnJump = false;
  float fallSpeedLimit = INFINITY;  // m/s
  bool applyFallLimitUpwards = false;
  void Fields(engine::Archive& a);
};

// Makes a car forgiving: drifts that can be held, a calm take-off, and a way back onto its wheels.
class VehicleAssist : public BodyAssist, public AssistSettings {
 public:
  static constexpr float MinForwardVelocityStraightAssist = 50;  // (m/s)²
  static constexpr float MaxSideVelocityStraightAssist = 0.05f;
  static constexpr float ForceStraightAssist = 90;

  explicit VehicleAssist(const AssistSettings& settings = {}) : AssistSettings(settings) {}
  float groundedFactor = 0;
  float targetDriftAngle = 0;
  bool rolledOver = false;

  void OnCreated() override;
  void OnFixedUpdate() override;

 private:
  void CalmTakeOff();
  float WantedYawRate();
  void AssistSpin();
  void PushDrift();
  void PressDown();
  bool LiesOnRoofOrSide() const;
  void RollOver();

  float _initialAngularDrag = 0;
  float _angDragTime = 0;  // hundredths of a second
};

}  // namespace vehicles
