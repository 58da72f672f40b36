/*
 * Gives a test somebody who walks, finds a vehicle and drives through the city on a job. Walker
 * and driver share one run, and the constructor listens for completed orders. Take and
 * GetIntoNearest put him at the wheel, which FollowLine needs: it reads the navigator's line,
 * turns the car towards it, drives for a few seconds and reads it again, until the caller's
 * condition holds. Appear goes round all this and sets the vehicle's pose directly.
 */
#include "game/testing/jobs/job_shift.h"

#include "engine/math/measures.h"
#include "engine/physics/rigid_body.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/minigames/rewards/mini_game_handler.h"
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
  run.Seconds(4);  // the jobs start among the last
}

bool JobShift::Take(const std::string& unit) {
  for (const world::Place* rank : walker.City().FindAll(world::PlaceKind::ParkedVehicles)) {
    // The rank's kind is only a prefix: a rank of "marlin" would also pass for
    // "units/marlin_police". The whole key is therefore compared again on each car below.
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

bool JobShift::WalkTo(const std::string& place) {
  Vec3 goal = walker.City().Find(place).position;
  auto search = walker.City().FindRoadPath(walker.Feet(), goal, {.tags = 1u << world::kPavementTag});
  run.WaitFor("a way", [&] { return search.IsDone(); });
  // Stops at the first point he can't reach. Once he is within 8 of the goal, the points still
  // left pass without a step.
  return std::ranges::all_of(search.Result(), [&](Vec3 point) {
    return Vec3::Distance(walker.Feet(), goal) < 8 || walker.WalkTo(OnMap(point), 30, 2);
  });
}

bool JobShift::GetIntoNearest(const std::string& unit) {
  npc::CarUnit* nearest = nullptr;
  // Also the limit of the search: a car 30 or more away is never chosen.
  float least = 30;
  for (npc::CarUnit* car : game.Find<npc::SpawnManager>()->Car.Spawned()) {
    float distance = Vec3::Distance(car->Position(), walker.Feet());
    if (car->Template()->Key() == unit && distance < least) nearest = car, least = distance;
  }
  if (!nearest) return false;
  // Round its nose or tail, to the driver's side.
  engine::Node& car = *nearest->Transform();
  // In the car's own space z points to its nose and x to its right. Standing at x 1.5, z -4, he
  // goes to (2, -3.2) and then (-2, -3.2), round the tail, instead of walking against the body.
  // Whether he got there shows only in GetIn.
  float end = car.ToLocal(walker.Feet()).z > 0 ? 3.2f : -3.2f;
  if (car.ToLocal(walker.Feet()).x > 0) walker.WalkTo(OnMap(car.ToWorld({2, 0, end})), 10, 0.5f);
  walker.WalkTo(OnMap(car.ToWorld({-2, 0, end})), 10, 0.5f);
  return driver.GetIn(car);
}

// In its right lane, from a little ahead of him until short of its end.
static std::vector<Vec2> RouteAlong(const std::vector<Vec3>& line, Vec3 from, Vec3 goal) {
  constexpr float kAhead = 7, kLastLeg = 14, kLane = 1.5f;  // metres
  std::vector<Vec2> route;
  for (size_t i = 1; i < line.size() && Vec3::Distance(line[i], goal) > kLastLeg; ++i) {
    // Near points are dropped only until the route has begun, so a line that later bends back past
    // him stays whole.
    if (route.empty() && Vec3::Distance(line[i], from) < kAhead) continue;
    // Up crossed with the heading gives the right-hand side: driving along +z it is +x, so a point
    // at x 10 moves to 11.5.
    Vec3 right = Vec3::Cross(Vec3::Up(), (line[i] - line[i - 1]).Normalized());
    route.push_back(OnMap(line[i] + right * kLane));
  }
  return route;
}

bool JobShift::FollowLine(const std::function<bool()>& done, float kmh) {
  constexpr double kGlance = 4;  // seconds from one look at the line to the next
  auto& line = *scene::GameObjects::GetSceneObject<map::NavigationLineRenderer>();
  for (int glances = 0; glances < 100 && driver.Vehicle(); ++glances) {
    auto knowsWay = [&] { return done() || (line.ActiveTarget() && !line.Path().empty()); };
    // Without a line he waits standing, for up to 30 seconds, rather than rolling on blindly.
    if (!knowsWay()) driver.Stop(3), run.engine.RunUntil(knowsWay, 30);
    if (done() || !line.ActiveTarget()) break;
    Vec3 goal = line.ActiveTarget()->Position();
    std::vector<Vec2> route = RouteAlong(line.Path(), driver.Position(), goal);
    TurnTowards(route.empty() ? OnMap(goal) : route.front());
    // A stretch that isn't finished sends him back for a fresh look, since the line may have
    // changed meanwhile.
    if (!route.empty() && !driver.Follow(route, kmh, kGlance)) continue;
    if (!done() && !driver.Follow({OnMap(goal)}, 20, kGlance, 5)) continue;
    driver.Stop(3);
    // At the goal the condition may need a moment to come true; if it doesn't, the loop goes on
    // with whatever target is active then.
    run.engine.RunUntil(done, 8);
  }
  if (!game.MiniGameHandler->IsRewardsScreenOpened()) driver.Stop(3);  // they cover his pedals
  return done();
}

// To and fro within the street; in one swing he would go through the gardens.
void JobShift::TurnTowards(Vec2 point) {
  constexpr float kLeg = 2.5f;  // metres
  auto off = [&] {
    Vec2 way = point - OnMap(driver.Position());
    return engine::DeltaAngle(driver.Yaw(), YawOf(way));
  };
  auto facesIt = [&] { return std::fabs(off()) < 70; };
  for (int leg = 0; leg < 8 && !facesIt(); ++leg) {
    // Beyond 120 degrees he turns to the negative side whatever the sign: straight behind him the
    // angle flips between 180 and -180, and the side would flip with it. Even legs go forwards,
    // odd ones back.
    float side = std::fabs(off()) > 120 || off() < 0 ? -1 : 1, way = leg % 2 ? -1 : 1;
    Vec3 from = driver.Position();
    run.engine.RunUntil(
        [&] {
          // The wheel is turned over when he backs, so that the nose keeps swinging the same way:
          // side 1 steers 1 on the gas and -1 in reverse.
          driver.Steer(side * way);
          driver.Pedal(driver.Speed() * way > 15 ? nullptr : way > 0 ? "Gas" : "Reverse");
          return facesIt() || Vec3::Distance(from, driver.Position()) > kLeg * (leg ? 1 : 2.5f);
        },
        3);
  }
}

void JobShift::Appear(Vec3 ground) {
  engine::Node& car = *game.PlayerHandler->GetCurrentVehicle()->GetVehicleGo();
  auto& body = car.Require<engine::RigidBody>();
  engine::Quat level = engine::Quat::Yaw(driver.Yaw());
  for (int i = 0; i < 2; ++i) {  // the ground is there only the second time
    // Only the yaw is kept, so a tilted car is set level; its speed and spin are cleared, or it
    // would go on moving from the new place.
    car.SetPose(ground + Vec3::Up() * 0.7f, level);
    body.SetVelocity({});
    body.SetAngularVelocity({});
    run.Seconds(0.3);
  }
}

int JobShift::Money() const { return game.InventoryMachine->GetMoneyAmount(); }

}  // namespace game::test
