#pragma once
// How somebody who loses his boat goes overboard.

#include "engine/math/vec.h"

namespace engine {
class Node;
}
namespace npc {
class HumanBotUnit;
}

namespace vehicles {

class IEnterableVehicle;

class BoatEjection {
 public:
  static bool IsTakenOver(IEnterableVehicle* vehicle);  // the player is throwing its driver out
  // Above the water on either side of the hull, abreast of `near`. `side` points away from the hull.
  static engine::Pose GetOverboardPose(const engine::Node& boat, engine::Vec3 near, engine::Vec3& side);
  // One without a ragdoll is set into the water instead.
  static void Throw(npc::HumanBotUnit* npc, const engine::Node* boat, engine::Vec3 side);
  static void ThrowOverboard(npc::HumanBotUnit* npc, const engine::Node* boat);  // both of those
};

}  // namespace vehicles
