// How well drivers of their own get round Sunset Beach:
//   street_trials laps [SEED]       one drives three laps of its rim at 80 km/h
//   street_trials traffic [SEED]    twenty drive through it for five minutes

#include <fmt/core.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "game/core/config/config_provider.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace {

using engine::Vec3;
using engine::test::GameRun;

// The right-hand lane, clockwise, with points as far apart as those of the roads.
std::vector<Vec3> Rim() {
  constexpr Vec3 kCorners[] = {
      {-97.5f, 0, -197.5f}, {-97.5f, 0, 197.5f}, {197.5f, 0, 197.5f}, {197.5f, 0, -197.5f}};
  std::vector<Vec3> points;
  for (int side = 0; side < 4; ++side) {
    const Vec3 from = kCorners[side], to = kCorners[(side + 1) % 4];
    const int pieces = int(Vec3::Distance(from, to) / 12.5f);
    for (int i = 1; i <= pieces; ++i) points.push_back(Vec3::Lerp(from, to, float(i) / float(pieces)));
  }
  return points;
}

void Laps(GameRun& run) {
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  engine::Node& car = game::test::Driver(run, walker).Park("units/marlin", {-97.5f, 0, -185}, 0);
  auto& settings = *engine::TheContent().Find<vehicles::DriverSettings>("drivers/police");
  settings.maxSpeed = 80;
  auto brain = std::make_shared<vehicles::CarDriverBrain>(&settings);
  brain->EnterVehicle(&car.Require<vehicles::IEnterableVehicle>());
  brain->SetWaypoints(Rim(), true, false);
  int resets = 0, laps = 0;
  brain->Input.ResetVehicle.Add([&] { ++resets; });
  float top = 0;
  const float start = engine::TheClock().Time();
  run.engine.RunUntil(
      [&] {
        const auto before = brain->Waypointer.Index();
        brain->UpdateFrame(engine::test::TestEngine::kFrame);
        laps += brain->Waypointer.Index() < before;
        top = std::max(top, brain->GetVehicle()->GetSpeed());
        // The ground is solid only near the player.
        if (Vec3::Distance(walker.Feet(), car.Position()) > 120) walker.PutAt(car.ToWorld({7, 0, -6}), 0);
        return laps == 3;
      },
      400);
  fmt::print("at ({:.0f}, {:.0f}): ", car.Position().x, car.Position().z);
  fmt::print("{} laps in {:.0f} s, top {:.0f} km/h, {} resets, {:.0f} % health\n", laps,
             engine::TheClock().Time() - start, top, resets,
             car.Require<scene::IDamage>().GetHealthPercent() * 100);
}

void Traffic(GameRun& run) {
  game::test::Walker walker(run);
  walker.PutAt({50, 0.15f, -30}, 45);  // in the park, so that they don't all meet at one crossing
  core::SpawnSettings& spawning = core::ConfigProvider::Config->SpawnConfig.vehicles;
  spawning.totalSpawnLimit = 20;
  spawning.minSpawnCount = spawning.maxSpawnCount = 5;  // or they would go as fast as they come
  spawning.playerMaxHoldingTime = 0.5f;
  spawning.minSpawnDelay = spawning.maxSpawnDelay = 0.3f;
  run.Seconds(30);
  game::test::StreetWatch watch(walker);
  constexpr int kSeconds = 300;
  size_t carSeconds = 0;
  std::set<int> down;
  int felled = 0;  // also by the strangers, who fight
  for (int second = 0; second < kSeconds; ++second) {
    watch.For(run, 1);
    for (const auto& pedestrian : watch.pedestrians.Pedestrians()) {
      const npc::HumanBotUnit& one = *pedestrian->GetConcreteUnit();
      if (one.IsKnockedDown()) {
        felled += down.insert(one.ID()).second;
      } else {
        down.erase(one.ID());
      }
    }
    carSeconds += watch.riders.Riders().size();
  }
  fmt::print(
      "{:.1f} cars on average, {:.1f} % gliding, {} crashes, stood {:.0f} s at ({:.0f}, {:.0f}), {} people "
      "felled\n",
      double(carSeconds) / kSeconds, watch.GlidingShare() * 100, watch.crashes, watch.longestStanding,
      watch.stoodAt.x, watch.stoodAt.z, felled);
}

}  // namespace

int main(int count, char** words) {
  const std::string trial = count > 1 ? words[1] : "";
  if (trial != "laps" && trial != "traffic")
    return fmt::print(stderr, "street_trials laps|traffic [SEED]\n"), 2;
  GameRun run([&](engine::EngineOptions& options) { options.seed = count > 2 ? std::stoul(words[2]) : 1; });
  trial == "laps" ? Laps(run) : Traffic(run);
}
