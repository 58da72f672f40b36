#pragma once
// The driver's seat of a vehicle, its doors and its lock. Sits beside the vehicle's IVehicle, its IDamage and
// its passenger seats. Listeners may seat and unseat others while they are told.

#include <array>
#include <optional>

#include "engine/scene/component.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

class VehicleEnterableView : public engine::Component, public IEnterableVehicle {
 public:
  // Metres.
  static constexpr float GroundHeightOffset = 1, GroundSearchHeight = 4, GroundFinalOffset = 1;
  static constexpr float DefaultCarHeight = 2, DriverRadius = 0.7f;
  static constexpr float DeepestStep =
      1.5f;  // m below the vehicle: where the ground is lower, one would fall

  engine::Ref<engine::Node> exitPoint;  // beside the left door; empty: the vehicle's own place
  bool allowExitInAir = false;          // getting out needs no ground

  bool HasDriver() const override { return _driver.IsAlive(); }
  bool IsDrivenByAI() const { return _driver && _driver->CanForceExitVehicle(); }
  // True only while the player is throwing the driver out.
  bool IsTakenOver() const { return _isTakenOver; }
  bool CanEnter() override;
  bool Enter(IVehicleDriver* driver) override;
  void Exit() override;
  void EjectDriver();  // the player stays
  void Lock() override { _isLocked = true; }
  void Unlock() override { _isLocked = false; }
  bool IsLocked() const { return _isLocked; }

  bool CanExit() override;
  engine::Vec3 GetExitPosition() override;
  engine::Vec3 GetNearExitPosition(engine::Vec3 position) override;

  bool CanEnterPassenger() override;
  bool EnterPassenger(IVehiclePassenger& passenger) override;
  void ExitPassenger(IVehiclePassenger& passenger) override;
  void ExitPassengers() override;
  int GetPassengersCount();

  engine::Node* GetVehicleGo() override { return &GetNode(); }
  IVehicle* GetVehicle() override { return Vehicle(); }
  scene::IDamage* GetDamageSystem() override { return Damage(); }
  IVehicle* Vehicle();
  scene::IDamage* Damage();
  IVehiclePassengers* Passengers();
  void ActivateOptimization() override;
  void DeactivateOptimization() override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Occupancy {
    int Revision = 0;  // counts every change of driver
    bool ChangingDriver = false, ClearingPassengers = false, Unavailable = false;
  };
  struct Handover;

  bool IsAvailable() const { return IsActive() && !_occupancy.Unavailable; }
  bool IsDead();
  bool MakeRoomFor(IVehicleDriver& driver);
  bool StillHolds(const Handover& handover) const;
  void EmptySilently(const Handover& handover);

  engine::Vec3 BaseExitPosition() const;
  std::array<engine::Vec3, 3> ExitPositions() const;
  bool CanExitFromPosition(engine::Vec3 candidate) const;
  std::optional<engine::Vec3> StandingPlaceAt(engine::Vec3 candidate) const;
  bool IsDownADrop(engine::Vec3 place) const;
  bool IsOnAnotherVehicle(engine::Vec3 place) const;

  engine::Ref<IVehicleDriver> _driver;
  Occupancy _occupancy;
  engine::Ref<IVehicle> _vehicle;
  engine::Ref<scene::IDamage> _damage;
  engine::Ref<IVehiclePassengers> _passengers;
  bool _isLocked = false, _isTakenOver = false;
};

}  // namespace vehicles
