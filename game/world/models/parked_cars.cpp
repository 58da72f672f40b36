// Cars that only stand there.

#include "game/vehicles/model/vehicle_shape.h"
#include "game/world/models/draft.h"

namespace world {
namespace {

// Picks a name by the variant, modulo the six entries, and adds that vehicle; pico stands twice,
// so it takes two of six variants. The far level also registers the vehicle's boxes.
constexpr const char* kParked[] = {"pico", "marlin", "mule", "pico", "bison", "comet"};

void ParkedCar(Prop& p) {
  const char* name = kParked[size_t(p.order.variant) % std::size(kParked)];
  p.b.Add(vehicles::MakeParkedVehicle(name, p.level));
  if (!p.IsFar()) return;
  for (const vehicles::BodyBox& box : vehicles::BoxesOf(name)) p.Touch(box.center, box.size);
}

WORLD_SHAPED_PROP("ParkedCar", ParkedCar, int(std::size(kParked)));

}  // namespace
}  // namespace world
