#include "game/testing/job_shift.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/renderer.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/world/city/city.h"

namespace game::test {

JobShift::JobShift(engine::test::GameRun& run)
    : run(run),
      walker(run),
      driver(run, walker),
      game(*scene::GamePlayHandler::Instance),
      jobs(*game.MiniGameMachine) {
  game.EventMachine->OnOrderComplete.Add(&jobs, [this](const auto& order) { completed = order; });
  if (run.engine.Options().draws) engine::TheRenderer().isCovered = true;
  run.Seconds(4);  // the jobs start among the last
}

bool JobShift::Take(const std::string& unit) {
  for (const world::Place* rank : walker.City().FindAll(world::PlaceKind::ParkedVehicles)) {
    if (!unit.starts_with("units/" + rank->what) || Vec3::Distance(rank->position, walker.Feet()) > 400)
      continue;
    walker.PutAt(rank->position - engine::Quat::Yaw(rank->yaw).Right() * 3, 0);
    run.Seconds(2);
    for (npc::CarUnit* car : game.Find<npc::SpawnManager>()->Car.Spawned()) {
      if (car->Template()->Key() != unit || Vec3::Distance(car->Position(), rank->position) > 15) continue;
      driver.PutBeside(*car->Transform());
      return driver.GetIn(*car->Transform());
    }
  }
  return false;
}

bool JobShift::DriveTo(Vec3 goal, const std::function<bool()>& done, float kmh) {
  auto search = walker.City().FindRoadPath(driver.Position(), goal, {.tags = 1u << world::kRoadTag});
  run.WaitFor("a route", [&] { return search.IsDone(); });
  constexpr size_t kLongestRoute = 30;  // points, about 400 m
  std::vector<Vec3> road(search.Result().begin(), search.Result().end());
  if (road.size() > kLongestRoute) road.erase(road.begin(), road.end() - kLongestRoute);
  if (road.size() > 1) StartOn(road[0], road[1]);
  std::vector<Vec2> route;
  for (Vec3 point : road) {
    if (Vec3::Distance(point, goal) < 14) break;
    route.push_back({point.x, point.z});
  }
  if (!route.empty() && !driver.Follow(route, kmh, 180) && !done()) return false;
  if (!done()) driver.Follow({{goal.x, goal.z}}, 20, 15, 6);
  driver.Stop(3);
  driver.LetGo();
  for (int i = 0; i < 100 && !done(); ++i) run.Seconds(0.1);
  return done();
}

// The driver knows no three-point turn: left to himself he would swing through the gardens.
void JobShift::StartOn(Vec3 from, Vec3 to) {
  engine::Node& car = *game.PlayerHandler->GetCurrentVehicle()->GetVehicleGo();
  Vec3 way(to.x - from.x, 0, to.z - from.z);
  bool isNear = Vec3::Distance(from, car.Position()) < 30;
  if (isNear && Vec3::Dot(car.Forward(), way) > 0) return;
  car.SetRotation(engine::Quat::LookRotation(way));
  Appear(from);
}

void JobShift::Appear(Vec3 ground) {
  engine::Node& car = *game.PlayerHandler->GetCurrentVehicle()->GetVehicleGo();
  for (int i = 0; i < 2; ++i) {  // the ground is there only the second time
    car.SetPosition(ground + Vec3::Up() * 0.7f);
    car.Require<engine::RigidBody>().SetVelocity({});
    run.Seconds(0.3);
  }
}

int JobShift::Money() const { return game.InventoryMachine->GetMoneyAmount(); }

}  // namespace game::test
