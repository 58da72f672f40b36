// Lets the opponents race, and says how long they took and how often they had to be put back. It fails when one of them
// needs more than 1.25 times the track's longest duration, or more than one recovery.
//
//   race_trials [TRACK_ID...] [--seed N] [--race] [--plane] [--pictures FOLDER]
//
// On the road the player stays on the grid unless he is to --race. In the air he always does, by helicopter or --plane.
// With --pictures there are two short visits in their place.

#include <fmt/format.h>

#include <map>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/testing/vehicles/racer.h"

namespace {

using engine::test::GameRun;
using game::test::Racer;
using minigames::RaceSessionPhase;
using enum minigames::RacingMeetingTransport;

constexpr int kLastIdOnTheRoad = 10;
constexpr float kKmh = 140;  // that the player tries for

// An opponent only turns at a gate that lies on the mesh.
void CheckGates(const minigames::RaceTrackData& track) {
  auto& paths = *scene::GamePlayHandler::Instance->Find<npc::PathHandler>();
  for (const auto& gate : dynamic_cast<const minigames::RaceCarTrackData&>(track).laps.front().checkpoints) {
    engine::Vec3 at = gate.Position, road;
    if (paths.GetNearestVehiclePosition(at, road, 8) && engine::Vec3::Distance(at, road) < 0.4f) continue;
    fmt::print("  gate {:.0f} {:.0f} lies off the road at {:.1f} {:.1f} {:.1f}\n", at.x, at.z, road.x, road.y,
               road.z);
  }
}

float LengthOf(const minigames::RaceRoute& route) {
  float length = 0;
  for (const auto& section : route.Sections) length += section.Length();
  return length;
}

bool Try(GameRun& run, Racer& racer, int id, const char* unit, bool playerRaces) {
  const bool isAir = id > kLastIdOnTheRoad;
  racer.WalkIn(isAir ? Air : Cars);
  racer.Start(id % kLastIdOnTheRoad, unit);
  minigames::IRaceSession& session = racer.Session();
  fmt::print("{} in {}, {:.0f} m\n", session.Track().Key(), unit, LengthOf(session.Route()));
  if (!isAir) CheckGates(session.Track());

  std::map<std::string, int> recoveries;
  engine::log::Listener listener([&](engine::log::Level, std::string_view line) {
    if (!line.starts_with("[Races] Recovered")) return;
    fmt::print("  {}\n", line);
    const size_t name = line.find('"') + 1;
    if (line[name] != '"') ++recoveries[std::string(line.substr(name, line.rfind('"') - name))];
  });
  racer.WaitFor(RaceSessionPhase::Racing);
  const float start = engine::TheClock().Time(), limit = 75.0f * float(session.Track().MaxDuration);
  auto time = [&] { return engine::TheClock().Time() - start; };
  if (playerRaces && !racer.Race(kKmh)) return false;

  const size_t field = size_t(session.ParticipantsCount() - !playerRaces);
  size_t finished = 0;
  for (; finished < field && time() < limit; run.Seconds(0.5)) {
    if (!racer.Races().Session()) return false;
    for (const auto& racing : session.GetStandings().subspan(finished)) {
      if (racing.FinishedPosition > 0)
        fmt::print("  {}. {} by {:.0f} s\n", ++finished, racing.IsPlayer ? "THE PLAYER" : racing.Name,
                   time());
    }
  }
  for (const auto& late : session.GetStandings().subspan(finished)) {
    if (!late.IsPlayer) fmt::print("  {} is still before gate {}\n", late.Name, late.PassedGates);
  }
  playerRaces ? run.Tap("CloseRaces") : racer.Leave();
  return finished == field && std::ranges::all_of(recoveries, [](auto& entry) { return entry.second <= 1; });
}

void SetHour(float hour) {
  scene::GamePlayHandler::Instance->DayNightCycleHandler->SetDayPercent(
      scene::DayNightCycleHandler::HoursToPercent(hour - 7));
}

void TakePictures(GameRun& run, Racer& racer, game::test::Walker& walker, const std::string& folder) {
  auto shoot = [&](const char* name, double after) {
    run.Seconds(after);
    engine::TheRenderer().SavePicture(folder + "/" + name + ".png");
    run.engine.Frames(1);
  };
  engine::TheRenderer().skipsFrames = true;
  racer.WalkIn();
  run.Tap("CloseRaces");
  walker.PutAt({450, 0.2f, 30}, 0);
  shoot("meeting", 9);
  racer.WalkIn();
  shoot("tracks", 2);
  run.Tap("ChooseVehicle");
  shoot("vehicles", 0.4);
  run.Tap("StartRace");
  racer.WaitFor(RaceSessionPhase::Countdown);
  shoot("grid", 1.5);
  SetHour(23);
  racer.Race(kKmh, 4);
  run.WaitFor("the hint",
              [&] { return racer.driver.Pedal("Gas"), racer.Session().PlayerTargetDistance() < 45; });
  shoot("corner", 0);
  SetHour(13);
  racer.Race(kKmh);
  shoot("results", 1);
  run.Tap("CloseRaces");
  racer.LeaveVehicle();

  walker.PutAt({900, 0.2f, -1108}, 180);
  shoot("air_meeting", 9);
  racer.WalkIn(Air);
  shoot("air_notice", 2);
  run.Tap("CloseRaces");
  walker.WalkTo({900, -1150});
  racer.UnlockTracks();
  racer.WalkIn(Air);
  racer.Start(2, "units/dragonfly");
  shoot("launch", 1.2);
  racer.Race(80, 1);
  shoot("air_race", 0);
  racer.Race(kKmh, 15);
  shoot("towers", 1);
  run.engine.RunUntil([&] { return racer.pilot.FlyTowards({0, 50, 0}, 30), false; }, 2.5);
  shoot("arrow", 0);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<int> tracks;
  std::string folder;
  bool playerRaces = false, byPlane = false;
  int seed = 1;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--race") {
      playerRaces = true;
    } else if (word == "--plane") {
      byPlane = true;
    } else if (word == "--seed" && i + 1 < count) {
      seed = std::atoi(arguments[++i]);
    } else if (word == "--pictures" && i + 1 < count) {
      folder = arguments[++i];
    } else {
      tracks.push_back(std::atoi(word.c_str()));
    }
  }
  if (tracks.empty()) tracks = {1, 2, 3, 4, 11, 12};

  GameRun run([&](engine::EngineOptions& options) {
    options.draws = !folder.empty();
    options.quality = 1;
    options.seed = uint64_t(seed);
  });
  game::test::Walker walker(run);
  Racer racer(run, walker);
  if (!folder.empty()) {
    TakePictures(run, racer, walker, folder);
    return 0;
  }
  racer.UnlockTracks();
  scene::GamePlayHandler::Instance->EventMachine->OnRaceAnalytics.Add([&](const services::Event& event) {
    for (const services::Param& param : event.Parameters) {
      if (param.ParameterName != "reason") continue;
      fmt::print("  ended by {}: {}\n", param.StringValue, racer.driver.Where());
    }
  });
  bool allHold = true;
  for (int id : tracks) {
    const bool isAir = id > kLastIdOnTheRoad;
    const char* unit = !isAir ? "units/marlin" : byPlane ? "units/pelican" : "units/dragonfly";
    const bool holds = Try(run, racer, id, unit, playerRaces || isAir);
    fmt::print("track {}, seed {}: {}\n", id, seed, holds ? "holds" : "FAILS");
    allHold = allHold && holds;
    racer.LeaveVehicle();
  }
  return allHold ? 0 : 1;
}
