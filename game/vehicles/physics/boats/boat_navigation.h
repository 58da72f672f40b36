#pragma once
// Places and routes for boats, on the navigation mesh of the agent type "Boat" and never over land. Without that
// agent type nothing is found. On failure `result` is the point that was asked about. Metres.

#include <optional>
#include <vector>

#include "engine/math/vec.h"

namespace vehicles {

class BoatNavigation {
 public:
  using Vec3 = engine::Vec3;

  // The open water nearest to the point, taken at the surface.
  static bool TrySample(Vec3 point, float maxDistance, Vec3& result);
  static bool IsNearOpenWater(Vec3 center, float radius);
  // At the centre, else on rings around it, from the inside out.
  static bool TryFindNearbyOpenWater(Vec3 center, float radius, Vec3& result);
  static bool TryGetRandomPoint(Vec3 center, float minDistance, float maxDistance, float sampleDistance,
                                Vec3& result);
  // Its corners; none when there is no way. One that only leads near the goal counts.
  static std::vector<Vec3> CreatePath(Vec3 from, Vec3 to, float sampleDistance);
  static void ClearCache() { _agentTypeId.reset(); }

 private:
  static bool HasAgentType();
  static inline std::optional<int> _agentTypeId;
};

}  // namespace vehicles
