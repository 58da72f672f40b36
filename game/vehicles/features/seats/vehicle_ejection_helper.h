#pragma once
// The sums and the show of a driver who throws himself through the windscreen. Each works without a config too.

#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {
class Collider;
class Node;
}  // namespace engine

namespace vehicles {

class IVehicle;
class VehicleEjectionConfig;

class VehicleEjectionHelper {
 public:
  static constexpr float AudioCleanupDelay = 0.1f;  // seconds
  static constexpr float AudioMaxDistance = 30;     // metres

  // Upright, along the vehicle's heading.
  static engine::Pose GetExitPoint(const IVehicle& vehicle, const VehicleEjectionConfig* config);
  // Newtons for one physics step. Only speed forwards adds to it.
  static engine::Vec3 CalculateForce(const IVehicle& vehicle, const VehicleEjectionConfig* config);
  // What the flying body must pass through.
  static std::vector<engine::Ref<engine::Collider>> GetEjectionCollisionColliders(
      const engine::Node* vehicle);
  // Shards and their sound at the place, and a scream that goes along with `screamTarget`.
  static void PlayEffects(const engine::Pose& at, engine::Node* screamTarget,
                          const VehicleEjectionConfig* config);
};

}  // namespace vehicles
