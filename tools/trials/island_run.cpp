// Plays an island's adventure by touches alone and tells how it goes.
//
//   island_run ISLAND [SEED [SECONDS [boss|all [GUN [person]]]]]      mushroom, frost or ash; "boss": all else is done; the
//                           gun is that of items/GUN, a rifle when nothing is said; "person": he reads, looks round, needs
//                           a moment for each foe and misses some, else he is as fast as a machine

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/tasks/adventure_task_settings.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/islander.h"
#include "game/testing/saved_game.h"

int main(int count, char** words) {
  if (count < 2) return std::puts("island_run ISLAND [SEED [SECONDS [boss|all [GUN [person]]]]]"), 2;
  engine::test::GameRun run(
      [&](engine::EngineOptions& options) { options.seed = uint64_t(count > 2 ? std::atoi(words[2]) : 1); });
  game::test::SavedGame::Armed(count > 5 ? "items/" + std::string(words[5]) : "items/rifle").Store();
  game::test::Islander islander(run, words[1]);
  if (count > 6 && words[6] == std::string("person")) islander.BeAPerson();
  auto tell = [&](const std::string& what) {
    double now = engine::TheClock().TimeExact();
    engine::Vec3 at = islander.Hands().Feet();
    fmt::print("{:2}:{:02} at {:.0f} {:.0f}, health {}, {} rounds: {}\n", int(now) / 60, int(now) % 60, at.x,
               at.z, islander.Hands().Player().GetHealth(), islander.Hands().Rounds(), what);
    std::fflush(stdout);
  };
  islander.Adventures().OnGoalChangedEvent.Add(tell);
  islander.Adventures().OnStepEvent.Add([&](const adventures::AdventureStepData& step) {
    tell(fmt::format("-- {} {} {}{}", engine::NameOf(step.Step), step.TaskId, step.Reason,
                     step.Attempt
                         ? fmt::format("attempt {}, the boss has {} %", step.Attempt, step.BossHealthPercent)
                         : ""));
  });
  scene::GamePlayHandler::Instance->Machine->KilledState.OnEnterStateEvent.Add([&] { tell("-- he falls"); });
  if (count > 4 && words[4] == std::string("boss")) {
    for (const auto* task : islander.Island().Settings->Tasks)
      core::ProviderContainer::Instance->AdventureProvider->CompleteTask(words[1], task->Id);
  }
  std::string kept = islander.Play(count > 3 ? std::atof(words[3]) : 1500);
  tell(kept.empty() ? fmt::format("won, after {} falls", islander.Falls()) : "stuck at: " + kept);
  if (kept.empty()) tell(islander.TakeEgg() ? "he has the egg" : "he doesn't get at the egg");
  for (npc::HumanBotUnit* unit : scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc.Spawned()) {
    if (islander.Island().DistanceToBorder(unit->Position()) > 30) continue;
    fmt::print("  {} at {:.0f} {:.0f} {:.0f}, health {}{}{}\n", unit->Template()->Key(), unit->Position().x,
               unit->Position().y, unit->Position().z, unit->Brain()->currentHealth,
               unit->IsDead() ? ", dead" : "", unit->CanMove() ? "" : ", cannot move");
  }
  return kept.empty() ? 0 : 1;
}
