#pragma once
// One road wheel, on a child of its Suspension. It finds the ground, turns its drive into a speed, and applies the
// friction that moves and steers the vehicle. Its axle runs along its z; its first child is the rim that is seen, and
// the rim's first child the tyre. It needs a DriveForce on its own node.
//
// Its "rpm" is 50 times the speed over the radius. All tuning rests on that.

#include <memory>
#include <vector>

#include "engine/anim/curve.h"
#include "engine/data/enum.h"
#include "game/vehicles/physics/dynamics/drivetrain/drive_force.h"
#include "game/vehicles/physics/dynamics/step_order.h"
#include "game/vehicles/physics/dynamics/wheels/loose_wheel.h"

namespace engine {
class Archive;
class AudioClip;
class AudioSource;
class Material;
}  // namespace engine

namespace vehicles {

class Suspension;
class VehicleParent;

// Which of the two slips takes the other off its own before the grip is looked up.
ENGINE_ENUM(SlipDependenceMode, dependent, forward, sideways, independent);

struct WheelSettings {
  // Drive.
  float feedbackRpmBias = 0;  // 1: the engine hears the speed of the ground, 0: that of the wheel
  engine::Curve rpmBiasCurve = engine::Curve::Linear(0, 0, 1, 1);
  float rpmBiasCurveLimit = INFINITY;
  float axleFriction = 0;  // while no torque comes
  // Grip.
  float frictionSmoothness = 0.5f;
  float forwardFriction = 1, sidewaysFriction = 1;
  float forwardRimFriction = 0.5f, sidewaysRimFriction = 0.5f;  // with a burst tyre
  float forwardCurveStretch = 1, sidewaysCurveStretch = 1;
  engine::Curve forwardFrictionCurve = engine::Curve::Linear(0, 0, 1, 1);  // by slip
  engine::Curve sidewaysFrictionCurve = engine::Curve::Linear(0, 0, 1, 1);
  SlipDependenceMode slipDependence = SlipDependenceMode::sideways;
  float forwardSlipDependence = 2, sidewaysSlipDependence = 2;
  engine::Curve normalFrictionCurve = engine::Curve::Constant(1);  // by how level the ground is
  float compressionFrictionFactor = 0.5f;
  bool applyForceAtGroundContact = false;
  // The tyre.
  float tirePressure = 1;  // 0: flat
  bool canPop = false;
  float deformAmount = 0, rimGlow = 0;
  bool generateHardCollider = true;
  std::vector<engine::AudioClip*> tireHitClips;
  engine::AudioClip *rimHitClip = nullptr, *tireAirClip = nullptr, *tirePopClip = nullptr;
  // Coming off.
  float mass = 0.05f;  // kg
  float detachForce = INFINITY;
  engine::PhysicMaterial detachedTireMaterial{0.9f, 0.5f}, detachedRimMaterial{0.4f, 0.1f};
  void Fields(engine::Archive& a);
};

struct WheelContact {
  bool grounded = false;
  engine::Ref<engine::Collider> col;
  engine::Vec3 point;  // where it will be after this step
  engine::Vec3 normal;
  engine::Vec3 relativeVelocity;  // in the wheel's axes
  float distance = 0;             // m from the top of the spring
  float surfaceFriction = 0;
  int surfaceType = 0;
};

class Wheel : public engine::Component, public WheelSettings {
 public:
  static constexpr float GroundCastOffset = 1.2f;  // m above the spring, where its ray begins

  explicit Wheel(const WheelSettings& settings = {});
  ~Wheel() override;

  float tireRadius = 0, rimRadius = 0, tireWidth = 0, rimWidth = 0;  // m
  engine::AudioSource* impactSnd = nullptr;

  VehicleParent* Vp = nullptr;
  Suspension* SuspensionParent = nullptr;
  engine::Node* Rim = nullptr;
  DriveForce* TargetDrive = nullptr;

  bool GetContact = true;  // looks for the ground in this step; else it goes on with what it found last
  bool Grounded = false;
  WheelContact ContactPoint;
  engine::Vec3 ContactVelocity;  // of what it stands on
  engine::Vec3 ForceApplicationPoint;
  float ActualRadius = 0;
  float RawRpm = 0;  // as the ground passes under it
  float ForwardSlip = 0, SidewaysSlip = 0;
  float TravelDist = 0;  // as it is seen: 0 to 1
  bool popped = false;
  bool UpdatedSize = false, UpdatedPopped = false;  // in this step
  float Damage = 0;                                 // degrees of wobble
  bool CanDetach = false, Connected = true;

  void Initialize();
  float Radius() const { return popped ? rimRadius : engine::Lerp(rimRadius, tireRadius, tirePressure); }
  engine::SphereCollider* GetSphereCollider() const { return _sphereCol; }
  void GetWheelDimensions(float radiusMargin = 0, float widthMargin = 0);  // from the models of rim and tyre
  void Deflate();                                                          // starts a leak
  void FixTire();
  void Detach();
  void Reattach();

  void OnCreated() override { Initialize(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { _detachedWheel.Destroy(); }
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepWheel; }

 private:
  struct Sizes {
    float tireWidth, tireRadius, rimWidth, rimRadius, tirePressure;
    bool operator==(const Sizes&) const = default;
  };

  // wheel.cpp
  void GetWheelContact();
  void UpdateCachedContact();
  void Touch(engine::Collider& ground, engine::Vec3 point, engine::Vec3 normal, float rayLength);
  void LoseGround();
  void ReadSurface();
  float CastLength() const;
  engine::Vec3 CastOrigin() const;
  // wheel_friction.cpp
  void GetRawRPM();
  void ApplyDrive();
  float EvaluateTorque(float torque) const;
  void GetSlip();
  void ApplyFriction();
  void ApplyBurnoutSpin();
  bool IsBurningOut() const;
  // wheel_tire.cpp
  void TrackSizes();
  void TrackPopped();
  void Leak();
  void SoundLanding();
  void Sound(const engine::AudioClip* clip, float volume = 1, float pitch = 1);
  void PositionWheel();
  void RotateWheel();
  void ShowLoad();
  void ShowGlow();

  engine::RigidBody* _rb = nullptr;
  engine::Node* _tire = nullptr;
  engine::SphereCollider* _sphereCol = nullptr;
  std::unique_ptr<engine::Material> _rimMat;
  LooseWheel _detachedWheel;
  engine::Vec3 _localVel;  // of the body where the force acts, in the world's axes
  engine::Vec3 _frictionForce;
  engine::Vec3 _validHitPoint;
  float _currentRpm = 0, _actualTargetRpm = 0, _actualTorque = 0;
  float _actualEbrake = 0;  // its strength times the input
  float _airTime = 0, _airLeakTime = -1, _initialTirePressure = 1, _glowAmount = 0;
  Sizes _sizesPrev{};
  bool _poppedPrev = false;
};

}  // namespace vehicles
