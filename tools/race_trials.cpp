// Lets the opponents drive the car tracks, and says how long they took and how often they had to be put back.
//
//   race_trials [TRACK_NUMBER...] [--seed N] [--race] [--pictures FOLDER]
//
// The player stays on the grid unless he is to --race. With --pictures there is one short visit in their place.

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/testing/racer.h"

namespace {

using engine::test::GameRun;
using game::test::Racer;
using minigames::RaceSessionPhase;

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

void Try(GameRun& run, Racer& racer, int number, bool playerRaces) {
  racer.WalkIn();
  racer.Start(number, "units/marlin");
  minigames::IRaceSession& session = racer.Session();
  fmt::print("{}\n", session.Track().Key());
  CheckGates(session.Track());
  engine::log::Listener recoveries([](engine::log::Level, std::string_view line) {
    if (line.starts_with("[Races]")) fmt::print("  {}\n", line);
  });
  if (playerRaces && racer.Race(140)) {
    fmt::print("  the player: place {} in {:.0f} s\n", session.Result()->Position, session.Result()->Time);
    run.Tap("CloseRaces");
  } else if (racer.Races().Session()) {
    const int opponents = session.ParticipantsCount() - 1;
    int finished = 0;
    while (finished < opponents && session.ElapsedTime() < 75.0f * float(session.Track().MaxDuration)) {
      run.Seconds(0.5);
      if (!racer.Races().Session()) return;
      const minigames::RaceStanding& next = session.GetStandings()[size_t(finished)];
      if (next.FinishedPosition > 0)
        fmt::print("  {}. {} in {:.0f} s\n", ++finished, next.Name, session.ElapsedTime());
    }
    for (const auto& late : session.GetStandings().subspan(size_t(finished))) {
      if (!late.IsPlayer)
        fmt::print("  {} is still {:.0f} m behind gate {}\n", late.Name, late.Distance, late.PassedGates);
    }
    racer.Leave();
  }
}

void TakePictures(GameRun& run, Racer& racer, game::test::Walker& walker, const std::string& folder) {
  auto shoot = [&](const char* name, double after) {
    run.Seconds(after);
    engine::TheRenderer().isCovered = false;
    engine::TheRenderer().SavePicture(folder + "/" + name + ".png");
    run.engine.Frames(1);
    engine::TheRenderer().isCovered = true;
  };
  engine::TheRenderer().isCovered = true;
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
  racer.Race(140, 1);
  shoot("corner", 0.6);
  racer.Race(140);
  shoot("results", 1);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<int> tracks;
  std::string folder;
  bool playerRaces = false;
  int seed = 1;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    if (word == "--race") {
      playerRaces = true;
    } else if (word == "--seed" && i + 1 < count) {
      seed = std::atoi(arguments[++i]);
    } else if (word == "--pictures" && i + 1 < count) {
      folder = arguments[++i];
    } else {
      tracks.push_back(std::atoi(word.c_str()));
    }
  }
  if (tracks.empty()) tracks = {1, 2, 3, 4};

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
      fmt::print("  ended by {}: {}\n", std::get<std::string>(param.Value), racer.driver.Where());
    }
  });
  for (int number : tracks) {
    Try(run, racer, number, playerRaces);
    if (racer.driver.Vehicle()) racer.driver.GetOut();
  }
}
