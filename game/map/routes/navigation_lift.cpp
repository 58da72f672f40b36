#include "game/map/routes/navigation_lift.h"

#include "engine/scene/node.h"

namespace map {

using engine::Vec3;

void NavigationLift::OnCreated() {
  _below = GetNode().Position();
  _above = _below + Vec3::Up() * _travel;
}

bool NavigationLift::IsUpThere(Vec3 place) const {
  constexpr float kFloor = 3, kPlatform = 25;  // metres
  return std::fabs(place.y - _above.y) < kFloor && (place - _above).Flat().Length() < kPlatform;
}

std::optional<Vec3> NavigationLift::DoorBetween(Vec3 from, Vec3 to) {
  for (const NavigationLift* lift : _lifts) {
    if (lift->IsUpThere(from) != lift->IsUpThere(to))
      return lift->IsUpThere(to) ? lift->_below : lift->_above;
  }
  return std::nullopt;
}

}  // namespace map
