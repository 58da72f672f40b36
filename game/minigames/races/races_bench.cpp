// What a race costs: its share of a frame, and the two pieces of thinking that opponents do again and again.

#include "engine/content/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/bench.h"
#include "game/minigames/races/ai/race_air_obstacle_avoidance.h"
#include "game/minigames/races/ai/race_car_driver_brain.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/racer.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace minigames {
namespace {

using engine::Vec3;
using engine::test::Figure;
using engine::test::Milliseconds;

// Traffic differs from minute to minute by more than a race costs.
struct EmptyCity {
  struct QuietGame : engine::test::GameRun {
    QuietGame() { game::test::KeepStreetsEmpty(), game::test::KeepStoryAway(); }
  };
  QuietGame game;
  game::test::Walker walker{game};
  game::test::Racer racer{game, walker};
};

ENGINE_BENCH(race_frame) {
  constexpr int kFrames = 15;  // in which each opponent plans once
  EmptyCity city;
  auto frame = [&] { return Milliseconds([&] { city.game.engine.Frames(kFrames); }) / kFrames; };
  city.racer.UnlockTracks();
  city.racer.WalkIn();
  city.racer.Start(2, "units/marlin");
  city.game.Seconds(8);
  const double racing = frame();
  const auto standings = city.racer.Session().GetStandings();
  if (standings.size() != 6 || standings[0].PassedGates < 1 || standings[4].FinishedPosition > 0)
    throw engine::InvalidOperation("No six cars were racing.");
  city.racer.Leave();
  city.game.Seconds(2);
  Figure("race_frame", racing - frame(), "ms");
}

// The longest kind of plan: right after a gate, when nothing of the last one can be used again.
ENGINE_BENCH(race_replan) {
  EmptyCity city;
  const auto& track = *engine::TheContent().Find<RaceCarTrackData>("races/campus_loop");
  city.walker.PutAt(track.racerStarts[0].Position + Vec3(8, 0.3f, 60), 0);
  city.game.Seconds(2);
  engine::Node& car = city.racer.driver.Park("units/marlin", track.racerStarts[0].Position, 0);
  const RacesCarDriverConfig& config = *track.carDriverConfigs.front();
  RaceProgress progress(track);
  const auto brain = std::make_shared<RaceCarDriverBrain>(
      config.CarDriverSettings, *scene::GamePlayHandler::Instance->Find<npc::PathHandler>(), progress,
      config.CarDriving);
  brain->EnterVehicle(&car.Require<vehicles::IEnterableVehicle>());
  const double time = Milliseconds([&] { brain->StartRace(); });
  brain->UpdateFrame(0.02f);
  if (!(brain->GetVehicleInput()->GetAcceleration() > 0))
    throw engine::InvalidOperation("He has found no way.");
  Figure("race_replan", time, "ms");
}

// Above a crossing downtown, once towards each of the blocks round it.
ENGINE_BENCH(air_avoidance) {
  const Vec3 crossing(400, 30, -600);
  EmptyCity city;
  city.walker.PutAt(crossing.Flat() + Vec3(10, 0.3f, 10), 0);
  city.game.Seconds(2);
  auto& body = city.racer.driver.Park("units/dragonfly", crossing, 180).Require<engine::RigidBody>();
  const RaceAirAvoidanceSettings settings;
  RaceAirObstacleAvoidance avoidance(body, settings, [](Vec3 point) { return point; });
  double slowest = 0;
  for (float yaw : {45.0f, 135.0f, 225.0f, 315.0f}) {
    const Vec3 target = crossing + engine::Quat::Yaw(yaw).Forward() * 35;
    Vec3 aim;
    const double time = Milliseconds([&] {
      float speed = 26;
      avoidance.Reset();
      aim = avoidance.GetTarget(speed, target, INFINITY, 0.02f);
    });
    if (aim != target) slowest = std::max(slowest, time);
  }
  if (slowest == 0) throw engine::InvalidOperation("No tower was in the way.");
  Figure("air_avoidance", slowest, "ms");
}

}  // namespace
}  // namespace minigames
