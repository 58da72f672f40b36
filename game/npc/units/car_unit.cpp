/*
 * Puts a vehicle's node into the world, holds it still while it is placed, and takes it out again
 * with its body reset for the next use. Init looks up the parts and records the body's settings.
 * Respawn wakes the node and starts the Place routine, which ends a physics step later, and
 * Release empties the seats, switches the node off and tells the listeners. The version number
 * ties these together: whatever was begun under an older number stops by itself.
 */
#include "game/npc/units/car_unit.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/spawn_volume.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/targets/map_entity.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/features/seats/vehicle_passengers_rigs_view.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
#include "game/world/hiding/hiding_activity_view.h"

namespace npc {

using engine::Quat;
using engine::Vec3;

void CarUnit::Init(engine::Node& gameObject) {
  Bind(gameObject);
  _enterableVehicle = gameObject.GetFirstBelow<vehicles::IEnterableVehicle>(true);
  _vehicle = gameObject.GetComponent<vehicles::IVehicle>();
  _rigidbody = _vehicle ? _vehicle->GetRigidBody() : gameObject.GetFirstBelow<engine::RigidBody>(true);
  _damage = gameObject.GetFirstBelow<scene::IDamage>(true);
  _driverRig = gameObject.GetComponent<player::RigUniversal>();
  _passengersRigs = gameObject.GetComponent<vehicles::VehiclePassengersRigsView>();
  // Taken before anything here has changed the body, because RestorePhysics treats these values as
  // the original ones.
  if (const engine::RigidBody* body = _rigidbody.Get()) {
    _physics = {body->IsKinematic(), body->DetectsCollisions(), body->UsesGravity(), body->Constraints(),
                body->Drag(),        body->AngularDrag()};
  }
  ++_version;
  _spawnTime = engine::TheClock().Time();
}

Vec3 CarUnit::Position() const { return _root ? _root->Position() : Vec3(); }
Quat CarUnit::Rotation() const { return _root ? _root->Rotation() : Quat(); }
float CarUnit::Lifetime() const { return engine::TheClock().Time() - _spawnTime; }
bool CarUnit::IsDead() const { return _damage && _damage->IsDead(); }

// In water up to its seats nobody can drive it any more, though it never breaks down there.
bool CarUnit::IsSunk() const {
  // The driver's pivot decides, or the car's origin if there is no rig. With the surface at 10 m,
  // a seat at 9.8 m is sunk and one at 10.2 m is not. An unknown water level or a missing template
  // gives false.
  const engine::Node* seat = _driverRig ? _driverRig->pivot.Get() : nullptr;
  const float height = seat ? seat->Position().y : Position().y;
  return scene::WaterLevel::IsKnown() && height < scene::WaterLevel::SurfaceHeight() && _template &&
         _template->UnitCategory() != core::UnitCategory::Boat;
}

vehicles::VehicleSimulationController* CarUnit::Simulation() const {
  return _vehicle ? _vehicle->GetController<vehicles::VehicleSimulationController>() : nullptr;
}

// Without a hit box on its root, all its solids together say it.
float CarUnit::GetRoofOffset() const {
  if (auto* box = _root ? _root->GetComponent<engine::BoxCollider>() : nullptr) {
    // A box centred at 0.8 with a height of 1.6 has its top at 0.8 + 0.8 = 1.6.
    return box->Center().y + box->Size().y / 2;
  }
  auto volume = core::SpawnVolume::TryCreate(_root.Get(), {}, {}, 0);
  return volume ? volume->Center.y + volume->Extents.y : 0;
}

void CarUnit::OnSpawnedFromStaticSpawner() {
  if (auto* view = _root ? _root->GetComponent<world::HidingActivityView>() : nullptr) view->Activate();
}

void CarUnit::ShowOnMap() {
  if (_root) map::ShowOnMap(*_root, true);
}

void CarUnit::HideOnMap() {
  if (_root) map::ShowOnMap(*_root, false);
}

void CarUnit::Respawn(Vec3 position, const Quat& rotation) {
  // A listener of OnReleaseEvent can't bring the car back from within the event, as _releasing is
  // still set then.
  if (_releasing || !_root) return;
  // A placement still under way would set the old pose or end the new freeze too early.
  StopPlacement();
  if (!_isSpawned) {
    RestorePhysics();
    _root->SetPose(position,
                   rotation);  // so that it doesn't wake inside whatever stands at its old place
  }
  _isSpawned = true;
  _spawnTime = engine::TheClock().Time();
  // Kept as a local copy, since a call below may lead to another spawn or release and raise
  // _version.
  const int version = ++_version;
  _root->SetActive(true);
  // Whoever heard it wake may have released it.
  if (_version != version || !_root->IsActive()) return;
  engine::RoutineHandle placement =
      engine::TheRoutines().Start(Place(this, {position, rotation}, version), this);
  // If the version has moved on while the routine started, this handle is out of date and must not
  // replace a newer one.
  if (_version == version) _placement = placement;
}

// Static and given a Ref, because the car may be destroyed while the routine waits.
engine::Routine CarUnit::Place(engine::Ref<CarUnit> self, engine::Pose pose, int version) {
  const engine::Ref<vehicles::VehicleSimulationController> simulation = self->Simulation();
  vehicles::VehiclePlacementToken token;
  if (simulation) {
    // With a simulation the token stands for this placement, and a later BeginPlacement, such as
    // that of Freeze, is meant to make it outdated. Without one, switching off collisions does the
    // job.
    token = simulation->BeginPlacement();
  } else if (self->_rigidbody) {
    self->_rigidbody->SetDetectsCollisions(false);
  }
  // Asked again after the wait, since the car may by then be gone, released, respawned or placed
  // by somebody else.
  auto isCurrent = [&] {
    return self && self->_version == version && self->_root && (!simulation || simulation->IsCurrent(token));
  };

  if (!isCurrent()) co_return;
  self->_root->SetPose(pose.position, pose.rotation);
  co_yield engine::Wait::Step();
  if (!isCurrent()) co_return;

  // Speed goes before the hold does, so that the car doesn't start off with what it had before it
  // was moved.
  self->StopBody();
  if (simulation) {
    simulation->EndPlacement(token);
  } else if (self->_rigidbody) {
    self->_rigidbody->SetDetectsCollisions(true);
  }
  // Ending the placement may have led to a new spawn, whose handle has to stay.
  if (self->_version == version) self->_placement = {};
}

void CarUnit::Freeze() {
  StopPlacement();
  if (Simulation()) {
    // The token is dropped on purpose: nobody here ends this placement, so the car stays held.
    Simulation()->BeginPlacement();
  } else if (_rigidbody) {
    // Has to come before the body turns kinematic, because StopBody skips kinematic bodies.
    StopBody();
    _rigidbody->SetKinematic(true);
    _rigidbody->SetDetectsCollisions(false);
  }
}

// The field is emptied before the routine is stopped, so a second call has nothing left to stop.
void CarUnit::StopPlacement() { engine::TheRoutines().Stop(std::exchange(_placement, {})); }

void CarUnit::Release() {
  if (!_isSpawned || _releasing) return;
  // Clears the flag on each way out of Release. The initialiser both sets _releasing and binds the
  // reference to it.
  struct Releasing {
    bool& flag;
    ~Releasing() { flag = false; }
  } releasing{_releasing = true};
  _isSpawned = false;
  // Raised before anything else is told, so that a waiting placement and holders of the old number
  // see at once that this spawn is over.
  ++_version;
  StopPlacement();
  if (_root) LeaveWorld();
  OnReleaseEvent(*this);
}

void CarUnit::LeaveWorld() {
  if (_enterableVehicle) {
    _enterableVehicle->ExitPassengers();
    _enterableVehicle->Exit();
  }
  // Comes before RestorePhysics, which may make the body kinematic again and so out of reach for
  // StopBody.
  StopBody();
  _root->SetRotation({});
  _root->SetActive(false);
  RestorePhysics();
}

void CarUnit::StopBody() {
  if (!_rigidbody || _rigidbody->IsKinematic()) return;
  _rigidbody->SetVelocity({});
  _rigidbody->SetAngularVelocity({});
}

void CarUnit::RestorePhysics() {
  if (!_rigidbody) return;
  _rigidbody->SetUsesGravity(_physics.Gravity);
  _rigidbody->SetConstraints(_physics.Constraints);
  _rigidbody->SetDrag(_physics.Drag);
  _rigidbody->SetAngularDrag(_physics.AngularDrag);
  if (Simulation()) return;  // the other two are its own
  _rigidbody->SetKinematic(_physics.Kinematic);
  _rigidbody->SetDetectsCollisions(_physics.Collisions);
}

}  // namespace npc
