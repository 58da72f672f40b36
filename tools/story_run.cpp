// The follower plays the story by touches, in the living city, and tells how it goes: for those who tune missions.
//
//   story_run FIRST LAST [SEED [EVERY]]    the missions' numbers; from 0 he is a new player, with intro and tutorial.
//                                          FIRST may be a step, as m13_count: he is put at its beginning.
//                                          EVERY: seconds between two reports of where he is

#include <fmt/core.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/follower.h"
#include "game/testing/story/story_player.h"

namespace {

constexpr double kLongestMission = 600, kLongestStay = 70;  // seconds

// What the missions before this one have given him.
game::test::SavedGame SaveBefore(int mission) {
  game::test::SavedGame save{.items = {{"items/bat", 1}, {"items/money", 150 * mission}},
                             .held = "items/bat"};
  if (mission > 1) save.items["items/pico"] = 1;
  if (mission > 5) save.items["items/pistol"] = 1, save.items["items/ammo_light"] = 30;
  if (mission > 12) save.items["items/ammo_light"] = 150;
  return save;
}

}  // namespace

int main(int count, char** words) {
  if (count < 3) return std::puts("story_run FIRST LAST [SEED [EVERY]]"), 2;
  bool isStep = words[1][0] == 'm';
  int first = std::atoi(words[1] + isStep), last = std::atoi(words[2]);
  uint64_t seed = count > 3 ? std::atoi(words[3]) : 1;
  double every = count > 4 ? std::atof(words[4]) : kLongestMission;

  engine::test::GameRun run([&](engine::EngineOptions& options) { options.seed = seed; });
  if (first == 0) {
    game::test::BeginAsNewPlayer();
  } else {
    SaveBefore(first).Store();
    game::test::StoryPlayer::BeginAt(first - 1);
  }
  if (isStep) game::test::StoryPlayer(run).PlayUntil(words[1]);
  game::test::Follower player(run, seed);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  auto now = [] { return engine::TheClock().UnscaledTime(); };
  double nextReport = 0;
  auto tell = [&](const char* what) {
    fmt::print("{:2}:{:02} {:8} {}, {} stars, ${}\n", int(now()) / 60, int(now()) % 60, what, player.Where(),
               game.Machine->WantedState.Level(), game.InventoryMachine->GetMoneyAmount());
    std::fflush(stdout);
    nextReport = now() + every;
  };
  game.Machine->KilledState.OnEnterStateEvent.Add([&] { tell("KILLED"); });
  game.Machine->ArrestedState.OnEnterStateEvent.Add([&] { tell("ARRESTED"); });
  game.MissionsHandler->OnFailedEvent.Add([&](auto*) { tell("FAILED"); });

  std::string goal;
  engine::Vec3 anchor;
  double anchorTime = 0;
  for (int mission = std::max(first, 1); mission <= last; ++mission) {
    auto isOver = [&] {
      std::string next = player.Step().empty() ? player.Goal() : player.Step();
      if (std::exchange(goal, next) != next && !next.empty()) tell("begins");
      if (now() > nextReport) tell("");
      if (engine::Vec3::Distance(anchor, player.driver.Position()) > 15)
        anchor = player.driver.Position(), anchorTime = now();
      return player.MissionsWon() >= mission || now() > anchorTime + kLongestStay;
    };
    if (!player.PlayUntil(isOver, kLongestMission) || player.MissionsWon() < mission) {
      tell("GIVES UP");
      for (engine::Vec3 point : player.way.Way())
        fmt::print("({:.1f} {:.1f} {:.1f}) ", point.x, point.y, point.z);
      return fmt::print("\n"), 1;
    }
    tell("WON");
  }
}
