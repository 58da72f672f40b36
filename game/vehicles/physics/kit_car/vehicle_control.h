#pragma once
// Drives a kit car: a simpler car on four wheel colliders, for lorries and vans. It has a small gearbox, tyres that
// lose grip under braking and after knocks, and a boost that recharges by itself. Speeds are 2.7 times m/s.

#include "engine/scene/component.h"
#include "game/vehicles/physics/kit_car/kit_car_effects.h"

namespace engine {
class RigidBody;
class WheelCollider;
}  // namespace engine

namespace vehicles {

class IVehicleInput;

class VehicleControl : public engine::Component {
 public:
  VehicleControl(engine::RigidBody& body, const CarWheels& wheels, const CarSetting& setting);

  CarWheels carWheels;
  CarSetting carSetting;
  engine::Ref<engine::Node> carSteer;  // the steering wheel; may be missing
  CarLights carLights;
  EngineEffects carSounds;
  NitroEffect nitro;

  // `shown` lies right below the car, as high as its spring lets it rise.
  void AddWheel(engine::Node& shown, bool isRear, WheelEffect effect);

  void SetInput(IVehicleInput* input);
  void ShiftUp();
  void ShiftDown();
  void ResetCar();
  void ActivateHorn();

  float speed = 0;
  int currentGear = 0;      // 0 is reverse, or neutral
  bool neutralGear = true;  // only a manual gearbox has it
  float motorRPM = 0;
  float powerShift = 100;  // the charge of its boost

  void OnCreated() override;
  void OnEnabled() override { SetMotorActive(true); }
  void OnDisabled() override { SetMotorActive(false); }
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& contact) override;
  void OnContactStay(const engine::Contact& contact) override;

 private:
  struct WheelComponent {
    engine::Node* wheel;
    engine::WheelCollider* collider;
    WheelEffect effect;
    bool drive, isRear;
    float rotation = 0, rotation2 = 0;  // degrees that it is seen to have rolled, and to be steered
  };

  void SetMotorActive(bool active);
  KitCarState State() const { return {_motorActive, _brake, _accel, speed, currentGear}; }
  void MeasureSpeed();
  void ReadInput();
  void ShiftAutomatically();
  void HandleReverse();
  void Brake(WheelComponent& wheel);
  void SetGrip(engine::WheelCollider& collider) const;
  void ShowWheel(WheelComponent& wheel);
  void UpdatePowerShift();
  float DrivenRpm() const;
  void RunEngine();
  void Steer(WheelComponent& wheel) const;

  engine::RigidBody& _body;
  engine::Ref<IVehicleInput> _vehicleInput;
  std::vector<WheelComponent> _wheels;
  engine::Vec3 _currentSteerAngle;
  float _steer = 0, _accel = 0;
  float _currentTorque = 100, _wantedRpm = 0, _wheelRotate = 0;
  float _lastSpeed = -10;
  float _slip = 0, _slip2 = 0;  // from braking and spinning; from knocks of other kit cars
  float _shiftDelay = 0;        // game time before which it keeps its gear
  bool _motorActive = false, _brake = false, _shifting = false, _shiftMotor = false, _backward = false;
};

}  // namespace vehicles
