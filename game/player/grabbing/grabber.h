#pragma once
// Carries a loose body on a spring in front of the camera, and throws it.

#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace engine {
class SpringJoint;
}
namespace state {
class PlayerMachine;
}

namespace player {

class PlayerHandler;

class Grabber : public engine::Component {
 public:
  static constexpr float HardMinDistance = 1.5f, HardMaxDistance = 3;  // metres

  core::EffectName throwEffectName = core::EffectName::ThrowBody;
  scene::EffectEventChannel* onEffectEvent = nullptr;
  float minDistance = 2, maxDistance = 2.8f;  // metres at which the heaviest are held
  float maxMass = 15;                         // kg from which a body counts as heaviest
  float totalThrowForce = 600;                // N for each kilogram, for one step
  float springForce = 2000, damperForce = 500, springMaxDistance = 0.1f, springMassScale = 0.5f;
  float drag = 2, angularDrag = 1;  // of what is held

  void Init(PlayerHandler& playerHandler, state::PlayerMachine& playerMachine);
  void AddListeners();
  void RemoveListeners();

  bool IsGrabbed() const { return _isGrabbed && _rigidbody; }
  bool HasGrabbed(const engine::Node& node) const;
  static bool Allow(engine::RigidBody* body);
  void Grab(engine::RigidBody* body, const engine::Hit& hit);
  void Throw(float fraction = 1);  // 0 drops it
  void AutoUnGrab() { Throw(0); }

  void OnUpdate() override;
  void OnDisabled() override { AutoUnGrab(); }

 private:
  void OnVehicleModeChanged(vehicles::VehicleSimulationMode old, vehicles::VehicleSimulationMode mode);
  engine::Routine Push(engine::Ref<engine::RigidBody> body, vehicles::VehiclePhysicsTarget target,
                       engine::Vec3 force);

  engine::Ref<PlayerHandler> _playerHandler;
  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<engine::SpringJoint> _joint;
  engine::Ref<engine::RigidBody> _rigidbody, _localRigidbody;  // what is held, and what it hangs from
  float _originalDrag = 0, _originalAngularDrag = 0;
  bool _isGrabbed = false;
  vehicles::VehiclePhysicsInteraction _physicsInteraction;
};

}  // namespace player
