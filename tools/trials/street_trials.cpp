// How well drivers of their own get round Sunset Beach:
//   street_trials laps [SEED]       one drives three laps of its rim at 80 km/h
//   street_trials traffic [SEED]    twenty drive through it for five minutes
//   street_trials called [SEED]     ten drive for five minutes, past a car that the player has called
//   street_trials stand [SEED]      he stands in their lanes for five minutes, and counts the bumps
//   street_trials ram [SEED]        he rams ten of them at 40 km/h, from the side and from behind
//   street_trials pass [SEED]       he runs into ten of them from behind, holds the throttle and steers past
//   street_trials people [SEED]     he runs people over, and tells how long the car carries them along
//   street_trials hits [SEED]       what each vehicle costs a passer-by and the player, by its speed

#include <fmt/core.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/math/measures.h"
#include "engine/physics/rigid_body.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config_provider.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/player_damage.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/hit_trial.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace {

using engine::Vec3;
using engine::test::GameRun;

// The right-hand lane, clockwise, with points as far apart as those of the roads.
std::vector<Vec3> Rim() {
  // The sides are 395 and 295 m long. Cut into whole pieces, 395 / 12.5 gives 31 of about 12.7 m
  // and 295 / 12.5 gives 23 of about 12.8 m, so the round has 108 points.
  constexpr Vec3 kCorners[] = {
      {-97.5f, 0, -197.5f}, {-97.5f, 0, 197.5f}, {197.5f, 0, 197.5f}, {197.5f, 0, -197.5f}};
  std::vector<Vec3> points;
  for (int side = 0; side < 4; ++side) {
    const Vec3 from = kCorners[side], to = kCorners[(side + 1) % 4];
    const int pieces = int(Vec3::Distance(from, to) / 12.5f);
    // Begins at 1, because the start of a side is the end of the one before it. So each corner
    // comes once, and the last point is the first corner, which closes the round.
    for (int i = 1; i <= pieces; ++i) points.push_back(Vec3::Lerp(from, to, float(i) / float(pieces)));
  }
  return points;
}

void Laps(GameRun& run) {
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  // Parked 12.5 m past the first corner and facing along the first side, so that the lap begins in
  // the lane.
  engine::Node& car = game::test::Driver(run, walker).Park("units/marlin", {-97.5f, 0, -185}, 0);
  auto& settings = *engine::TheContent().Find<vehicles::DriverSettings>("drivers/police");
  // Set before the brain is made from these settings.
  settings.maxSpeed = 80;
  auto brain = std::make_shared<vehicles::CarDriverBrain>(&settings);
  brain->EnterVehicle(&car.Require<vehicles::IEnterableVehicle>());
  brain->SetWaypoints(Rim(), true, false);
  int resets = 0, laps = 0;
  // Counts how often the brain asks for its vehicle to be reset, which a smooth drive shouldn't
  // need.
  brain->Input.ResetVehicle.Add([&] { ++resets; });
  float top = 0;
  const float start = engine::TheClock().Time();
  run.engine.RunUntil(
      [&] {
        // A lap is over when the index falls within one update, as it does from the last of the
        // 108 points back to the first. It therefore has to be read before the brain moves on.
        const auto before = brain->Waypointer.Index();
        // No unit owns this brain, so it is updated by hand, once a frame with the length of a
        // frame.
        brain->UpdateFrame(engine::test::TestEngine::kFrame);
        laps += brain->Waypointer.Index() < before;
        top = std::max(top, brain->GetVehicle()->GetSpeed());
        // The ground is solid only near the player.
        if (Vec3::Distance(walker.Feet(), car.Position()) > 120) walker.PutAt(car.ToWorld({7, 0, -6}), 0);
        // If the car is too slow or stuck, 400 seconds end the trial, and the report then shows
        // fewer than three laps.
        return laps == 3;
      },
      400);
  fmt::print("at ({:.0f}, {:.0f}): ", car.Position().x, car.Position().z);
  fmt::print("{} laps in {:.0f} s, top {:.0f} km/h, {} resets, {:.0f} % health\n", laps,
             engine::TheClock().Time() - start, top, resets,
             car.Require<scene::IDamage>().GetHealthPercent() * 100);
}

void WatchForFiveMinutes(GameRun& run, game::test::Walker& walker) {
  game::test::StreetWatch watch(walker);
  constexpr int kSeconds = 300;
  size_t carSeconds = 0;
  // The ids of those who lie on the ground now. Somebody who stays down for several seconds is
  // counted once, and again only if he has been seen on his feet in between. Looked at once a
  // second, a fall and recovery within that second goes unseen.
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
    // Adds up the cars seen at the end of each second; divided by the 300 seconds it gives the
    // average. Twenty cars all the time would make 6000, and so 20.0.
    carSeconds += watch.riders.Riders().size();
  }
  fmt::print(
      "{:.1f} cars on average, {:.1f} % gliding, {} crashes, stood {:.0f} s at ({:.0f}, {:.0f}), {} people "
      "felled\n",
      double(carSeconds) / kSeconds, watch.GlidingShare() * 100, watch.crashes, watch.longestStanding,
      watch.stoodAt.x, watch.stoodAt.z, felled);
}

void Traffic(GameRun& run) {
  game::test::Walker walker(run);
  walker.PutAt({50, 0.15f, -30}, 45);  // in the park, so that they don't all meet at one crossing
  // A reference into the game's own configuration, so the changes below hold for the running game
  // and not for a copy.
  core::SpawnSettings& spawning = core::ConfigProvider::Config->SpawnConfig.vehicles;
  spawning.totalSpawnLimit = 20;
  spawning.minSpawnCount = spawning.maxSpawnCount = 5;  // or they would go as fast as they come
  spawning.playerMaxHoldingTime = 0.5f;
  spawning.minSpawnDelay = spawning.maxSpawnDelay = 0.3f;
  // The streets get half a minute to fill under the new limits before anything is counted.
  run.Seconds(30);
  WatchForFiveMinutes(run, walker);
}

void Called(GameRun& run) {
  game::test::Walker walker(run);
  walker.PutAt({-50, 0.15f, 10}, 90);  // it stands at the kerb before him
  run.Seconds(1);
  // The car comes as a task. Its result is read only after the wait below has seen the task done.
  auto coming = scene::GamePlayHandler::Instance->ManualSpawnerController->TrySpawnVehicle(
      engine::TheContent().Find<core::UnitSettings>("units/marlin"));
  run.WaitFor("the car", [&] { return coming.IsDone(); });
  npc::CarUnit& car = *coming.Result();
  // Remembered before the five minutes begin. Only the flat distance from here is told, so sinking
  // on its springs doesn't count as being pushed.
  const Vec3 place = car.Position();
  WatchForFiveMinutes(run, walker);
  fmt::print("the called car was pushed {:.1f} m and has {:.0f} % health\n",
             engine::FlatDistance(place, car.Position()), car.Damage()->GetHealthPercent() * 100);
}

void Stand(GameRun& run) {
  game::test::Walker walker(run);
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);
  game::test::StreetWatch watch(walker);
  auto& wounds = *scene::GameObjects::GetSceneObject<player::PlayerDamage>();
  int health = wounds.GetHealth(), lost = 0, bumps = 0;
  float pushed = 0;
  std::string nearest;  // car, as it was a moment before
  wounds.OnDamaged.Add([&] {
    // The old health less the new one, while the new one is kept for the next bump. Zero or less
    // means that nothing was lost, and no bump is counted.
    const int harm = std::exchange(health, wounds.GetHealth()) - wounds.GetHealth();
    if (harm <= 0) return;
    fmt::print("{:.1f} s: -{} at ({:.1f}, {:.1f}) by {}\n", engine::TheClock().Time(), harm, walker.Feet().x,
               walker.Feet().z, nearest);
    lost += harm, ++bumps;
  });
  for (int place = 0; place < 10; ++place) {
    // Runs from -180 to 153 in steps of 37. Even places lie in the lane at z = -2.5, odd ones in
    // the lane at x = -97.5: place 3 is at (-97.5, -69), place 4 at (-32, -2.5).
    const float along = -180.0f + 37 * float(place);  // near crossings and between them
    walker.PutAt(place % 2 ? Vec3{-97.5f, 0, along} : Vec3{along, 0, -2.5f}, 90);
    run.engine.RunUntil(
        [&] {
          // Cars 12 m away or more aren't considered. If none is nearer, the text keeps the last
          // car that was, so a bump is put down to the one that came closest most recently.
          float least = 12;
          for (const auto& rider : watch.riders.Riders()) {
            npc::CarUnit& car = *rider->CarUnit();
            const float distance = Vec3::Distance(car.Position(), walker.Feet());
            if (distance >= least) continue;
            least = distance;
            const std::string mode = engine::NameOf(car.Simulation()->Mode());
            nearest = fmt::format("{} at ({:.1f}, {:.1f}), {}, {:.1f} km/h", car.Template()->Key(),
                                  car.Position().x, car.Position().z, mode,
                                  car.Simulation()->CaptureMotion().Speed() * 3.6f);
          }
          // He is healed in each frame so that one bump can't end the trial, and the known health
          // is taken over at once, or the healing would spoil the next difference. Returning false
          // lets the full 30 seconds pass.
          walker.Player().SetHealthPercent(1), health = wounds.GetHealth();
          return false;
        },
        30);
    // This has to be the same spot as the one he was put at above. The distances of all ten places
    // are added up.
    pushed += engine::FlatDistance(walker.Feet(), place % 2 ? Vec3{-97.5f, 0, along} : Vec3{along, 0, -2.5f});
  }
  fmt::print("pushed {:.1f} m; {} health lost in {} bumps\n", pushed, lost, bumps);
}

// One that glides down the middle of a block, or else the last of a queue.
npc::CarUnit* FindVictim(const npc::RidersHandler& riders, Vec3 near, bool standing) {
  // Takes the first that fits, not the nearest, and nothing if none does; the callers ask again
  // until one turns up.
  for (const auto& rider : riders.Riders()) {
    npc::CarUnit& car = *rider->CarUnit();
    // Only cars that are still moved as traffic, have been there for six seconds and are within
    // 120 m.
    if (car.Simulation()->Mode() != vehicles::VehicleSimulationMode::Traffic || car.Lifetime() < 6 ||
        Vec3::Distance(car.Position(), near) > 120) {
      continue;
    }
    const Vec3 forward = car.Rotation().Forward();
    // How far the car is, along its own heading, from the nearest multiple of 100 m, between 0 and
    // 50. At 140 that is 40, which passes the test for more than 35 below; at 120 it is 20, which
    // doesn't.
    const float along = std::fabs(std::remainder(Vec3::Dot(car.Position(), forward), 100.0f));
    const float speed = car.Simulation()->CaptureMotion().Speed();
    // One axis has to carry nearly all of the heading, which allows less than one degree off a
    // straight street and rules out cars in a bend.
    const bool isStraight = std::max(std::fabs(forward.x), std::fabs(forward.z)) > 0.9999f;
    // The circle has its middle 5 m behind the car and a radius of 9 m, so it reaches 14 m back
    // but only 4 m ahead. A car waiting in front doesn't matter, one that follows does: that is
    // how the last of a queue is found.
    const bool isAlone = std::ranges::none_of(riders.Riders(), [&](const auto& other) {
      return other != rider && Vec3::Distance(other->GetPosition(), car.Position() - forward * 5) < 9;
    });
    // A standing one may be anywhere on a straight street; a moving one must do more than 5 m/s,
    // which is 18 km/h, and be in the middle of its block.
    if (isStraight && isAlone && (standing ? speed < 0.01f : speed > 5 && along > 35)) return &car;
  }
  return nullptr;
}

// Held there until its wheels have forgotten the old place, or they would throw it into the air.
constexpr float kSettling = 0.3f;  // s
// Pose and both velocities are set anew in each frame, and the false at the end keeps it going for
// the whole time. Afterwards the car stands still, so the caller has to give it its speed, and
// whatever it aims at has driven on for 0.3 s.
void PutAt(GameRun& run, engine::Node& car, Vec3 place, Vec3 heading) {
  auto& body = car.Require<engine::RigidBody>();
  run.engine.RunUntil(
      [&] {
        car.SetPose(place, engine::Quat::LookRotation(heading));
        return body.SetVelocity({}), body.SetAngularVelocity({}), false;
      },
      kSettling);
}

void Ram(GameRun& run) {
  // 40 km/h are 11.1 m/s, so the run-up covers about 2.8 m.
  constexpr float kSpeed = 40 / 3.6f, kRunUp = 0.25f;  // m/s, s
  game::test::Walker walker(run);
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);
  game::test::Driver driver(run, walker);
  game::test::StreetWatch watch(walker);
  engine::Node& own = driver.Park("units/marlin", {-48, 0, -2.5f}, 90);
  // The same car has to last for all ten rounds.
  own.Require<scene::IDamage>().SetImmortal(true);
  driver.PutBeside(own);
  if (!driver.GetIn(own)) return fmt::print("{}\n", driver.Where());
  engine::RigidBody& body = *driver.Vehicle()->GetRigidBody();
  for (int round = 0; round < 10; ++round) {
    // Even rounds hit a moving car from the side, odd ones a standing car from behind.
    const bool fromBehind = round % 2;
    PutAt(run, own, {80, 0.7f, -22}, Vec3::Forward());  // in the park
    npc::CarUnit* victim = nullptr;
    run.Seconds(5);
    // The pointer is both the result and the condition: while it is null the search goes on, for
    // at most ten minutes.
    run.WaitFor(
        "a car to ram", [&] { return victim = FindVictim(watch.riders, own.Position(), fromBehind); }, 600);
    const vehicles::VehicleMotionState motion = victim->Simulation()->CaptureMotion();
    // From the side he drives towards the victim's right and so meets its left flank; from behind
    // he drives the way it faces.
    const Vec3 way = (fromBehind ? motion.Rotation.Forward() : motion.Rotation.Right()).Flat().Normalized();
    // Where the victim will be when he arrives, if it keeps its speed: 0.3 s pass while his car is
    // held and 0.25 s in the run-up. At 10 m/s that is 5.5 m further on.
    const Vec3 meeting = motion.Position + motion.Velocity * (kSettling + kRunUp);
    // Set back by the run-up and by the distance that the middles of the two cars keep when they
    // touch: 3.1 + 2.8 = 5.9 m from the side, 4.4 + 2.8 = 7.2 m from behind.
    PutAt(run, own, meeting - way * ((fromBehind ? 4.4f : 3.1f) + kSpeed * kRunUp), way);
    driver.Pedal("Gas");
    // The speed is forced on the car only until 0.06 s before the meeting. From then on the
    // physics alone decides, or the push would be as strong as the code makes it and not as the
    // car does.
    run.engine.RunUntil([&] { return body.SetVelocity(way * kSpeed), false; }, kRunUp - 0.06f);
    auto glides = [&] { return victim->Simulation()->Mode() == vehicles::VehicleSimulationMode::Traffic; };
    const float start = engine::TheClock().Time();
    float pushed = 0;
    // The farthest that the victim gets from the meeting point in the direction of the blow within
    // 1.2 s. It can't fall below zero.
    run.engine.RunUntil(
        [&] { return pushed = std::max(pushed, Vec3::Dot(victim->Position() - meeting, way)), false; }, 1.2);
    driver.Stop();  // and he stays where he is
    driver.LetGo();
    // A victim that has been taken out of the game ends the wait as well as one that glides again;
    // otherwise a minute has to be enough.
    run.engine.RunUntil([&] { return glides() || !victim->IsSpawned(); }, 60);
    fmt::print("{} from {} at ({:.0f}, {:.0f}): pushed {:.1f} m, {} after {:.1f} s\n",
               victim->Template()->Key(), fromBehind ? "behind" : "the side", motion.Position.x,
               motion.Position.z, pushed,
               glides()              ? "back in traffic"
               : victim->IsSpawned() ? "NOT BACK"
                                     : "OUT OF SIGHT",
               engine::TheClock().Time() - start);
  }
}

void Pass(GameRun& run) {
  // How much faster than the victim he runs into it, and how far beside it he has to be to count
  // as past.
  constexpr float kFaster = 6, kWidth = 2;  // m/s, m
  game::test::Walker walker(run);
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);
  game::test::Driver driver(run, walker);
  game::test::StreetWatch watch(walker);
  engine::Node& own = driver.Park("units/pico", {-48, 0, -2.5f}, 90);
  own.Require<scene::IDamage>().SetImmortal(true);
  driver.PutBeside(own);
  if (!driver.GetIn(own)) return fmt::print("{}\n", driver.Where());
  engine::RigidBody& body = *driver.Vehicle()->GetRigidBody();
  float all = 0;
  for (int round = 0; round < 10; ++round) {
    PutAt(run, own, {80, 0.7f, -22}, Vec3::Forward());  // in the park
    npc::CarUnit* victim = nullptr;
    run.Seconds(5);
    run.WaitFor(
        "a car to pass", [&] { return victim = FindVictim(watch.riders, own.Position(), false); }, 600);
    const vehicles::VehicleMotionState motion = victim->Simulation()->CaptureMotion();
    // Which of the two sides this points to makes no difference, since only the size of the offset
    // is used.
    const Vec3 way = motion.Rotation.Forward().Flat().Normalized(), side = Vec3::Cross(Vec3::Up(), way);
    // Starts 6.5 m behind the place that the victim reaches while his own car is held.
    PutAt(run, own, motion.Position + motion.Velocity * kSettling - way * 6.5f, way);
    driver.Pedal("Gas");
    // Given once, unlike the forced speed in Ram, so that the collision can slow him down. At 6
    // m/s more than the victim he would gain 7.8 m in the next 1.3 s, more than the 6.5 m between
    // them, so they do meet.
    body.SetVelocity(motion.Velocity + way * kFaster);
    run.Seconds(1.3);  // he has hit it, and pushes
    const float start = engine::TheClock().Time();
    // Steers fully to one side in each frame that it is asked. He is free once he is more than 2 m
    // beside the victim, ahead of it, or more than 7 m away, as when the victim has driven off.
    auto isFree = [&] {
      driver.Steer(-1);
      const Vec3 off = victim->Position() - own.Position();
      return std::fabs(Vec3::Dot(off, side)) > kWidth || Vec3::Dot(off, way) < 0 || off.Length() > 7;
    };
    // Somebody who doesn't get free counts with the full 8 seconds, which raises the average.
    run.engine.RunUntil(isFree, 8);
    const float taken = engine::TheClock().Time() - start;
    all += taken;
    fmt::print("{} at {:.0f} km/h: free after {:.1f} s\n", victim->Template()->Key(),
               motion.Velocity.Length() * 3.6f, taken);
    driver.Stop();
    driver.LetGo();
  }
  // The divisor is the number of rounds above and has to change with it.
  fmt::print("{:.2f} s on average\n", all / 10);
}

// For how many seconds somebody seven metres ahead moves along with a car that drives into him and on.
float SecondsCarried(GameRun& run, engine::Node& car, npc::HumanBotUnit& one, float speed) {
  auto& body = car.Require<engine::RigidBody>();
  // The place, seen from the car, to which the head is compared. It moves on only when the head
  // has shifted by more than 0.6 m, and the time since then is how long he has been carried.
  Vec3 last;
  float since = 0, longest = 0;
  run.engine.RunUntil(
      [&] {
        // Set in each frame, so that the person can't slow the car down. The vertical part is left
        // to the physics, or the car would hover.
        body.SetVelocity({0, body.Velocity().y, speed});
        const Vec3 place = car.ToLocal(one.Puppet()->Head().GetNode().Position());
        const float now = engine::TheClock().Time();
        if (Vec3::Distance(place, last) > 0.6f) last = place, since = now;
        // Counts only while he is within 4 m of the car's middle, ahead or behind. Even somebody
        // who isn't carried gets a little: at 4 km/h, or 1.1 m/s, the car needs about half a
        // second for 0.6 m.
        if (std::fabs(place.z) < 4) longest = std::max(longest, now - since);
        // Over when he is 6 m behind. At 4 km/h the 13 m from the start take 11.7 s, which just
        // fits into the limit of 12.
        return place.z < -6;
      },
      12);
  return longest;
}

void People(GameRun& run) {
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  game.Machine->SetPoliceEnabled(false);
  game::test::Driver driver(run, walker);
  auto& people = game.Find<npc::SpawnManager>()->Npc;
  auto* tourist = engine::TheContent().Find<core::UnitSettings>("units/tourist");
  constexpr Vec3 kStart(-97.5f, 0.6f, -185);
  // Each state comes with what brings a fresh person into it. Where the change takes time, the
  // function also lets the game run on until it has happened.
  const std::pair<const char*, std::function<void(npc::HumanBotUnit&)>> states[] = {
      {"stands", [](auto&) {}},
      {"is dazed", [&](auto& one) { one.Kill(nullptr), run.Seconds(0.6); }},
      {"lies", [&](auto& one) { one.KnockDown(), run.Seconds(1); }}};
  for (const char* unit : {"marlin", "mule", "comet", "lorry"}) {
    walker.PutAt(kStart - Vec3(8, 0, 0), 0);
    engine::Node& car = driver.Park(fmt::format("units/{}", unit), kStart, 0);
    car.Require<scene::IDamage>().SetImmortal(true);
    driver.PutBeside(car);
    if (!driver.GetIn(car)) return fmt::print("{}\n", driver.Where());
    // Keeps the car at its start without any motion. Run before each person is set down, it ends
    // the drive of the round before.
    auto hold = [&] {
      car.SetPose(kStart, {});
      car.Require<engine::RigidBody>().SetVelocity({});
      return car.Require<engine::RigidBody>().SetAngularVelocity({}), false;
    };
    for (const auto& [state, bring] : states) {
      fmt::print("{}, {}:", unit, state);
      for (float kmh : {4, 8, 12, 16, 22, 30, 45, 70}) {
        float longest = 0;
        // Five places across the front of the car, since it matters where he is hit; the longest
        // time of the five is told.
        for (float aside : {-0.7f, -0.3f, 0.05f, 0.4f, 0.8f}) {
          run.engine.RunUntil(hold, 0.3);
          const Vec3 place(kStart.x + aside, 0, kStart.z + 7);
          // The yaw grows with the offset, so each place also has him face another way: 35 degrees
          // at 0.05, 280 at 0.4.
          npc::HumanBotUnit& one = people.PoolPrefab(tourist, place, engine::Quat::Yaw(aside * 700));
          game.PedestrianStunHandler->Register(one, true, npc::StunPose::Sitting);
          one.SetWanderStationary();
          run.engine.Frames(3);
          // Comes last, after he has been registered, told to stay and given three frames, so that
          // the state isn't changed again before the car starts.
          bring(one);
          longest = std::max(longest, SecondsCarried(run, car, one, kmh / 3.6f));
          // Given back to the pool before the next one is taken, so that no one lies in the way of
          // the following round.
          people.Release(&one);
        }
        fmt::print(" {:.1f} s at {} km/h", longest, kmh), std::fflush(stdout);
      }
      fmt::print("\n");
    }
    // He gets out first, as the car that he sits in is about to be destroyed.
    driver.GetOut();
    car.Destroy();
  }
}

void Hits(GameRun& run) {
  vehicles::test::HitTrial trial(run);
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);
  // Seven vehicles, two kinds of victim and eight speeds make 112 hits, one row for each vehicle
  // and victim.
  for (const char* unit : {"scooter", "wasp", "pico", "marlin", "mule", "lorry", "tank"}) {
    for (bool isPlayer : {false, true}) {
      fmt::print("{:8} {:10}", unit, isPlayer ? "player" : "passer-by");
      for (float kmh : {3, 5, 10, 15, 20, 30, 45, 60}) {
        const std::string key = fmt::format("units/{}", unit);
        const auto harm = isPlayer ? trial.HitPlayer(key, kmh) : trial.HitPasserBy(key, kmh);
        fmt::print(" | {} km/h {}{} {:.0f} m", kmh, harm.points, harm.dies ? " DEAD" : "", harm.thrown);
        // A row fills slowly, so each result is shown as soon as it is there.
        std::fflush(stdout);
      }
      fmt::print("\n");
    }
  }
}

}  // namespace

int main(int count, char** words) {
  const std::map<std::string, void (*)(GameRun&)> trials = {
      {"laps", Laps}, {"traffic", Traffic}, {"called", Called}, {"stand", Stand},
      {"ram", Ram},   {"pass", Pass},       {"people", People}, {"hits", Hits}};
  const auto trial = trials.find(count > 1 ? words[1] : "");
  // Checked before the game is started, so a wrong word costs no time.
  if (trial == trials.end())
    return fmt::print(stderr, "street_trials laps|traffic|called|stand|ram|pass|people|hits [SEED]\n"), 2;
  GameRun run([&](engine::EngineOptions& options) { options.seed = count > 2 ? std::stoul(words[2]) : 1; });
  trial->second(run);
}
