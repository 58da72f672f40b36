#include "game/map/routes/navigation_gate.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace map {

using engine::Vec3;

std::optional<Vec3> NavigationGate::LeadInTo(Vec3 gate, Vec3 from) {
  constexpr float kSame = 1, kLeadIn = 40, kStreet = 10;  // metres
  auto found = std::ranges::find_if(_gates, [&](const NavigationGate* one) {
    return Vec3::Distance(one->GetNode().Position(), gate) < kSame;
  });
  if (found == _gates.end()) return {};
  const engine::Node& node = (*found)->GetNode();
  const Vec3 place = node.ToLocal(from);
  const bool isDrivingUp = std::fabs(place.x) < kStreet && place.z < 0 && place.z > -kLeadIn;
  if (isDrivingUp) return {};
  return node.ToWorld({0, 0, -kLeadIn});
}

}  // namespace map
