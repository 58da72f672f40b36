#include <algorithm>

#include "engine/base/errors.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"

namespace vehicles {
namespace {

using engine::Vec3;
using engine::test::Figure;

// The median, so that a piece of the city that loads meanwhile doesn't count.
double MillisecondsOfAFrame(engine::test::GameRun& run) {
  engine::test::FrameTimes times;
  run.engine.Frames(200);
  return times.Median();
}

// What eight cars with all their physics add to a frame of one step.
ENGINE_BENCH(driven_cars_step) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  run.Seconds(10);

  AIVehicleInput driver;
  driver.SetAcceleration(0.6f);
  std::vector<MortavinCar*> cars;
  for (int i = 0; i < 8; ++i) {
    Vec3 place(-100, 0, -90 + 10 * float(i));
    cars.push_back(
        &engine::TheContent().Find<CarData>("vehicles/marlin")->Instantiate({place}).Require<MortavinCar>());
    cars.back()->SetInput(&driver);
    cars.back()->DeactivateOptimization();
  }
  run.Seconds(0.5);
  double with = MillisecondsOfAFrame(run);
  for (MortavinCar* car : cars) {
    if (car->GetSpeed() < 20) throw engine::InvalidOperation("A car has not driven.");
    car->GetNode().Destroy();
  }
  Figure("driven_cars_step", with - MillisecondsOfAFrame(run), "ms");
}

ENGINE_BENCH(car_dent) {
  test::CarTrial trial("marlin");
  auto& damage = trial.Root().Require<VehicleDamage>();
  auto& shell = trial.Root().FindBelow("Shell")->Require<engine::MeshRenderer>();
  const engine::ModelRef whole = shell.GetModel();
  double time = engine::test::Milliseconds([&] {
    damage.Repair();
    damage.ApplyDamage(trial.Root().ToWorld({0.9f, 0.3f, 0}), {-12, 0, 0});
    trial.engine.Frames(1, 0);  // a worker makes the model
    if (shell.GetModel() == whole) throw engine::InvalidOperation("The car has no dent.");
  });
  Figure("car_dent", time, "ms");
}

}  // namespace
}  // namespace vehicles
