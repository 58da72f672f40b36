#pragma once
// The spring of one wheel. Its node is the top of the spring and looks outwards; the wheel is its child. It also
// passes the drive on, which comes through the DriveForce on its own node.

#include <vector>

#include "engine/anim/curve.h"
#include "game/vehicles/physics/dynamics/drivetrain/drive_force.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Archive;
class CapsuleCollider;
class RigidBody;
}  // namespace engine

namespace vehicles {

class SuspensionPart;
class SuspensionPropertyToggle;
class VehicleParent;
class Wheel;

struct SuspensionSettings {
  // The spring.
  float suspensionDistance = 0;  // m
  float springForce = 0, springExponent = 1, springDampening = 0;
  engine::Curve springForceCurve = engine::Curve::Linear(0, 0, 1, 1);
  float extendSpeed = 20;  // how fast a wheel in the air is seen to drop
  bool applyForceAtGroundContact = true;
  bool leaningForce = false;  // pushes along the vehicle's own up while that leans
  // When it is used up: a collider, or else a hard push.
  bool generateHardCollider = true;
  float hardColliderRadiusFactor = 1;
  bool applyHardContactForce = true;
  float hardContactForce = 50, hardContactSensitivity = 2;
  // Brakes and steering; angles in degrees.
  float brakeForce = 0, ebrakeForce = 0;
  float steerRangeMin = 0, steerRangeMax = 0, steerFactor = 1, ackermannFactor = 0;
  engine::Curve camberCurve;  // by travel
  float camberOffset = 0, sideAngle = 0, casterAngle = 0, toeAngle = 0;
  bool solidAxleCamber = false;
  float pivotOffset = 0;  // m
  bool steerEnabled = true, steerInverted = false, driveEnabled = true, driveInverted = false;
  bool ebrakeEnabled = true, skidSteerBrake = false;
  // Damage.
  engine::Vec3 damagePivot;
  float detachedCompression = 0.5f;
  float jamForce = INFINITY;
  void Fields(engine::Archive& a);
};

class Suspension : public engine::Component, public SuspensionSettings {
 public:
  explicit Suspension(const SuspensionSettings& settings = {}) : SuspensionSettings(settings) {}

  Wheel* wheel = nullptr;
  Suspension* oppositeWheel = nullptr;
  DriveForce* targetDrive = nullptr;
  SuspensionPropertyToggle* properties = nullptr;
  std::vector<SuspensionPart*> movingParts;

  bool flippedSide = false;  // on the left
  float flippedSideFactor = 1;
  engine::Quat initialRotation;
  float steerAngle = 0;  // -1 to 1
  float steerDegrees = 0, camberAngle = 0;
  float compression = 0.5f;        // 0: pressed together, 1: hanging free
  float targetCompression = 0.5f;  // as at rest until the first step
  float penetration = 0;           // m, below 0: how far the wheel has sunk past the top
  bool jammed = false;
  engine::Vec3 maxCompressPoint, springDirection, upDir, forwardDir;

  void Initialize();
  void GetCamber();
  void GetSpringVectors();
  void UpdateProperties();

  void OnCreated() override { Initialize(); }
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepSuspension; }

 private:
  void ApplySuspensionForce();
  void FitHardCollider();
  void RelayDrive();

  engine::RigidBody* _rb = nullptr;
  VehicleParent* _vp = nullptr;
  engine::CapsuleCollider* _compressCol = nullptr;
  float _hardColliderRadiusFactorPrev = 0;
};

}  // namespace vehicles
