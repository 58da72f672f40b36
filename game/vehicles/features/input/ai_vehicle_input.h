/*
 * Keeps the wishes of a computer driver as plain values until the vehicle asks for them. The
 * setters store steering, throttle and brake, and the getters of the interface hand them back
 * unchanged. Momentary commands go another way: a call here raises the matching event, and whoever
 * listens to it acts.
 */
#pragma once
// The controls in the hands of a driver who is not the player: he sets them, the vehicle reads them.

#include "game/vehicles/features/input/i_vehicle_input.h"

namespace vehicles {

class AIVehicleInput : public engine::Tracked, public IVehicleInput {
 public:
  bool UsesTrafficSimulation = false;  // this driver may hand the car to the cheap motion of traffic

  void OnActivateHorn() { ActivateHorn(); }
  void OnResetVehicle() { ResetVehicle(); }
  void OnExitVehicle() { ExitVehicle(); }
  void OnActivateSiren() { ActivateSiren(); }
  void OnDeactivateSiren() { DeactivateSiren(); }
  void OnToggleSiren() { ToggleSiren(); }
  void OnFirePrimary() { FirePrimary(); }
  void OnFireExtraSecondary(int typeId) { FireExtraSecondary(typeId); }

  // Nothing is clamped or reset here: the caller keeps to the range of -1 to 1, and a value stays
  // in force until the next call replaces it.
  void SetSteering(float value) { _steering = value; }
  void SetAcceleration(float value) { _acceleration = value; }
  void SetBraking(bool value) { _braking = value; }
  void SetSteeringSecondary(float value) { _steeringSecondary = value; }
  void SetAccelerationSecondary(float value) { _accelerationSecondary = value; }
  void SetAccelerationAir(float value) { _accelerationAir = value; }
  void SetSteeringAir(float value) { _steeringAir = value; }

  float GetSteering() const override { return _steering; }
  float GetAcceleration() const override { return _acceleration; }
  float GetSteeringSecondary() const override { return _steeringSecondary; }
  float GetAccelerationSecondary() const override { return _accelerationSecondary; }
  float GetAccelerationAir() const override { return _accelerationAir; }
  float GetSteeringAir() const override { return _steeringAir; }
  bool GetBraking() const override { return _braking; }
  // This driver has no setters for nitro, gears or the held secondary fire, so these answer no at
  // all times.
  bool GetShifting() const override { return false; }
  bool GetSpeedShiftUp() const override { return false; }
  bool GetSpeedShiftDown() const override { return false; }
  bool GetSecondaryFire() const override { return false; }
  // Built from the same two fields as the single getters, so both views agree: steering 0.5 and
  // acceleration 1 give {0.5, 1}.
  engine::Vec2 GetMovement() const override { return {_steering, _acceleration}; }
  float GetCameraDeltaY() const override { return 0; }

 private:
  float _steering = 0, _acceleration = 0;
  bool _braking = false;
  float _steeringSecondary = 0, _accelerationSecondary = 0, _accelerationAir = 0, _steeringAir = 0;
};

}  // namespace vehicles
