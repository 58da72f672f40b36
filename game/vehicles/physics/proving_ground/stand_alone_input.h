#pragma once
// Drives a bare vehicle, without the game's seats and drivers.

#include <string>

#include "engine/app/orientation.h"
#include "engine/input/accelerometer.h"
#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace vehicles {

class VehicleParent;

// By keys and gamepad; beside the VehicleParent. The names are those of the key bindings, and an empty one is not read.
class BasicInput : public engine::Component {
 public:
  std::string accelAxis, brakeAxis, steerAxis, pitchAxis, yawAxis, rollAxis;
  std::string ebrakeAxis, boostButton, upshiftButton, downshiftButton;  // actions

  void OnUpdate() override;
  void OnFixedUpdate() override;
  int UpdateOrder() const override { return kStepDriver; }
};

// What the controls on the screen are set to.
class MobileInput : public engine::Component {
 public:
  engine::ScreenOrientation screenRot = engine::ScreenOrientation::LandscapeLeft;
  float accel = 0, brake = 0, steer = 0, ebrake = 0;
  bool boost = false;
  engine::Accelerometer tilt;

  void OnStarted() override { engine::SetScreenOrientation(screenRot); }
  void SetAccel(float value) { accel = value; }
  void SetBrake(float value) { brake = value; }
  void SetSteer(float value) { steer = value; }
  void SetEbrake(float value) { ebrake = value; }
  void SetBoost(bool held) { boost = held; }
  bool IsIdle() const { return accel == 0 && brake == 0 && steer == 0 && ebrake == 0 && !boost; }
};

// Hands those to the VehicleParent beside it. While nothing is touched or tilted it leaves the vehicle to the keys.
class MobileInputGet : public engine::Component {
 public:
  explicit MobileInputGet(MobileInput& setter) : _setter(setter) {}
  float steerFactor = 1, flipFactor = 1;
  bool useAccelerometer = true;  // where the device has one, its tilt steers in place of the buttons
  float deltaFactor = 10;        // how many steps a turn of the device is carried on in advance

  void OnFixedUpdate() override;
  int UpdateOrder() const override { return kStepDriver; }

 private:
  void SteerByButtons(VehicleParent& vp) const;
  void SteerByTilt(VehicleParent& vp);

  engine::Ref<MobileInput> _setter;
  std::optional<engine::Vec3> _accelerationPrev;
  float _restZ = 0;  // as he held the device when the tilt began to count
  bool _wasTouched = false;
};

// Puts the vehicle beside it back on its wheels, or back at its start: by a key, or when it has fallen off the world.
class VehicleDebug : public engine::Component {
 public:
  engine::Vec3 spawnPos, spawnRot{0, 0, 1};  // the latter is where it looks
  float fallLimit = -10;                     // m

  void ResetRotation();
  void ResetPosition();
  void OnUpdate() override;

 private:
  void Repair();
};

// After the next step: level, 1 m higher, and at rest.
engine::Routine SetUpright(engine::Ref<engine::Node> vehicle);
// After the next step: there, looking that way, and at rest.
engine::Routine SetDown(engine::Ref<engine::Node> vehicle, engine::Vec3 position, engine::Vec3 forward);

}  // namespace vehicles
