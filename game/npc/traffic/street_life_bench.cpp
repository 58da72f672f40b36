// What a full street costs, without drawing.

#include <algorithm>
#include <numeric>

#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/testing/bench.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/boat_traffic_handler.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace npc {
namespace {

using engine::test::Figure;
using engine::test::MillisecondsOnce;
using engine::test::Percentile;

struct FullStreet {
  FullStreet(size_t cars, engine::Vec3 place) {
    core::ConfigProvider::Config->SpawnConfig.vehicles.totalSpawnLimit = int(cars);
    // Cars stay for longer than in the game, or there would seldom be so many.
    auto& release = *engine::TheContent().Find<UnitReleaseSettings>("release/vehicles");
    release.frontOutOfViewDistance = release.backOutOfViewDistance = 400;
    walker.PutAt(place, 0);
    game.WaitFor(
        "a full street",
        [&] { return watch.pedestrians.Pedestrians().size() >= 25 && watch.riders.Riders().size() >= cars; },
        600);
  }
  engine::test::GameRun game;
  game::test::Walker walker{game};
  game::test::StreetWatch watch{walker};
};

ENGINE_BENCH(crowd_frame) {
  FullStreet street(10, {-120, 0.15f, -90});  // between the town and the sea
  scene::GamePlayHandler& scene = *scene::GamePlayHandler::Instance;
  street.walker.Player().SetImmortal(true);
  scene.ProviderContainer->SettingsProvider->SetBotsState(true);
  auto isCrowded = [&, &boats = *scene.Find<BoatTrafficHandler>()] {
    return street.watch.pedestrians.Pedestrians().size() >= 25 && street.watch.riders.Riders().size() >= 10 &&
           scene.NpcProactiveHandler->Units().size() >= 6 && boats.Riders().size() >= 3;
  };
  std::vector<double> frames;
  while (frames.size() < 1500) {
    street.game.WaitFor("25 walkers, 6 proactive people, 10 cars and 3 boats", isCrowded, 300);
    frames.push_back(MillisecondsOnce([&] { street.walker.Frame(); }));
  }
  Figure("crowd_frame", Percentile(frames, 50), "ms");
  Figure("crowd_frame_p99", Percentile(frames, 99), "ms");

  UnitManager<HumanBotUnit>& people = street.watch.pools.Npc;
  HumanBotUnit* somebody = street.watch.pedestrians.Pedestrians().back()->GetConcreteUnit();
  const engine::Vec3 place = somebody->Position();
  Figure("npc_respawn", engine::test::Milliseconds([&] {
           people.Release(somebody);
           somebody = &people.PoolPrefab(somebody->Template(), place, {});
         }),
         "ms");
}

// Both are called once more between the frames, to time them alone.
ENGINE_BENCH(traffic_step) {
  FullStreet street(20, {410, 0.15f, -450});  // downtown, with streets on all sides
  std::vector<double> steps, thoughts;
  for (int i = 0; i < 500; ++i) {
    street.walker.Frame();
    const double toTwenty = 20.0 / double(street.watch.riders.Riders().size());
    thoughts.push_back(toTwenty * MillisecondsOnce([&] { street.watch.riders.UpdateFrame(); }));
    int gliding = 0;
    double time = MillisecondsOnce([&] {
      for (const auto& rider : street.watch.riders.Riders()) {
        vehicles::VehicleSimulationController& simulation = *rider->CarUnit()->Simulation();
        gliding += simulation.Mode() == vehicles::VehicleSimulationMode::Traffic;
        simulation.FixedStep(0.02f);
      }
    });
    if (gliding < 5) throw engine::InvalidOperation("Hardly a car is in traffic.");
    steps.push_back(time * 20 / gliding);
  }
  // The mean: a car looks around in every fifth step only.
  Figure("traffic_step", std::reduce(steps.begin(), steps.end()) / double(steps.size()), "ms");
  Figure("driver_brains_frame", Percentile(thoughts, 50), "ms");
}

// Three minutes of wrecking whatever drives past, in one street and before his eyes.
ENGINE_BENCH(wrecked_street) {
  engine::test::GameRun game([](engine::EngineOptions& options) { options.draws = true; });
  engine::TheRenderer().skipsFrames = true;
  game::test::Walker walker(game);
  game::test::StreetWatch watch(walker);
  walker.PutAt({410, 0.15f, -450}, 0);
  walker.Player().SetImmortal(true);
  game.Seconds(20);
  int wrecked = 0;
  for (int round = 0; round < 60; ++round) {
    game.Seconds(3);
    const engine::Vec3 feet = walker.Feet();
    CarUnit* nearest = nullptr;
    for (const auto& rider : watch.riders.Riders()) {
      CarUnit* car = rider->CarUnit();
      if (!car || car->IsDead() || !rider->HasBrainControl()) continue;
      if (!nearest ||
          engine::Vec3::Distance(car->Position(), feet) < engine::Vec3::Distance(nearest->Position(), feet))
        nearest = car;
    }
    if (nearest) nearest->Damage()->DoDamage(1000000, nullptr, false), ++wrecked;
  }
  if (wrecked < 30) throw engine::InvalidOperation("Hardly a car has come by.");

  engine::TheRenderer().skipsFrames = false;
  engine::test::FillNoPixels();
  std::vector<double> calls, frames;
  for (int turn = 0; turn < 8; ++turn) {
    walker.PutAt(walker.Feet(), float(turn) * 45);
    game.Seconds(0.2);
    for (int i = 0; i < 20; ++i) {
      frames.push_back(MillisecondsOnce([&] { walker.Frame(); }));
      calls.push_back(engine::TheRenderer().GetStatistics().drawCalls);
    }
  }
  Figure("wrecked_street_calls", std::ranges::max(calls), "calls");
  Figure("wrecked_street_frame", Percentile(frames, 50), "ms");
  Figure("wrecked_street_cars", double(watch.pools.Car.Spawned().size()), "cars");
  Figure("wrecked_street_wrecks", double(std::ranges::count_if(watch.pools.Car.Spawned(), &CarUnit::IsDead)),
         "wrecks");
}

}  // namespace
}  // namespace npc
