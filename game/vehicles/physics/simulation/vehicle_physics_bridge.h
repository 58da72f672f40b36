#pragma once
// The one door through which a push reaches a body that may be a car. A car in traffic is kinematic and would not
// move; Prepare hands it to physics first. For any other body it gives that body back.
//
//   VehiclePhysicsTarget target = VehiclePhysicsBridge::Capture(hit.collider);
//   ...                                                          // damage, which may send the car to its pool
//   RigidBody* body = VehiclePhysicsBridge::Prepare(target, true);
//   if (body && !body->IsKinematic()) body->AddForce(push, ForceMode::Impulse);

#include <vector>

#include "engine/scene/component.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace scene {
class IDamage;
}

namespace vehicles {

struct VehiclePhysicsTarget {
  engine::Ref<engine::Collider> Collider;
  engine::Ref<engine::RigidBody> Body;  // of a car: its own, whichever of its colliders was hit
  engine::Ref<VehicleSimulationController> Simulation;
  int Generation = 0;

  bool IsVehicle() const { return !Simulation.IsEmpty(); }
  // False once it has been switched off, or a car has been used again or is being placed.
  bool IsCurrent() const;
  scene::IDamage* GetDamageReceiver() const;
};

// A grab or a lift. While it lasts the car stays out of traffic; Dispose ends it.
class VehiclePhysicsInteraction {
 public:
  VehiclePhysicsInteraction() = default;
  VehiclePhysicsInteraction(VehicleSimulationController* simulation, int generation, int id)
      : _simulation(simulation), _generation(generation), _id(id) {}
  bool HasVehicle() const { return !_simulation.IsEmpty(); }
  bool IsCurrent() const;  // always, without a car
  void Dispose();

 private:
  engine::Ref<VehicleSimulationController> _simulation;
  int _generation = 0, _id = 0;
};

// Lets one explosion take each car once, however many of its colliders it reaches. Ends with its scope.
class VehicleImpactBatch {
 public:
  VehicleImpactBatch();
  VehicleImpactBatch(const VehicleImpactBatch&) = delete;
  VehicleImpactBatch& operator=(const VehicleImpactBatch&) = delete;
  ~VehicleImpactBatch() { Dispose(); }
  bool TryAdd(const VehiclePhysicsTarget& target);
  void Dispose();

 private:
  std::vector<engine::Life> _vehicles;  // its room is borrowed, so that an explosion allocates nothing
};

// The impulses of a contact without any bounce, where the engine could not work them out.
struct VehicleContactResponse {
  static constexpr float MinimumTrafficContactMassRatio = 0.1f;

  engine::Vec3 Impulse;          // for the car
  engine::Vec3 OtherCorrection;  // for the other body, less what the engine has given it

  static bool TryCreate(engine::Vec3 normal, float closingSpeed, float firstResponse, float secondResponse,
                        float nativeImpulse, bool nativeAffectedOther, VehicleContactResponse& response);
  static float GetMinimumTrafficContactMass(
      engine::RigidBody* body);  // a car in traffic ignores what is lighter
  static float GetEffectiveMass(engine::RigidBody* body);
  static float GetContactMass(engine::RigidBody* body, bool isVehicle);
  // The speed that one N s along the normal gives this point.
  static float InverseResponse(const engine::RigidBody* body, engine::Vec3 point, engine::Vec3 normal);
};

// Whatever is missing or stale gives false or null.
class VehiclePhysicsBridge {
 public:
  static VehicleSimulationController* ResolveSimulation(const engine::Node* node);
  static bool IsTrafficBody(engine::RigidBody* body);
  static VehiclePhysicsTarget Capture(engine::Collider* collider);
  static VehiclePhysicsTarget Capture(engine::RigidBody* body);
  static engine::RigidBody* ResolveBody(engine::RigidBody* body);
  // The body that takes the force.
  static engine::RigidBody* Prepare(engine::RigidBody* body);
  static engine::RigidBody* Prepare(const VehiclePhysicsTarget& target, bool externalForce);
  static bool TryBeginInteraction(engine::RigidBody* source, engine::RigidBody*& body,
                                  VehiclePhysicsInteraction& interaction);
  static VehicleImpactBatch BeginImpactBatch() { return {}; }
  // True when it has knocked a car out of traffic.
  static bool ProcessCollision(engine::RigidBody* receiver, const engine::Contact& collision);
  static bool ProcessCollision(engine::RigidBody* receiver, const engine::Contact& collision,
                               bool& lightContact);
};

// On a stand-in for a car: what hits it counts as hitting the car.
class VehiclePhysicsContactRelay : public engine::Component {
 public:
  void Init(engine::RigidBody* owner);
  void OnContactEnter(const engine::Contact& collision) override;

 private:
  engine::Ref<engine::RigidBody> _owner;
};

}  // namespace vehicles
