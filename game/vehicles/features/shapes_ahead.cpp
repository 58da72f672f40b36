// The first car of a kind would cost a frame, in the middle of a chase. So all shapes are made while there is time.

#include "engine/async/background.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/objects/scene_part.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace vehicles {
namespace {

constexpr double kLoaderFirst = 4;  // s

engine::Task<> MakeAllShapes() {
  co_await engine::Delay(kLoaderFirst, engine::TimeKind::Real);
  for (const std::string& name : VehicleShapeNames()) {
    engine::Task<> work = engine::InBackground([&name] { MakeAhead(name); });
    co_await work;
  }
}

const scene::ScenePart part("VehicleShapes", [](scene::SceneBuild&) {
  if (!engine::TheClock().IsSimulated()) MakeAllShapes().Forget();  // there the frames would wait for it
});

}  // namespace
}  // namespace vehicles
