// Pictures of the jobs and their vehicles:  job_pictures FOLDER [taxi|ambulance|hunter|kitchen|collector|cars]

#include <cstdio>

#include "engine/render/renderer.h"
#include "game/minigames/jobs/ambulance/ambulance_patients_handler.h"
#include "game/minigames/jobs/hunter/prisoners_handler.h"
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/jobs/cook.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/city/city.h"

namespace {

using engine::Vec3;
using game::test::JobShift;
using Shot = std::function<void(const char* name)>;

Vec3 GoalOf(const minigames::OrderPtr& order) { return order->Destination.Transform->Position(); }

// On the road before a place at the kerb, looking at it.
void StopShortOf(JobShift& shift, Vec3 goal, float metres) {
  const world::Street* street = nullptr;
  Vec3 across;
  for (float yaw = 0; yaw < 360 && !street; yaw += 90) {
    across = engine::Quat::Yaw(yaw).Forward() * 5;
    Vec3 lane = goal + across;
    street = shift.walker.City().StreetAt({lane.x, lane.z});
    if (street && street->alongX != (std::fabs(across.z) > 1)) street = nullptr;
    if (street && std::fabs((street->alongX ? lane.z : lane.x) - street->line) > street->halfWidth)
      street = nullptr;
  }
  Vec3 along = Vec3::Cross(Vec3::Up(), across.Normalized());
  shift.walker.Player().GetCurrentVehicle()->GetVehicleGo()->SetRotation(engine::Quat::LookRotation(along));
  shift.Appear(goal + across - along * metres);
}

void Taxi(JobShift& shift, const Shot& shot) {
  shift.game.MasteringHandler->IncrementXp(core::MiniGameType::Taxi, 200);
  shift.Take("units/taxi");
  shift.run.WaitForElement("OrderCard");
  shift.run.Seconds(0.6);
  shot("taxi_order");
  shift.Appear(GoalOf(shift.jobs.TaxiState.Order()));
  shift.run.WaitForElement("Continue");
  shift.run.Seconds(0.6);
  shot("rewards");
  shift.run.Tap("Continue");
  auto& passengers = shift.game.Find<minigames::TaxiPassengersHandler>()->Passengers();
  shift.run.WaitFor("a passenger", [&] { return passengers.size() > 1; });
  StopShortOf(shift, passengers.back()->GetPosition(), 11);
  shift.run.Seconds(2);
  shot("taxi_passenger");
}

void Ambulance(JobShift& shift, const Shot& shot) {
  shift.Take("units/ambulance");
  shift.run.WaitForElement("AcceptCall");
  shift.run.Seconds(2);
  shot("ambulance_call");
  shift.run.Tap("AcceptCall");
  StopShortOf(shift, GoalOf(shift.jobs.AmbulanceState.Order()->PickingOrder), -3);
  auto patient = shift.game.Find<minigames::AmbulancePatientsHandler>()->Patients().back();
  shift.run.WaitFor("the patient's hop", [&] { return patient->GetState() == npc::PatientState::Boarded; });
  shift.run.Seconds(0.5);
  shot("ambulance_boarding");
}

void Hunter(JobShift& shift, const Shot& shot) {
  shift.Take("units/police_car");
  shift.run.Tap("AcceptCall");
  shift.Appear(GoalOf(shift.jobs.HunterState.Order()->Order));
  shift.run.Seconds(6);
  shot("hunter_zone");
}

void Collector(JobShift& shift, const Shot& shot) {
  shift.jobs.TryEnterCollectorState();
  shift.run.Seconds(3);
  shot("collector_title");
  shift.run.Seconds(3);
  shot("collector_run");
  shift.jobs.CollectorCollect({.Delta = 37});
  shift.run.Tap("LeaveCollector");
  shift.run.Seconds(1.5);
  shot("collector_summary");
}

void Kitchen(JobShift& shift, const Shot& shot) {
  game::test::Cook cook(shift.run);
  auto look = [&](Vec3 from, Vec3 at, const char* name) {
    cook.PutAt(from, 90);
    cook.AimAt(at);
    shot(name);
  };
  look({101, 0, -55}, {112, 3, -50}, "kitchen_street");
  look({112.8f, 0, -50.5f}, {116, 1.5f, -50}, "kitchen_entry");
  cook.PutAtTheDoor();
  cook.BeginWork();
  look({118, 0, -53}, {123, 1.3f, -48.5f}, "kitchen_order");
  look({124.5f, 0, -46.5f}, {118, 1.5f, -52}, "kitchen_room");
  cook.AwaitOrder();
  cook.AimAt({125.2f, 1.2f, -50});
  shift.run.Seconds(4);
  shot("kitchen_ingredients");
  cook.Assemble();
  cook.AimAt({121.2f, 1.1f, -50});
  shot("kitchen_pizza");
  cook.PutIntoOven();
  shift.run.Seconds(6);
  shot("kitchen_oven");
  cook.TakeOutAt(0.96f);
  cook.Pack();
  cook.AimAt({118.9f, 1.4f, -44.6f});
  shot("kitchen_box");
  cook.Serve();
  shift.run.Tap("Continue");
  cook.WalkOut();
  shift.run.Seconds(3);
  shot("kitchen_outside");
}

void Cars(JobShift& shift, const Shot& shot) {
  const char* rows[][4] = {{"taxi", "taxi_estate", "taxi_limousine", "taxi_sport"},
                           {"ambulance", "ambulance_van", "ambulance_off_roader", "ambulance_rapid"},
                           {"police_car", "police_cruiser", "police_off_roader", "police_interceptor"}};
  for (float z = -70; auto& row : rows) {
    shift.walker.PutAt({100, 0, z - 9}, 0);
    for (float x = 94.6f; const char* unit : row) {
      shift.driver.Park(std::string("units/") + unit, {x, 0, z}, 35);
      x += 3.6f;
    }
    shift.run.Seconds(2);
    shot(row[1]);
    z -= 40;
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::puts("job_pictures FOLDER [taxi|ambulance|hunter|kitchen|collector|cars]"), 2;
  const std::pair<std::string, void (*)(JobShift&, const Shot&)> sets[] = {
      {"taxi", Taxi},       {"ambulance", Ambulance}, {"hunter", Hunter},
      {"kitchen", Kitchen}, {"collector", Collector}, {"cars", Cars}};
  for (auto& [name, take] : sets) {
    if (count > 2 && name != arguments[2]) continue;
    engine::test::GameRun run([](engine::EngineOptions& options) {
      options.draws = true, options.width = 960, options.height = 540;
    });
    game::test::KeepStreetsEmpty();
    engine::TheRenderer().skipsFrames = true;
    JobShift shift(run);
    take(shift, [&](const char* picture) {
      engine::TheRenderer().SavePicture(std::string(arguments[1]) + "/" + picture + ".png");
      run.engine.Frames(1);
    });
  }
}
