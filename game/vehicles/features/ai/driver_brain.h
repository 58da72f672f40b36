#pragma once
// A driver who is not the player. He takes the driver's seat and, whenever his owner calls UpdateFrame, turns his
// waypoints into steering, throttle and brake. He never moves the vehicle himself.
//
//   auto brain = std::make_shared<CarDriverBrain>(settings);
//   if (brain->EnterVehicle(car.EnterableVehicle())) brain->SetWaypoints(path, false, false);
//
// Keep him by shared_ptr: he then outlives a listener that drops him in the middle of his own call.

#include <memory>

#include "engine/base/event.h"
#include "game/vehicles/features/ai/car_driver_waypoints.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

class DriverBrain : public engine::Tracked,
                    public IVehicleDriver,
                    public std::enable_shared_from_this<DriverBrain> {
 public:
  explicit DriverBrain(const DriverSettings* settings) : Settings(settings) {}
  DriverBrain(const DriverBrain&) = delete;
  DriverBrain& operator=(const DriverBrain&) = delete;

  // Their listeners may unseat him.
  engine::Event<DriverBrain&> LeftCar, ReachedDestination;

  AIVehicleInput Input;
  CarDriverWaypoints Waypointer;
  const DriverSettings* Settings;  // null only for a brain that needs none
  void ChangeDriverSettings(const DriverSettings* settings) { Settings = settings; }

  // --- the seat ---
  virtual bool EnterVehicle(IEnterableVehicle* enterable);
  virtual void ExitVehicle();
  bool HasVehicle() const { return !_enterableVehicle.IsEmpty(); }
  IVehicle* GetVehicle() const { return Vehicle.Get(); }
  IVehicleInput* GetVehicleInput() final { return &Input; }
  void OnExitVehicle() override;
  bool CanForceExitVehicle() const final { return true; }

  // --- the way ---
  // With `brakeOnReach` he stops at the last point; otherwise he has arrived as soon as he is near it.
  virtual void SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach);
  void SetWaypoints(std::vector<engine::Vec3> positions, bool looped, bool brakeOnReach);
  bool IsMoving() const { return _isMoving; }  // he has somewhere to go

  void UpdateFrame(float deltaTime);
  void ActivateSiren();
  void DeactivateSiren();

 protected:
  virtual void Update(float deltaTime) = 0;
  void CheckOverturnState(float deltaTime);
  // From -1 to 1, towards a point of the world.
  float SteeringTowards(engine::Vec3 target) const;

  engine::Ref<IVehicle> Vehicle;
  engine::Ref<engine::Node> VehicleTransform;
  engine::Ref<engine::RigidBody> VehicleRigidbody;
  engine::Vec3 CurrentPosition;  // of the vehicle, in this frame
  bool BrakeOnReach = false;
  bool _isMoving = false;

 private:
  engine::Ref<IEnterableVehicle> _enterableVehicle;
  float _overturnTimer = 0;
};

}  // namespace vehicles
