// The first car of a kind would cost a frame, in the middle of a chase. So all shapes are made while there is time.

#include "engine/async/background.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/objects/scene_part.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace vehicles {
namespace {

const scene::ScenePart part("VehicleShapes", [](scene::SceneBuild&) {
  if (engine::TheClock().IsSimulated()) return;  // there the next frame would wait for it
  for (const std::string& name : VehicleShapeNames())
    engine::InBackground([name] { MakeAhead(name); }).Forget();
});

}  // namespace
}  // namespace vehicles
