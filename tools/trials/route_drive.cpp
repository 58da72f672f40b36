// Lets a driver who knows nothing but the line on the ground drive from home to a place:
//
//   route_drive [--traffic] [X Z]     the far end of the main island unless told otherwise, on empty streets
//
// At the first crossing he turns the wrong way, and the line has five seconds to find him again.

#include <fmt/core.h>

#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/node.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/mini_map_module.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/driver.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kSpeed = 45, kLeg = 40;  // km/h; metres
constexpr int kMostLegs = 150;

// The next piece of the line, a point every few metres.
std::vector<Vec2> NextLeg(const std::vector<Vec3>& line, Vec3 from) {
  std::vector<Vec2> leg;
  float length = 0;
  for (Vec3 point : line) {
    float step = Vec3::Distance(from, point);
    if (step < 8) continue;
    leg.push_back({point.x, point.z});
    from = point;
    if ((length += step) > kLeg) break;
  }
  return leg;
}

// Rides along: counts the traffic, and times how long he is left without a line near him.
struct Passenger : engine::Component {
  Passenger(game::test::Walker& walker, map::NavigationLineRenderer& line) : street(walker), line(line) {}
  void OnUpdate() override {
    constexpr float kAstray = 30;  // m
    street.Look();
    auto isNear = [&](Vec3 point) { return Vec3::Distance(point, GetNode().Position()) < kAstray; };
    const bool isLeft = line.ActiveTarget() && std::ranges::none_of(line.Path(), isNear);
    astray = isLeft ? astray + engine::TheClock().DeltaTime() : 0;
    longestAstray = std::max(longestAstray, astray);
  }
  game::test::StreetWatch street;
  map::NavigationLineRenderer& line;
  float astray = 0, longestAstray = 0;  // s
};

}  // namespace

int main(int count, char** arguments) {
  const bool hasTraffic = count > 1 && arguments[1] == std::string("--traffic");
  if (hasTraffic) --count, ++arguments;
  Vec3 goal = count == 3 ? Vec3(float(std::atof(arguments[1])), 0, float(std::atof(arguments[2])))
                         : Vec3(900, 0, -1130);
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  engine::test::GameRun game;
  game::test::WithoutStory withoutStory;  // its first goal would take the line
  if (!hasTraffic) game::test::KeepStreetsEmpty();
  game::test::Walker walker(game);
  game::test::Driver driver(game, walker);
  engine::Node& car = driver.Park("units/pico", {-48, 0, -3}, 90);
  driver.PutBeside(car);
  if (!driver.GetIn(car)) return fmt::print("{}\n", driver.Where()), 1;

  scene::GamePlayHandler::Instance->MiniMapModule->SetGpsDestination(goal);
  auto& line = *scene::GameObjects::GetSceneObject<map::NavigationLineRenderer>();
  game.Seconds(1);
  auto* damage = car.GetComponent<scene::IDamage>();
  const Passenger& passenger = car.AddComponent<Passenger>(walker, line);
  driver.Follow({{0, -3}, {2.5f, 60}}, kSpeed);
  driver.Stop();
  game.engine.RunUntil([&] { return passenger.astray == 0; }, 15);
  fmt::print("After the wrong turn he was {:.1f} s without a line.\n", passenger.longestAstray);
  float driven = 0;
  for (int i = 0; i < kMostLegs && line.ActiveTarget() && driver.Vehicle(); ++i) {
    Vec3 before = driver.Position();
    std::vector<Vec2> leg = NextLeg(line.Path(), before);
    if (leg.empty()) leg = {{goal.x, goal.z}};
    if (!driver.Follow(leg, kSpeed, 20)) fmt::print("held up: {}\n", driver.Where());
    driven += Vec3::Distance(before, driver.Position());
    if (i % 10 == 9) fmt::print("... {:.0f} m\n", driven), std::fflush(stdout);
  }
  bool hasArrived = !line.ActiveTarget() && (driver.Position() - goal).Flat().Length() < 50;
  fmt::print("{} after {:.0f} m: {}\n", hasArrived ? "Arrived" : "Gave up", driven, driver.Where());
  fmt::print("He met {} cars and {} people, and has {} of {} health left in his car.\n",
             passenger.street.carsNearby.size(), passenger.street.peopleNearby.size(), damage->GetHealth(),
             damage->GetMaxHealth());
  return !hasArrived || passenger.longestAstray > 5;
}
