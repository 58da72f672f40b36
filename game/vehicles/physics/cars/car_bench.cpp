#include <chrono>

#include "engine/base/errors.h"
#include "engine/testing/bench.h"
#include "game/testing/car_trial.h"
#include "game/testing/driver.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"

namespace vehicles {
namespace {

using engine::Vec3;
using engine::test::Figure;

double MillisecondsOf(const std::function<void()>& work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// What eight cars with all their physics add to a frame of one step.
ENGINE_BENCH(driven_cars_step) {
  constexpr int kFrames = 200;
  engine::test::GameRun run;
  game::test::Walker walker(run);
  run.Seconds(3);
  double without = MillisecondsOf([&] { run.engine.Frames(kFrames); });

  AIVehicleInput driver;
  driver.SetAcceleration(0.6f);
  std::vector<MortavinCar*> cars;
  for (int i = 0; i < 8; ++i) {
    Vec3 place(-100, 0, -90 + 10 * float(i));  // on the middle line, between the traffic
    cars.push_back(
        &engine::TheContent().Find<CarData>("vehicles/marlin")->Instantiate({place}).Require<MortavinCar>());
    cars.back()->SetInput(&driver);
    cars.back()->DeactivateOptimization();
  }
  run.Seconds(0.5);
  double with = MillisecondsOf([&] { run.engine.Frames(kFrames); });
  for (MortavinCar* car : cars) {
    if (car->GetSpeed() < 20) throw engine::InvalidOperation("A car has not driven.");
  }
  Figure("driven_cars_step", (with - without) / kFrames, "ms");
}

ENGINE_BENCH(car_dent) {
  test::CarTrial trial("marlin");
  auto& damage = trial.Root().Require<VehicleDamage>();
  double time = engine::test::Milliseconds([&] {
    damage.Repair();
    damage.ApplyDamage(trial.Root().ToWorld({0.9f, 0.3f, 0}), {-12, 0, 0});
    if (!damage.IsDamaged()) throw engine::InvalidOperation("The car has no dent.");
  });
  Figure("car_dent", time, "ms");
}

}  // namespace
}  // namespace vehicles
