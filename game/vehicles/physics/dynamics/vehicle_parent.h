#pragma once
// The root of a vehicle on wheels or hover pads, beside its body. It holds the driver's inputs and works out, once a
// step, the motion that all its other components read. None of those calls another's step (step_order.h).

#include <vector>

#include "engine/physics/rigid_body.h"
#include "game/core/base/enums.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Archive;
class AudioClip;
class AudioSource;
class Template;
}  // namespace engine

namespace vehicles {

class HoverWheel;
class Motor;
class Wheel;

// Wheels that look for the ground in the same step.
struct WheelCheckGroup {
  std::vector<Wheel*> wheels;
  std::vector<HoverWheel*> hoverWheels;
  void Activate() { SetContact(true); }
  void Deactivate() { SetContact(false); }

 private:
  void SetContact(bool casts);
};

struct VehicleParentSettings {
  bool accelAxisIsBrake = false;  // throttle below 0 is the brake
  bool brakeIsReverse = false;    // braking at a standstill drives backwards
  float burnoutThreshold = 0.9f;  // throttle and brake both above it; below 0: never
  float burnoutSpin = 5, burnoutSmoothness = 0.5f;
  bool suspensionCenterOfMass = false;  // lowers it by the springs' travel
  engine::Vec3 centerOfMassOffset;      // m
  bool useAutoTensor = false;
  bool canCrash = true;
  std::vector<engine::AudioClip*> crashClips;
  core::EffectName sparksEffectName = core::EffectName::VehicleSparks;
  engine::Template* towVehicle = nullptr;                  // a trailer with a joint, hitched at the start
  float cameraDistanceChange = 0, cameraHeightChange = 0;  // m, for the proving ground's camera
  void Fields(engine::Archive& a);
};

class VehicleParent : public engine::Component, public VehicleParentSettings {
 public:
  static constexpr const char* UndersideTag = "Underside";
  static constexpr float MaxStaggeredWheelFixedDeltaTime = 0.04f;  // s

  explicit VehicleParent(const VehicleParentSettings& settings = {}) : VehicleParentSettings(settings) {}

  // --- its parts ---
  engine::RigidBody* rb = nullptr;
  engine::Node* tr = nullptr;
  Motor* engine = nullptr;
  std::vector<Wheel*> wheels;
  std::vector<HoverWheel*> hoverWheels;
  bool hover = false;
  std::vector<WheelCheckGroup>
      wheelGroups;  // take turns in looking for the ground; empty: all look in every step
  engine::ForceMode wheelForceMode = engine::ForceMode::Acceleration;
  engine::ForceMode suspensionForceMode = engine::ForceMode::Acceleration;
  engine::AudioSource* crashSnd = nullptr;
  bool playCrashSounds = true, playCrashSparks = true;
  engine::Ref<engine::Node> newTow;
  engine::Ref<VehicleParent> inputInherit;  // of a trailer: who pulls it

  // --- the driver ---
  float accelInput = 0, brakeInput = 0, steerInput = 0, ebrakeInput = 0;
  float pitchInput = 0, yawInput = 0, rollInput = 0;  // in the air
  bool boostButton = false;
  bool upshiftPressed = false, downshiftPressed = false;  // for one frame
  float upshiftHold = 0, downshiftHold = 0;
  bool holdEbrakePark = false;

  void SetAccel(float value);
  void SetBrake(float value);
  void SetSteer(float value);
  void SetEbrake(float value);
  void SetBoost(bool held) { boostButton = held; }
  void SetPitch(float value);
  void SetYaw(float value);
  void SetRoll(float value);
  void PressUpshift() { upshiftPressed = true; }
  void PressDownshift() { downshiftPressed = true; }
  void SetUpshift(float value) { upshiftHold = value; }
  void SetDownshift(float value) { downshiftHold = value; }

  // --- its motion in this step ---
  // The frame of the ground under it: forward is the ground's normal, up the vehicle's heading.
  engine::Pose norm;
  engine::Vec3 localVelocity;  // against what it stands on
  engine::Vec3 localAngularVel;
  engine::Vec3 forwardDir{0, 0, 1}, rightDir{1, 0, 0}, upDir{0, 1, 0};
  float forwardDot = 0, rightDot = 0, upDot = 1;  // with the world's up
  float velMag = 0, sqrVelMag = 0;
  int groundedWheels = 0;
  engine::Vec3 wheelNormalAverage, wheelContactsVelocity;
  float burnout = 0;  // 0 to 1
  bool reversing = false;
  bool crashing = false;  // it has hit something in the air and not landed since

  void Initialize();
  void SetCenterOfMass();
  void StopCar(float time);  // brings it to a halt within so many seconds
  // Optimized: the axles take turns in looking for the ground, and the rims have no colliders.
  void SetOptimizedMode() { SetMode(true); }
  void SetPreciseMode() { SetMode(false); }
  bool IsOptimized() const { return _isOptimizedMode; }
  bool CanWheelContact(const engine::Collider& collider) const;
  // The nearest thing along a ray that one of its wheels may stand on.
  bool CastForGround(engine::Vec3 origin, engine::Vec3 direction, float length, engine::Hit& ground);
  void PlayCrashSound(float speed);
  bool NeedSparksEffects() const;
  void PlaySparksEffects(engine::Vec3 position, const engine::Quat& rotation, float speed);

  void OnCreated() override { Initialize(); }
  void OnEnabled() override;
  void OnStarted() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& collision) override;
  int UpdateOrder() const override { return kStepRoot; }

 private:
  void HitchTow();
  void InheritInput();
  void InheritInputOneShot();
  void GetGroundedWheels();
  void ReadMotion();
  void UpdateBurnout();
  bool PushesInVain();
  void SetMode(bool optimized);
  void RegisterOptimizedWheelGroup();
  bool CanStaggerWheelContacts() const;
  void RefreshOptimizedWheelGroups();
  void WheelCheckLoop();
  engine::Routine SlowDown(float time);

  std::vector<WheelCheckGroup> _optimizedWheelGroup;  // by axle
  std::vector<engine::Hit> _wheelHits{5};
  size_t _wheelCheckIndex = 0;
  bool _isOptimizedMode = false, _usesStaggeredWheelContacts = false;
  float _pushTime = 0;  // s for which it has driven against something
  bool _stopUpshift = false, _stopDownShift = false;
};

}  // namespace vehicles
