#pragma once
// What all cars in traffic share when they look around: each collider is read once a physics step for all of them,
// and so are the places of the player and his camera.

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/base/object.h"
#include "game/vehicles/physics/traffic/traffic_actor.h"

namespace engine {
class NavAgent;
class RigidBody;
}  // namespace engine
namespace player {
class PlayerHandler;
}

namespace vehicles {

class IVehicleTrafficController;
struct VehicleMotionState;

class TrafficObservationProvider : public engine::Tracked {
 public:
  static constexpr double HierarchyCacheLifetime = 0.5;  // seconds of real time

  void Initialize();
  void Dispose();
  void SetPlayer(player::PlayerHandler* player);
  void RemovePlayer(player::PlayerHandler* player);

  // Vehicles that are driven outside traffic: distant cars stay alert while one comes their way.
  void SetPriority(engine::RigidBody& body, bool active);
  bool HasApproachingVehicle(const VehicleMotionState& motion, float range) const;  // within a second
  // To the nearer of player and camera; 0 without a player.
  float DistanceSquared(engine::Vec3 position);
  // Spreads the cars' looks over the physics steps.
  int AllocateSlot() { return _nextSlot++ % 256; }

  // Before a car looks around in a physics step.
  void BeginFixedStep();
  // The collider as an actor. Only within a physics step may the answer be `shared`.
  TrafficActor GetShape(engine::Collider& collider, bool shared);
  void InvalidateSharedShapes();
  void ClearCaches();

 private:
  struct SharedShape {
    int step = -1;
    TrafficActor actor;
  };
  struct VehicleBinding {
    engine::Ref<engine::RigidBody> Body;
    engine::Ref<engine::Node> Parent;
    engine::Ref<IVehicleTrafficController> Vehicle;
  };
  struct ActorHierarchy {
    engine::Ref<engine::Node> Parent;
    int Layer = 0;
    double ExpiresAt = -1;
    engine::Ref<engine::NavAgent> Agent;
    int Puppet = 0;  // the ObjectId of the ragdoll that it is a limb of
  };

  TrafficActor ReadShape(engine::Collider& collider);
  IVehicleTrafficController* FindVehicle(const engine::Collider& collider, const engine::Node& owner);
  ActorHierarchy GetHierarchy(const engine::Node& source);
  void OnSceneUnloaded();

  // All by ObjectId. Shapes stay in their places from step to step, so that looking around allocates nothing.
  std::unordered_map<int, SharedShape> _sharedShapes;
  std::unordered_map<int, VehicleBinding> _vehicles;
  std::unordered_map<int, ActorHierarchy> _hierarchies;
  std::vector<engine::Ref<engine::RigidBody>> _priorityVehicles;
  engine::Ref<player::PlayerHandler> _playerHandler;
  unsigned _nextSlot = 0;
  int _parentVersion = 0, _step = 0, _unloadListener = 0;
  std::optional<double> _sharedTime, _sampleTime;
  bool _hasPlayer = false;
  engine::Vec3 _player, _camera;
};

}  // namespace vehicles
