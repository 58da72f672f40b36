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
  auto find = [](Vec3 above, Vec3 elsewhere) {
    return std::ranges::find_if(_lifts, [&](const NavigationLift* lift) {
      return lift->IsUpThere(above) && !lift->IsUpThere(elsewhere);
    });
  };
  // From tower to tower he has to go down first.
  if (auto down = find(from, to); down != _lifts.end()) return (*down)->_above;
  if (auto up = find(to, from); up != _lifts.end()) return (*up)->_below;
  return std::nullopt;
}

}  // namespace map
