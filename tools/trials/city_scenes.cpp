// Plays the scenes of a living city by touches, and says of each whether it was as it should be:
//
//   city_scenes [SCENE|all [SEED [FOLDER]]]     pictures go to FOLDER
//
// SCENE is street, drive, blows, car, boat, gang, fright or strangers. "hour" and "island" are drives of an hour, and
// no part of "all".

#include <fmt/core.h>

#include <cstdlib>
#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/render/renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/info/npc_info_view.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/stun/stun_stars_view.h"
#include "game/npc/traffic/boat_traffic_handler.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/world/city/city.h"

namespace {

using engine::Node;
using engine::Vec2;
using engine::Vec3;
using npc::HumanBotUnit;

constexpr float kLane = 2.5f;  // m from the middle of a street

float Now() { return engine::TheClock().Time(); }
Vec2 Level(Vec3 point) { return {point.x, point.z}; }
scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }

// Calls its work in every frame for as long as it lives, whoever turns the frames.
class EachFrame {
 public:
  explicit EachFrame(std::function<void()> work) : _routine(Game().StartCoroutine(Repeat(std::move(work)))) {}
  ~EachFrame() { Game().StopCoroutine(_routine); }

 private:
  static engine::Routine Repeat(std::function<void()> work) {
    for (;; work()) co_yield engine::Wait::Frame();
  }
  engine::RoutineHandle _routine;
};

// An armed player whom the police leave alone.
struct Stage : engine::Tracked {
  Stage(uint64_t seed, std::string folder)
      : pictures(std::move(folder)), run([&](engine::EngineOptions& options) {
          options.seed = seed;
          if (!pictures.empty()) options.draws = true, options.width = 960, options.height = 540;
        }) {
    Game().Machine->SetPoliceEnabled(false);
    engine::TheRenderer().skipsFrames = true;
  }

  void Check(bool holds, const std::string& what) {
    fmt::print("  {} {}\n", holds ? "ok    " : "MISSED", what);
    std::fflush(stdout);
    missed += !holds;
  }
  void Picture(const std::string& name) {
    if (pictures.empty()) return;
    player.Frame();
    engine::TheRenderer().SavePicture(pictures + "/" + name + ".png");
    player.Frame();
  }
  bool Within(double seconds, const std::function<bool()>& holds) {
    return run.engine.RunUntil(holds, seconds);
  }
  // Round whatever is in the way.
  bool WalkTo(Vec3 goal, float reach = 1) {
    npc::PathHandler::Path way;
    if (!Game().Find<npc::PathHandler>()->IsReachableByPedestrian(player.Feet(), goal, way, 6)) return false;
    for (size_t i = 0; i + 1 < way.size(); ++i) player.WalkTo(Level(way[i]), 30, 0.5f);
    return player.WalkTo(Level(way.back()), 60, reach);
  }
  bool IsInSight(Vec3 feet, Vec3 from) const {
    engine::Hit hit;
    return !engine::ThePhysics().Linecast(from + Vec3::Up() * 1.5f, feet + Vec3::Up() * 1.5f,
                                          core::TagsLayers::GetEyeContactObstaclesLayers(), &hit);
  }
  // The nearest one whom he sees and who is on his feet.
  HumanBotUnit& APedestrian() {
    HumanBotUnit* found = nullptr;
    run.WaitFor(
        "a pedestrian",
        [&] {
          float least = 15;
          for (const auto& pedestrian : watch.pedestrians.Pedestrians()) {
            HumanBotUnit& one = *pedestrian->GetConcreteUnit();
            const float distance = FlatDistance(one.Position(), player.Feet());
            const bool isCalm = one.CanMove() && !one.IsControlledByEffect() && !one.Brain()->IsFleeing();
            if (isCalm && distance < least && IsInSight(one.Position(), player.Feet()))
              least = distance, found = &one;
          }
          return found != nullptr;
        },
        200);
    return *found;
  }
  // He runs up to within `reach` and uses what he holds.
  bool Attack(HumanBotUnit& victim, float reach, const std::function<bool()>& isDone) {
    for (const float end = Now() + 60; Now() < end && !isDone();) {
      if (FlatDistance(victim.Position(), player.Feet()) > reach) {
        player.WalkTo(Level(victim.Position()), 0.2, reach * 0.7f);
      } else {
        player.AimAt(victim.Head()->Position() - Vec3::Up() * 0.3f, 0.2);
        player.Fire();
      }
    }
    player.LetGo();
    return isDone();
  }

  const std::string pictures;
  int missed = 0;
  engine::test::GameRun run;
  const bool isArmed = (game::test::SavedGame::Armed().Store(), true);
  game::test::WithoutStory withoutStory;
  game::test::Shooter player{run};
  game::test::Driver driver{run, player};
  game::test::StreetWatch watch{player};
};

int StarsOver(const HumanBotUnit& unit) {
  return int(
      std::ranges::count_if(scene::GameObjects::GetSceneObjects<npc::StunStarsView>(), [&](auto* stars) {
        return stars->GetNode().IsActive() &&
               Vec3::Distance(stars->GetNode().Position(), unit.Head()->Position()) < 1;
      }));
}

// --- the scenes ---

void Street(Stage& s) {
  game::test::StreetWatch& watch = s.watch;
  watch.For(s.run, 60);
  const size_t people = watch.pedestrians.Pedestrians().size(), cars = watch.riders.Riders().size();
  s.Check(people >= 15 && cars >= 6, fmt::format("after a minute: {} pedestrians, {} cars", people, cars));
  watch.peopleNearby.clear(), watch.carsNearby.clear();
  watch.For(s.run, 120);
  s.Check(watch.peopleNearby.size() >= 5 && watch.carsNearby.size() >= 5,
          fmt::format("in two more: {} people and {} cars came within 30 m", watch.peopleNearby.size(),
                      watch.carsNearby.size()));
  s.Check(watch.peopleInWalls == 0, fmt::format("{} frames of somebody in a house", watch.peopleInWalls));

  if (s.pictures.empty()) return;
  s.player.AimAt({-10, 1.5f, 0});
  auto isAhead = [&](const auto& role) { return FlatDistance(role->GetPosition(), {-34, 0, 4}) < 11; };
  for (auto [name, time] : {std::pair{"street_day", 0.15f}, {"street_night", 0.75f}}) {
    Game().DayNightCycleHandler->SetDayPercent(time);
    s.run.Seconds(8);
    s.Within(150, [&] {
      return std::ranges::any_of(watch.riders.Riders(), isAhead) &&
             std::ranges::any_of(watch.pedestrians.Pedestrians(), isAhead);
    });
    s.Picture(name);
  }
}

std::map<std::string, int> NodesByRoot() {
  std::map<std::string, int> counts;
  for (auto& scene : engine::Scenes::Current().All()) {
    for (auto& root : scene->Roots()) root->Visit([&](const Node&) { return ++counts[root->name]; });
  }
  return counts;
}

template <class Unit>
std::string Census(const npc::UnitManager<Unit>& pool) {
  std::set<const core::UnitSettings*> kinds;
  for (const Unit* unit : pool.Spawned()) kinds.insert(unit->Template());
  return fmt::format("{} ({} out, of {} kinds)", pool.All().size(), pool.Spawned().size(), kinds.size());
}

// The same round again and again, so that the same houses stand whenever the nodes are counted.
void DriveRounds(Stage& s, const std::vector<Vec2>& round, float minutes) {
  Node& car = s.driver.Park("units/marlin", {-48, 0, -kLane}, 90);
  car.GetComponent<scene::IDamage>()->SetImmortal(true);  // he gives way to nobody
  s.player.Player().SetImmortal(true);
  s.driver.PutBeside(car);
  if (!s.driver.GetIn(car)) return s.Check(false, s.driver.Where());
  std::vector<size_t> parked;  // in each frame
  size_t mostParked = 0;
  Vec3 fullest;
  EachFrame looking([&] {
    s.watch.Look();
    const auto cars = std::ranges::count_if(s.watch.pools.Car.Spawned(), [](npc::CarUnit* unit) {
      return unit->Vehicle()->GetVehicleType() == vehicles::VehicleType::Car;
    });
    parked.push_back(size_t(cars) - s.watch.riders.Riders().size());
    if (parked.back() > mostParked) mostParked = parked.back(), fullest = s.driver.Position();
  });
  std::vector<std::map<std::string, int>> counts;
  std::vector<int> totals;
  for (const float start = Now(); Now() - start < minutes * 60;) {
    if (!s.driver.Follow(round, 45, 900)) return s.Check(false, s.driver.Where());
    totals.push_back(0);
    for (auto& [name, count] : counts.emplace_back(NodesByRoot())) totals.back() += count;
    const npc::SpawnManager& pools = s.watch.pools;
    fmt::print("         {:4.0f} s: {} nodes; people {}, drivers {}, cars {}\n", Now() - start, totals.back(),
               Census(pools.Npc), Census(pools.Actor), Census(pools.Car));
    std::fflush(stdout);
  }
  const game::test::StreetWatch& watch = s.watch;
  s.Check(watch.mostPedestrians <= 25 + 2 && watch.mostRiders <= 10,
          fmt::format("at most {} pedestrians (drivers on foot too) and {} cars in traffic",
                      watch.mostPedestrians, watch.mostRiders));
  std::ranges::sort(parked);
  s.Check(mostParked <= 25 + 2,
          fmt::format("{} parked cars as a rule, over {} for a tenth of the time, {} at ({:.0f}, {:.0f})",
                      parked[parked.size() / 2], parked[parked.size() * 9 / 10], mostParked, fullest.x,
                      fullest.z));
  s.Check(watch.longestStanding <= 30, fmt::format("a car stood for {:.0f} s at most, at ({:.0f}, {:.0f})",
                                                   watch.longestStanding, watch.stoodAt.x, watch.stoodAt.z));
  const size_t half = (totals.size() - 1) / 2;
  const int grown = totals.back() - totals[half];
  s.Check(grown * 50 < totals.back(), fmt::format("{:+} nodes in the second half", grown));
  for (auto& [name, count] : counts.back()) {
    if (count - counts[half][name] > 30)
      fmt::print("         {:+} in {}\n", count - counts[half][name], name);
  }
}

// From the home exit eastwards, and then always to the right.
std::vector<Vec2> RoundTo(float east, float south) {
  return {{east - kLane, -kLane},
          {east - kLane, south + kLane},
          {-100 + kLane, south + kLane},
          {-100 + kLane, -kLane}};
}
void Drive(Stage& s) { DriveRounds(s, RoundTo(200, -200), 10); }
void DriveForAnHour(Stage& s) { DriveRounds(s, RoundTo(200, -200), 60); }
void DriveRoundTheIsland(Stage& s) { DriveRounds(s, RoundTo(600, -1000), 60); }

// Nothing stands in a car's way up to a little beyond the goal, nor where he who walks there will be by then.
bool IsFreeRun(Vec3 from, Vec3 goal) {
  return std::ranges::none_of(std::array{-12.0f, 0.0f, 12.0f}, [&](float walked) {
    const Vec3 way = (goal + Vec3::Forward() * walked - from).Flat();
    return engine::ThePhysics().SphereCast(from.Flat() + Vec3::Up() * 1.6f, 1.3f, way.Normalized(),
                                           way.Length() + 10,
                                           engine::LayerMask(core::TagsLayers::WorldLayers));
  });
}

void Blows(Stage& s) {
  int defeats = 0;
  s.run.Seconds(30);
  s.player.Pick("items/fists");
  HumanBotUnit& first = s.APedestrian();
  s.Attack(first, 1.4f, [&] { return first.Damage()->GetHealth() < 100; });
  const Vec3 punched = first.Position();
  s.Check(s.Within(
              12, [&] { return first.Brain()->IsFleeing() && FlatDistance(first.Position(), punched) > 20; }),
          fmt::format("a pedestrian is punched and flees {:.0f} m", FlatDistance(first.Position(), punched)));

  s.player.Pick("items/rifle");
  HumanBotUnit& second = s.APedestrian();
  s.Check(s.Attack(second, 14, [&] { return second.IsControlledByEffect(); }), "another is defeated");
  const float fell = Now();
  s.WalkTo(second.Position(), 3.5f);
  s.player.AimAt(second.Head()->Position());
  s.Within(5, [&] { return Now() - fell > 5; });
  s.Check(StarsOver(second) == 1 && second.Head()->Position().y - second.Position().y < 1.1f,
          "he sits under stars");
  s.Picture("stars");
  const Vec3 sat = second.Position();
  s.Within(20, [&] { return !second.IsControlledByEffect(); });
  const float lasted = Now() - fell;
  s.Check(std::fabs(lasted - 13) < 1 && s.Within(5, [&] { return FlatDistance(second.Position(), sat) > 2; }),
          fmt::format("he walks on after {:.1f} s", lasted));

  // One who walks along the promenade, where there is room for a run-up.
  s.WalkTo({-115, 0, -40});
  Node& car = s.driver.Park("units/pico", s.player.Feet() + Vec3(0, 0, 4), 0);
  s.run.Seconds(0.5);
  if (!s.driver.GetIn(car)) return s.Check(false, s.driver.Where());
  HumanBotUnit* ahead = nullptr;
  s.run.WaitFor(
      "a third",
      [&] {
        for (const auto& pedestrian : s.watch.pedestrians.Pedestrians()) {
          const Vec3 at = pedestrian->GetPosition();
          if (at.x < -109.5f && at.z - car.Position().z > 45 && IsFreeRun(car.Position(), at))
            ahead = pedestrian->GetConcreteUnit();
        }
        return ahead != nullptr;
      },
      300);
  HumanBotUnit& third = *ahead;
  Game().EventMachine->OnNpcDied.Add(&s, [&](bool byPlayer, core::UnitSettings*, const Vec3& place) {
    defeats += byPlayer && FlatDistance(place, third.Position()) < 1;
  });
  for (const float end = Now() + 15;
       Now() < end && FlatDistance(third.Position(), s.driver.Position()) > 3;) {
    const Vec3 way = third.Position() - s.driver.Position();
    const float off = engine::DeltaAngle(s.driver.Yaw(), std::atan2(way.x, way.z) * engine::kRadToDeg);
    s.driver.Steer(engine::Clamp(off / 15, -1.0f, 1.0f));
    s.driver.Pedal(s.driver.Speed() < 50 ? "Gas" : nullptr);
    s.player.Frame();
  }
  const Vec3 stood = third.Position();
  const float before = s.driver.Speed();
  s.driver.Steer(0);
  s.driver.Pedal(nullptr);
  s.run.Seconds(0.6);
  const float after = s.driver.Speed();
  s.Picture("thrown");
  s.driver.Stop();
  s.run.Seconds(3);
  s.Check(before > 45 && after > 0.7f * before && FlatDistance(third.Position(), stood) >= 5 && defeats == 1,
          fmt::format("a third is hit at {:.0f} km/h and flies {:.0f} m; the car keeps {:.0f} %; {} defeat",
                      before, FlatDistance(third.Position(), stood), 100 * after / before, defeats));
  Game().EventMachine->OnNpcDied.Clear();
}

// Takes the rider's vehicle; null when that did not come off, or nobody was thrown out.
HumanBotUnit* Take(Stage& s, npc::StreetRider& rider) {
  npc::CarUnit& car = *rider.CarUnit();
  const std::string clothes = rider.ActorUnit()->Template()->Key();
  if (!s.driver.GetIn(*car.Transform(), 6)) return nullptr;
  HumanBotUnit* found = nullptr;
  s.Within(2, [&] {
    for (HumanBotUnit* one : s.watch.pools.Npc.Spawned()) {
      const bool isNew = one->Lifetime() < 1 && FlatDistance(one->Position(), car.Position()) < 6;
      if (isNew && one->Template()->Key() + "_actor" == clothes) found = one;
    }
    return found != nullptr;
  });
  return found;
}

void CarTheft(Stage& s) {
  // He steps into the lane and waits for a car to stop before him.
  s.player.WalkTo({-50, 2.5f});
  HumanBotUnit* driver = nullptr;
  for (int tries = 0; tries < 5 && !s.driver.Vehicle(); ++tries) {
    std::shared_ptr<npc::StreetRider> stopped;
    s.run.WaitFor(
        "a car that stops",
        [&] {
          for (const auto& rider : s.watch.riders.Riders()) {
            const bool isNear =
                rider->HasBrainControl() && FlatDistance(rider->GetPosition(), s.player.Feet()) < 12;
            if (isNear && std::fabs(rider->CarUnit()->Vehicle()->GetSpeed()) < 2) stopped = rider;
          }
          return stopped != nullptr;
        },
        200);
    driver = Take(s, *stopped);
    if (!s.driver.Vehicle()) s.player.WalkTo({-50, 2.5f});
  }
  s.Check(driver && s.Within(10, [&] { return FlatDistance(driver->Position(), s.driver.Position()) > 15; }),
          "a car is taken, and its driver runs off in the same clothes");
}

void BoatTheft(Stage& s) {
  // Nobody swims as fast as a boat: its engine fails 80 m off the beach, and he is put beside it.
  constexpr float kBeach = -165;
  s.player.PutAt({-238, 1.2f, -50}, 270);
  std::shared_ptr<npc::StreetRider> passing;
  s.run.WaitFor(
      "a boat off the beach",
      [&] {
        for (const auto& rider : Game().Find<npc::BoatTrafficHandler>()->Riders()) {
          const Vec3 at = rider->GetPosition();
          if (std::fabs(kBeach - at.x - 85) < 5 && std::fabs(at.z) < 190) passing = rider;
        }
        return passing != nullptr;
      },
      900);
  Node& boat = *passing->CarUnit()->Transform();
  passing->CarUnit()->Vehicle()->GetController<vehicles::BoatController>()->settings.engine.acceleration = 0;
  s.Within(8, [&] { return boat.Require<engine::RigidBody>().SetVelocity({}), false; });
  s.driver.PutBeside(boat);
  engine::Ref skipper = Take(s, *passing);
  const float taken = Now();
  s.Check(skipper && s.Within(6, [&] { return skipper->IsSwimming(); }),
          fmt::format("a boat is taken {:.0f} m off the beach, and its skipper goes overboard",
                      kBeach - boat.Position().x));
  if (!skipper) return;
  if (!s.pictures.empty()) {
    s.driver.GetOut();
    s.Within(15, [&] { return Now() - taken > 15; });
    s.player.PutAt({skipper->Position().x + 4, 1, skipper->Position().z + 3}, 200);
    s.player.AimAt(skipper->Position() + Vec3(1, 0, 0), 0.3);
    s.Picture("swimmer");
  }
  s.Within(120 - (Now() - taken),
           [&] { return !skipper->IsSpawned() || (!skipper->IsSwimming() && skipper->IsAgentReady()); });
  // The pier's landing is as good as the sand; a rock in the sea is not.
  npc::PathHandler::Path inland;
  const Vec3 promenade{-115, 0, -40};
  Game().Find<npc::PathHandler>()->IsReachableByPedestrian(skipper->Position(), promenade, inland, 1);
  s.Check(skipper->IsSpawned() && !skipper->IsSwimming() && !inland.empty() &&
              FlatDistance(inland.back(), promenade) < 3,
          fmt::format("he {} after {:.0f} s at ({:.0f}, {:.0f})",
                      skipper->IsSpawned() ? "stands ashore" : "is gone", Now() - taken,
                      skipper->Position().x, skipper->Position().z));
}

void Gang(Stage& s) {
  const Vec3 yard = s.player.City().Find("gang_yard").position, away{-55, 0, -10};
  auto members = [&] {
    std::vector<HumanBotUnit*> all = s.watch.pools.Npc.Spawned();
    std::erase_if(
        all, [&](auto* one) { return !one->Brain()->faction || FlatDistance(one->Position(), yard) > 60; });
    return all;
  };
  auto goTo = [&](Vec3 goal) {
    for (Vec3 stop : {Vec3(-10, 0, -10), Vec3(90, 0, -10), Vec3(110, 0, -110)}) {
      if (FlatDistance(stop, goal) < FlatDistance(s.player.Feet(), goal) && goal == yard) s.WalkTo(stop);
    }
  };
  goTo(yard);
  const std::vector<HumanBotUnit*> gang = members();
  s.Check(gang.size() == 4, fmt::format("{} gangsters hang round the yard", gang.size()));
  if (gang.empty()) return;

  float warned = 0, attacked = 0;
  int health = s.player.Player().GetHealth(), hits = 0, throughWalls = 0;
  std::map<HumanBotUnit*, float> lastSaw;
  EachFrame looking([&] {
    for (HumanBotUnit* one : gang) {
      if (!warned && one->Brain()->IsWarning()) warned = Now();
      if (!attacked && one->Brain()->IsFighting()) attacked = Now();
      if (!one->IsDead() && s.IsInSight(one->Position(), s.player.Feet())) lastSaw[one] = Now();
    }
    if (std::exchange(health, s.player.Player().GetHealth()) <= health) return;
    ++hits;
    constexpr float kFlight = 0.7f;  // s of a shot
    throughWalls += std::ranges::none_of(gang, [&](auto* one) { return Now() - lastSaw[one] < kFlight; });
    s.player.Player().SetHealthPercent(1);
    health = s.player.Player().GetHealth();
  });
  const Vec3 street = s.player.Feet();
  s.WalkTo(yard, 9);
  s.player.AimAt(yard + Vec3::Up());
  s.Within(5, [&] { return warned > 0 && Now() - warned > 0.8f; });
  s.Picture("gang_warns");
  s.Within(12, [&] { return hits > 0; });
  s.Check(warned > 0 && attacked - warned > 2.9f && hits > 0,
          fmt::format("they warn for {:.1f} s, then attack", attacked - warned));
  s.Picture("gang_attacks");

  // The nearest place on his way out that is hidden from the yard.
  npc::PathHandler::Path way;
  Game().Find<npc::PathHandler>()->IsReachableByPedestrian(s.player.Feet(), street, way, 6);
  Vec3 corner = street;
  for (size_t i = way.size() - 1; i > 0; --i) {
    for (float t = 1; t > 0; t -= 0.1f) {
      const Vec3 point = Vec3::Lerp(way[i - 1], way[i], t);
      if (FlatDistance(point, yard) > 28 && !s.IsInSight(point, yard)) corner = point;
    }
  }
  s.WalkTo(corner);
  const bool followed = s.Within(15, [&] {
    return std::ranges::any_of(gang,
                               [&](auto* one) { return FlatDistance(one->Position(), s.player.Feet()) < 3; });
  });
  s.Check(!s.IsInSight(corner, yard) && followed,
          fmt::format("they follow him round a corner, {:.0f} m from the yard", FlatDistance(corner, yard)));

  s.player.Pick("items/rifle");
  int underStars = 0;
  for (HumanBotUnit* one : gang) {
    s.Attack(*one, 5, [&] { return one->IsDead(); });
    s.run.Seconds(1.5);
    underStars += one->IsDead() && StarsOver(*one) > 0;
  }
  s.Check(throughWalls == 0, fmt::format("{} of {} hits came through a wall", throughWalls, hits));
  s.Check(underStars == 4, fmt::format("{} dead lie under stars", underStars));
  s.player.AimAt(gang.back()->Head()->Position());
  s.Picture("gang_dead");

  s.WalkTo({90, 0, -10}), s.WalkTo(away);
  const float gone = FlatDistance(s.player.Feet(), yard);
  s.run.Seconds(120);
  goTo(yard);
  const auto back = std::ranges::count_if(members(), [](auto* one) { return !one->IsDead(); });
  s.Check(gone >= 200 && back == 4, fmt::format("when he returns from {:.0f} m, {} are back", gone, back));
}

// He stands among them and shoots over their heads.
void Fright(Stage& s) {
  struct Scared {
    HumanBotUnit* unit;
    float stood = 0, standing = 0, nearest = 1e9f, before = 0;
    bool ran = false;
  };
  s.player.Player().SetImmortal(true);
  for (auto& [name, spot, look] : {std::tuple{"beach", Vec3(-134, 0, 52), Vec3(-146, 0, 66)},
                                   {"park", Vec3(8, 0, -38), Vec3(-7, 0, -44)},
                                   {"downtown", Vec3(402, 0, -344), Vec3(412, 0, -352)}}) {
    s.player.PutAt(spot, 0);
    s.player.Pick("items/fists");  // a gun fires by itself at whomever the sights pass
    s.run.Seconds(40);
    s.player.AimAt(look + Vec3::Up() * 4);
    s.player.Pick("items/smg");
    s.run.Seconds(3);  // he reloads it
    const int rounds = s.player.Rounds();
    std::vector<Scared> all;
    for (HumanBotUnit* one : s.watch.pools.Npc.Spawned()) {
      const float distance = FlatDistance(one->Position(), s.player.Feet());
      if (one->Brain()->isAtLiberty && distance < 30 && !one->IsControlledByEffect())
        all.push_back({.unit = one, .before = distance});
    }
    s.Picture(fmt::format("fright {} 0", name));
    const Vec3 shooter = s.player.Feet();
    EachFrame looking([&] {
      for (Scared& one : all) {
        if (!one.unit->IsSpawned() || !one.unit->Brain()->IsFleeing()) continue;
        one.ran = true;
        one.nearest = std::min(one.nearest, FlatDistance(one.unit->Position(), shooter));
        const bool isStanding = one.unit->Agent()->Velocity().Length() < 0.5f && !one.unit->IsKnockedDown();
        one.standing = isStanding ? one.standing + engine::TheClock().DeltaTime() : 0;
        one.stood = std::max(one.stood, one.standing);
      }
    });
    s.player.Fire(1);
    s.Check(s.player.Rounds() < rounds, fmt::format("{}: he shoots", name));
    float since = 1;
    for (float time : {1.2f, 2.5f, 5.0f, 9.0f, 18.0f}) {
      s.run.Seconds(time - std::exchange(since, time));
      s.Picture(fmt::format("fright {} {}", name, time));
    }
    const auto ran = std::ranges::count_if(all, &Scared::ran);
    s.Check(all.size() >= 3 && size_t(ran) == all.size(), fmt::format("{} of {} run", ran, all.size()));
    const auto met = std::ranges::count_if(
        all, [](const Scared& one) { return one.ran && one.nearest < std::min(one.before - 1, 2.0f); });
    const auto stuck = std::ranges::count_if(all, [](const Scared& one) { return one.stood > 1; });
    s.Check(met == 0, fmt::format("{} run into him", met));
    s.Check(stuck == 0, fmt::format("{} run in place", stuck));
  }
}

void SwitchStrangers(Stage& s) {
  for (const char* button : {"Pause", "GameTab", "Bots/Next", "Close"}) s.run.Tap(button), s.run.Seconds(0.5);
}

void Strangers(Stage& s) {
  npc::NpcProactiveHandler& handler = *Game().NpcProactiveHandler;
  s.WalkTo({50, 0, -50});  // the park
  s.player.AimAt({0, 1.5f, -50});
  s.player.Pick("items/fists");
  if (!Game().ProviderContainer->SettingsProvider->GetBotsState()) SwitchStrangers(s);
  const float start = Now();

  std::map<std::string, int> begun;
  std::map<const npc::Proactive*, std::string> doing;
  std::map<const npc::Proactive*, bool> wasUp;
  float firstAttack = 0;
  int mostAttackers = 0, hops = 0, dropped = 0, lost = 0;
  EachFrame looking([&] {
    int attackers = 0;
    for (size_t i = 0; i < handler.Units().size(); ++i) {
      const npc::Proactive* one = handler.Units()[i];
      const engine::BehaviorTask* action = handler.GetBehaviorTree(i)->Root().RunningLeaf();
      const std::string name = action ? action->Name() : "";
      if (std::exchange(doing[one], name) != name && action) ++begun[name];
      attackers += one->GetTarget() == s.player.Player().GetAttacker();
      const float height = one->GetPosition().y - s.player.City().GroundHeight(Level(one->GetPosition()));
      const bool isUp = !one->GetUnit()->IsKnockedDown() && !one->IsOnNavMesh() && height > 1;
      hops += !std::exchange(wasUp[one], isUp) && isUp;
    }
    if (attackers > 0 && !firstAttack) firstAttack = Now() - start;
    mostAttackers = std::max(mostAttackers, attackers);
    if (s.player.Player().GetHealth() > 50) return;
    ++lost;
    s.player.Player().SetHealthPercent(1);
  });

  s.Within(20, [&] { return handler.Units().size() == 6; });
  const auto named = std::ranges::count_if(handler.Units(), [](auto* one) {
    return one->GetTransform()->template GetFirstBelow<npc::NpcInfoView>();
  });
  s.Check(named == 6, fmt::format("{} named people have come", named));
  std::set<std::string> pictured;
  for (float nextCoins = Now() + 100; Now() - start < 600; s.run.Seconds(0.5)) {
    if (Now() > nextCoins) {
      Game().CoinsHandler->SpawnCoinsWithExplosion(s.player.Feet() + Vec3(-16, 1, 0), {5, 5, 5, 5});
      dropped += 4, nextCoins += 200;
    }
    for (const npc::Proactive* one : handler.Units()) {
      const bool isNear = one->Distance(s.player.Feet()) < 9 && !doing[one].empty();
      if (s.pictures.empty() || !isNear || !pictured.insert(doing[one]).second) continue;
      const std::string name = "strangers " + doing[one];
      s.player.AimAt(one->GetPosition() + Vec3::Up() * 1.3f, 0.8);
      s.Picture(name);
      break;
    }
  }
  for (auto& [name, count] : begun) fmt::print("         {} x {}\n", count, name);
  const int left = int(Game().CoinsHandler->GetCoins().size());
  s.Check(begun["Idle"] && begun["Follow Player"] && begun["Curious"] && hops > 0,
          fmt::format("they idle, follow and stare, and hop {} times", hops));
  s.Check(begun["Treasure Hunt"] && left < dropped,
          fmt::format("{} coins were dropped, {} lie there", dropped, left));
  s.Check(begun["Attack Player"] && begun["Attack Npc"] && begun["Attack Vehicle"],
          fmt::format("they fight him, others and cars; he was down to half {} times", lost));
  s.Check(firstAttack >= 60 && mostAttackers == 1,
          fmt::format("the first attack came after {:.0f} s, with {} at once at most", firstAttack,
                      mostAttackers));

  // All six in a row, for the picture.
  float side = -4.5f;
  s.player.AimAt(s.player.Feet() + Vec3(-9, 1.5f, 0));
  for (npc::Proactive* one : handler.Units()) {
    one->GetUnit()->Teleport(s.player.Feet() + Vec3(-5.5f, 0, side), engine::Quat::Yaw(90));
    one->Idle();
    side += 1.8f;
  }
  s.run.Seconds(0.4);
  s.Picture("strangers");
  SwitchStrangers(s);
  const bool isAnybodyLeft =
      std::ranges::any_of(s.watch.pools.Npc.Spawned(), &HumanBotUnit::HasSkinConfiguration);
  s.Check(handler.Units().empty() && !isAnybodyLeft, "the switch in the settings removes them all");
}

}  // namespace

int main(int count, char** words) {
  const std::pair<std::string, void (*)(Stage&)> scenes[] = {
      {"street", Street},       {"drive", Drive},
      {"blows", Blows},         {"car", CarTheft},
      {"boat", BoatTheft},      {"gang", Gang},
      {"fright", Fright},       {"strangers", Strangers},
      {"hour", DriveForAnHour}, {"island", DriveRoundTheIsland}};
  const std::string wanted = count > 1 ? words[1] : "all";
  engine::log::SetConsoleLevel(engine::log::Level::Warning);
  int missed = 0;
  for (auto& [name, play] : scenes) {
    if (wanted == "all" ? name == "hour" || name == "island" : wanted != name) continue;
    fmt::print("{}\n", name);
    int complaints = 0;
    engine::log::Listener log([&](auto level, auto) { complaints += level >= engine::log::Level::Warning; });
    Stage stage(count > 2 ? uint64_t(std::atoi(words[2])) : 1, count > 3 ? words[3] : "");
    try {
      play(stage);
    } catch (const std::exception& error) {
      stage.Check(false, error.what());
    }
    stage.Check(complaints == 0, fmt::format("{} warnings and errors in the log", complaints));
    missed += stage.missed;
  }
  return missed > 0;
}
