#pragma once
// Flies a plane the arcade way: it goes where its nose points, as fast as the throttle says, and a full stick turns
// it by one degree in each physics step. Too slow, it falls.

#include "game/vehicles/physics/body_vehicle.h"

namespace engine {
class Archive;
class AudioSource;
class ParticleSystem;
}  // namespace engine
namespace scene {
class IDamage;
}

namespace vehicles {

class RotorController;

struct AirPlaneSettings {
  float enginePitchMin = 0.5f, enginePitchMax = 1.5f;  // standing, and at top speed
  float engineVolumeMin = 0, engineVolumeMax = 1;
  float maxSpeed = 30;               // m/s
  float takeOffSpeed = 5;            // m/s: also the least at which it can be steered in the air
  float accelerationLerpSpeed = 30;  // m/s²
  float groundCheckDistance = 0.5f;  // m
  void Fields(engine::Archive& a);
};

enum class AirplaneState { Grounded, TakingOff, Flying };

class SimpleAirPlaneController : public BodyVehicle, public IVehicleTachometer, public AirPlaneSettings {
 public:
  SimpleAirPlaneController(VehicleBuild& build, const AirPlaneSettings& settings)
      : BodyVehicle(build), AirPlaneSettings(settings), _defaultMaxSpeed(settings.maxSpeed) {}

  engine::Ref<engine::Node> groundChecker;
  engine::Ref<engine::AudioSource> engineSoundSource;
  engine::Ref<RotorController> propeller;  // a jet has none
  std::vector<engine::Ref<engine::ParticleSystem>> turbineLights;
  std::vector<engine::Ref<engine::Collider>> gear;  // glides under a pilot, and holds when he has left

  engine::Event<> OnLanding;

  AirplaneState State() const { return _airplaneState; }
  void ShutDownEngine();
  void ResetCar();
  void SetEngineVolumeScale(float scale) { _engineVolumeScale = scale; }

  // --- for pilots; speeds in m/s ---
  float GetMaximumSpeed() const { return maxSpeed; }
  float GetMinimumFlightSpeed() const { return takeOffSpeed; }
  bool IsEnoughSpeed() const { return _currentSpeed >= takeOffSpeed; }
  float GetThrottleInput(float speed) const { return engine::Clamp01(speed / maxSpeed); }
  void PrepareFlight(float speed);  // for one that was put into the air
  void StartFlying(float speed);    // the same, and that is its top speed until ResetMaxSpeed
  void ResetMaxSpeed() { maxSpeed = _defaultMaxSpeed; }

  void SetInput(IVehicleInput* input) override;
  float GetSpeed() const override;
  bool IsGrounded() const override { return _isOnGround; }
  IVehicleTachometer* GetTachometer() override { return this; }
  VehicleType GetVehicleType() const override { return VehicleType::Plane; }

  int GetCurrentGear() const override { return _currentSpeed > 0 ? 1 : 0; }
  float GetMotorRpm() const override;
  float GetPowerShift() const override { return 0; }
  bool HasPowerShift() const override { return false; }
  bool IsAutomaticGear() const override { return true; }
  bool IsNeutralGear() const override { return _currentSpeed <= 0; }

  void OnCreated() override;
  void OnEnabled() override { StartEngine(); }
  void OnDisabled() override { Park(); }
  void OnUpdate() override;
  void OnFixedUpdate() override;

 private:
  bool IsFlown() const;
  void StartEngine();
  void Park();
  void SetGearBrakes(bool on);
  void FallSilent();
  void ShowSpeed();
  void SetTurbines(bool burning);
  void UpdateState();
  void LoseBlockedSpeed();
  void StabilizePlane();
  void Move();
  void TipOver();

  engine::Ref<scene::IDamage> _damage;
  engine::Ref<IVehicleInput> _input;
  AirplaneState _airplaneState = AirplaneState::Grounded;
  const float _defaultMaxSpeed;
  float _engineVolumeScale = 1;
  float _currentSpeed = 0;                           // m/s; below 0 it rolls backwards
  float _givenSpeed = 0;                             // what its body got in the last step
  float _steering = 0, _acceleration = 0, _yaw = 0;  // roll, pitch and rudder
  bool _isOnGround = false;
  bool _tipsOver = false;
  bool _wasLeft = false;  // by its pilot; not since it was put into the air
};

}  // namespace vehicles
