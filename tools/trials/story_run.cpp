// The follower plays the story by touches, in the living city, and tells how it goes: for those who tune missions.
//
//   story_run FIRST LAST [SEED [EVERY]]    the missions' numbers; from 0 he is a new player, with intro and tutorial.
//                                          FIRST may be a step, as m13_count: he is put at its beginning, in empty streets.
//                                          EVERY: seconds between two reports of where he is

#include <fmt/core.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/player_damage.h"
#include "game/player/health/player_health.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/follower.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace {

// The first limits one mission; the second is how long he may stay about one spot without a new
// goal before he counts as stuck.
constexpr double kLongestMission = 900, kLongestStay = 120;  // seconds

}  // namespace

int main(int count, char** words) {
  if (count < 3) return std::puts("story_run FIRST LAST [SEED [EVERY]]"), 2;
  bool isStep = words[1][0] == 'm';
  // Skips the m of a step: m13_count is read from 13_count, and atoi stops at the underscore,
  // which gives 13.
  int first = std::atoi(words[1] + isStep), last = std::atoi(words[2]);
  uint64_t seed = count > 3 ? std::atoi(words[3]) : 1;
  // Without EVERY the interval is as long as a mission may last, so after the first report little
  // is told but events.
  double every = count > 4 ? std::atof(words[4]) : kLongestMission;

  engine::test::GameRun run([&](engine::EngineOptions& options) { options.seed = seed; });
  if (isStep) game::test::KeepStreetsEmpty();
  if (first == 0) {
    game::test::BeginAsNewPlayer();
  } else {
    game::test::SavedGame::BeforeMission(first).Store();
    game::test::StoryPlayer::BeginAt(first - 1);
  }
  // This StoryPlayer lasts only for the statement. He plays up to the step, and the follower then
  // takes over the same run.
  if (isStep) game::test::StoryPlayer(run).PlayUntil(words[1]);
  game::test::Follower player(run, seed);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  auto now = [] { return engine::TheClock().UnscaledTime(); };
  double nextReport = 0;
  std::map<std::string, int> harm;  // since the last report
  auto& wounds = *scene::GameObjects::GetSceneObject<player::PlayerDamage>();
  // The damage event brings no amount, so the last known health is kept here and the harm is the
  // difference: from 100 to 88 makes 12.
  int health = wounds.GetHealth();
  wounds.OnDamaged.Add([&] {
    const engine::Node* attacker =
        wounds.GetNode().Require<player::HealthManager>().LastAttacker();  // also a car
    const auto* unit = attacker ? attacker->GetInParents<npc::UnitData>() : nullptr;
    // Drops the six characters of "units/" from a key such as units/marlin. A missing attacker, or
    // one that belongs to no unit, goes under "others".
    harm[unit ? unit->Settings()->Key().substr(6) : "others"] +=
        std::exchange(health, wounds.GetHealth()) - wounds.GetHealth();
  });
  // Each report empties the harm and puts the next timed report off by the whole interval, so
  // timed ones come only after a quiet while.
  auto tell = [&](const char* what) {
    fmt::print("{:2}:{:02} {:8} {}, {} stars, ${}", int(now()) / 60, int(now()) % 60, what, player.Where(),
               game.Machine->WantedState.Level(), game.InventoryMachine->GetMoneyAmount());
    for (const auto& [unit, amount] : std::exchange(harm, {})) fmt::print(", -{} by {}", amount, unit);
    fmt::print("\n");
    std::fflush(stdout);
    nextReport = now() + every;
  };
  game.Machine->KilledState.OnEnterStateEvent.Add([&] { tell("KILLED"); });
  game.Machine->ArrestedState.OnEnterStateEvent.Add([&] { tell("ARRESTED"); });
  game.MissionsHandler->OnFailedEvent.Add([&](auto*) { tell("FAILED"); });

  std::string goal;
  engine::Vec3 anchor;
  double anchorTime = 0;
  // Mission numbers begin at 1, also for a new player, who starts from 0.
  for (int mission = std::max(first, 1); mission <= last; ++mission) {
    // Asked again and again while he plays, so it does the bookkeeping too. True means won or
    // stuck, which is why the caller looks at MissionsWon once more.
    auto isOver = [&] {
      // Takes over what has healed meanwhile. Without it, healing from 60 to 100 and then a wound
      // down to 90 would count as -30 instead of 10.
      health = wounds.GetHealth();
      std::string next = player.Step().empty() ? player.Goal() : player.Step();
      // Between steps the goal serves as the name. A new one also restarts the time for being
      // stuck, even if he hasn't moved.
      if (std::exchange(goal, next) != next && !next.empty()) tell("begins"), anchorTime = now();
      if (now() > nextReport) tell("");
      // The anchor follows only when he is more than 15 away from it, so driving in small circles
      // still counts as staying, and after 120 seconds he gives up.
      if (engine::Vec3::Distance(anchor, player.driver.Position()) > 15)
        anchor = player.driver.Position(), anchorTime = now();
      return player.MissionsWon() >= mission || now() > anchorTime + kLongestStay;
    };
    if (!player.PlayUntil(isOver, kLongestMission) || player.MissionsWon() < mission) {
      tell("GIVES UP");
      // The way he was following is printed point by point, to show where it led when he got
      // stuck.
      for (engine::Vec3 point : player.way.Way())
        fmt::print("({:.1f} {:.1f} {:.1f}) ", point.x, point.y, point.z);
      return fmt::print("\n"), 1;
    }
    tell("WON");
  }
}
