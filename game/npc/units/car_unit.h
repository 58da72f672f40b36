#pragma once
// The unit of every vehicle, and the one place where features reach its parts. Each may be missing.

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/units/unit_base.h"

namespace player {
class RigUniversal;
}
namespace scene {
class IDamage;
}
namespace vehicles {
class IEnterableVehicle;
class IVehicle;
class VehiclePassengersRigsView;
class VehicleSimulationController;
}  // namespace vehicles

namespace npc {

class CarUnit final : public UnitBase, public ISpawnActivatable {
 public:
  engine::Event<CarUnit&> OnReleaseEvent;  // everybody has got out and it is switched off

  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  void Init(engine::Node& gameObject) override;
  // Also moves one that is in the world. It stands there at once, and is frozen until after the next physics step.
  void Respawn(engine::Vec3 position, const engine::Quat& rotation) override;
  void Release() override;
  void OnSpawnedFromStaticSpawner() override;

  // Grows with every spawn and release: whoever holds the car across frames compares it.
  int SpawnVersion() const { return _version; }
  float Lifetime() const;  // seconds since its spawn
  bool IsDead() const override;
  bool IsSunk() const override;
  float GetRoofOffset() const;  // m above its origin
  void Freeze();                // it stays where it is put and bumps into nothing, until its release
  void ShowOnMap();
  void HideOnMap();

  engine::Node* Transform() const { return _root.Get(); }
  vehicles::IEnterableVehicle* EnterableVehicle() const { return _enterableVehicle.Get(); }
  vehicles::IVehicle* Vehicle() const { return _vehicle.Get(); }
  vehicles::VehicleSimulationController* Simulation() const;
  scene::IDamage* Damage() const { return _damage.Get(); }
  player::RigUniversal* DriverRig() const { return _driverRig.Get(); }
  vehicles::VehiclePassengersRigsView* PassengersRigs() const { return _passengersRigs.Get(); }

 private:
  // The body as its template made it.
  struct PhysicsState {
    bool Kinematic = false, Collisions = true, Gravity = true;
    engine::Freeze Constraints = engine::Freeze::None;
    float Drag = 0, AngularDrag = 0;
  };

  static engine::Routine Place(engine::Ref<CarUnit> self, engine::Pose pose, int version);
  void StopPlacement();
  void LeaveWorld();
  void RestorePhysics();
  void StopBody();

  engine::Ref<vehicles::IEnterableVehicle> _enterableVehicle;
  engine::Ref<vehicles::IVehicle> _vehicle;
  engine::Ref<engine::RigidBody> _rigidbody;
  engine::Ref<scene::IDamage> _damage;
  engine::Ref<player::RigUniversal> _driverRig;
  engine::Ref<vehicles::VehiclePassengersRigsView> _passengersRigs;

  PhysicsState _physics;
  engine::RoutineHandle _placement;
  int _version = 0;
  float _spawnTime = 0;
  bool _releasing = false;
};

}  // namespace npc
