/*
 * Empties the streets for a test, or samples the people and cars in them. KeepStreetsEmpty changes
 * loaded settings, so it must come before the spawners use them. StreetWatch reads the live
 * handlers: every Look adds one sample to the public counts, and _trips carries what it must
 * remember of a car from one sample to the next.
 */
#include "game/testing/street_watch.h"

#include "engine/content/content.h"
#include "game/core/base/tags_layers.h"
#include "game/core/time/worker_settings.h"
#include "game/minigames/races/meetings/races_meetings_config.h"
#include "game/npc/proactive/npc_service_data.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/boats_manager_data.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace game::test {
namespace {

constexpr float kMoved = 2;           // m after which a car no longer stands
constexpr float kAnotherCrash = 3;    // s after the last
constexpr float kPullingAway = 3;     // s in which a new car lands and finds its lane
constexpr float kBodyRadius = 0.05f;  // m

template <class T>
T& Find() {
  // Dereferenced unchecked, so the gameplay handler and its parts must exist before a StreetWatch
  // is made.
  return *scene::GamePlayHandler::Instance->Find<T>();
}

// Units come back from their pools, so the time of the spawn tells one life from the next.
template <class Unit>
std::pair<int, float> LifeOf(const Unit& unit) {
  // Time less lifetime wavers a little from frame to frame, so it is rounded to whole seconds. The
  // small shift keeps a spawn at 12.5 s from falling now to 12, now to 13.
  return {unit.ID(), std::round(engine::TheClock().Time() - unit.Lifetime() + 0.005f)};
}

bool IsInWall(Vec3 feet) {
  auto houses = engine::LayerMask(core::TagsLayers::MaskOf({"ImportantBuildings", "SecondaryBuildings"}));
  // A tiny ball 1 m above the feet: brushing a wall does not count, only having the middle of the
  // body in it.
  return !engine::ThePhysics().OverlapSphere(feet + Vec3::Up(), kBodyRadius, houses).empty();
}

}  // namespace

void KeepStreetsEmpty() {
  for (const char* worker : {"workers/pedestrians", "workers/riders", "workers/static_spawner"}) {
    engine::TheContent().Find<core::WorkerSettings>(worker)->enabled = false;
  }
  engine::TheContent().Find<npc::NpcServiceData>("settings/npc")->spawnCounts.clear();
  engine::TheContent().Find<npc::BoatsManagerData>("settings/boats")->traffic.spawn = false;
  auto& meetings = *engine::TheContent().Find<minigames::RacesMeetingsConfig>("races/meetings");
  meetings.Npcs.clear();
  meetings.Vehicles.clear();
}

StreetWatch::StreetWatch(Walker& walker)
    : pools(Find<npc::SpawnManager>()),
      pedestrians(Find<npc::PedestriansHandler>()),
      riders(Find<npc::RidersHandler>()),
      _walker(walker) {}

void StreetWatch::For(engine::test::GameRun& game, double seconds) {
  // The condition is never met, so the run lasts its full time.
  game.engine.RunUntil([this] { return Look(), false; }, seconds);
}

void StreetWatch::Look() {
  const Vec3 player = _walker.Player().GetMovingTransform()->Position();
  const float now = engine::TheClock().Time();
  mostPedestrians = std::max(mostPedestrians, pedestrians.Pedestrians().size());
  mostRiders = std::max(mostRiders, riders.Riders().size());
  // Cars without a rider: 12 spawned and 9 riders make 3 parked.
  mostParked = std::max(mostParked, pools.Car.Spawned().size() - riders.Riders().size());

  for (const auto& pedestrian : pedestrians.Pedestrians()) {
    const npc::HumanBotUnit& unit = *pedestrian->GetConcreteUnit();
    if (Vec3::Distance(unit.Position(), player) < kNearby) peopleNearby.insert(LifeOf(unit));
    peopleInWalls += !unit.IsKnockedDown() && IsInWall(unit.Position());
  }
  for (const auto& rider : riders.Riders()) {
    if (!rider->HasBrainControl()) continue;
    const npc::CarUnit& car = *rider->CarUnit();
    if (Vec3::Distance(car.Position(), player) < kNearby) carsNearby.insert(LifeOf(car));
    if (car.Lifetime() > kPullingAway) {
      ++_driven;
      _gliding += car.Simulation()->Mode() == vehicles::VehicleSimulationMode::Traffic;
    }

    // An existing trip is kept. A new one takes now as its last impact, so that a crash from the
    // car's earlier life in the pool is not counted.
    Trip& trip = _trips.try_emplace(LifeOf(car), Trip{car.Position(), now, now}).first->second;
    if (Vec3::Distance(trip.place, car.Position()) > kMoved) trip.place = car.Position(), trip.since = now;
    if (now - trip.since > longestStanding) longestStanding = now - trip.since, stoodAt = trip.place;
    float impact = car.Simulation()->LastImpactTime();
    // The last impact is renewed even when it does not count, so a long scrape is one crash: after
    // one at 5 s, impacts at 10, 11 and 13.5 s add just one.
    if (impact > trip.lastImpact) crashes += impact - std::exchange(trip.lastImpact, impact) > kAnotherCrash;
  }
}

}  // namespace game::test
