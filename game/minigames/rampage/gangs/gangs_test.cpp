// Fights against the gangs in the running game.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/text/label.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/dropped_loot_box_storage.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"
#include "game/minigames/rampage/gangs/rampage_weapons_screen_handler.h"
#include "game/minigames/rampage/rampage_storage.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/gang_fight.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace minigames {
namespace {

struct GangsTest : testing::Test {
  GangsTest() {
    game::test::KeepStreetsEmpty();
    Game().PlayerHandler->SetImmortal(true);
  }
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  static RampageStorage& Stored() { return Game().SaveMachine->RampageStorage->GetData(); }
  static int Gangsters() {
    return int(std::ranges::count_if(Game().Find<npc::SpawnManager>()->Npc.Spawned(), [](auto* unit) {
      return unit->IsActive() && unit->Template()->UnitType() == core::UnitType::Rampage;
    }));
  }

  engine::test::GameRun run;
  ::game::test::WithoutStory withoutStory;
  game::test::Walker player{run};
  game::test::GangFight fight{run, player};
};

TEST_F(GangsTest, AWonFightRaisesTheLevelLeavesABoxAndLetsTheGlowsRest) {
  RampageLevelHandler& levels = fight.Rampage().LevelHandler();
  fight.GoNear();
  EXPECT_EQ(Gangsters(), 3);
  fight.Enter();
  EXPECT_EQ(levels.TotalHealths(), 610);
  EXPECT_EQ(levels.BossTriggerHealths(), 305);
  run.WaitFor(
      "the gang", [] { return Gangsters() == 5; }, 15);
  EXPECT_EQ(Stored().attemptNumber, 1);
  fight.Win();
  state::SaveMachine& saves = *Game().SaveMachine;
  EXPECT_EQ(state::SplitBy({saves.RampageStorage, saves.DroppedLootBoxStorage}, [&] { run.Seconds(1.5); }), "");
  EXPECT_EQ(Stored().level, 2);
  EXPECT_EQ(Stored().attemptNumber, 0);
  EXPECT_NEAR(double(Stored().nextLevelUnlockTime - engine::TheClock().UnixSeconds()), 300, 2);
  EXPECT_EQ(Game().SaveMachine->DroppedLootBoxStorage->GetData().boxes.size(), 1u);
  for (const auto& glow : Game().Bindings<RampageBindings>().TriggersMap->GetBelow<RampageTriggerView>(true))
    EXPECT_TRUE(glow->IsLocked());
  run.Tap("Continue");  // the ladder
}

TEST_F(GangsTest, WhoRunsAwayOrDiesMayTryAgain) {
  const auto& state = Game().MiniGameMachine->RampageState;
  fight.Enter();
  player.PutAt({-50, 0.1f, 5}, 0);
  run.WaitFor(
      "the end of the fight", [&] { return !state.IsActive(); }, 10);
  EXPECT_EQ(state.Data.Reason, RampageState::ReasonEscape);

  fight.Enter();
  Game().PlayerHandler->SetImmortal(false);
  Game().PlayerHandler->GetHealthManager()->Damage(10000, nullptr);
  run.WaitFor("the hospital", [] { return Game().PlayerMachine->HospitalState.IsActive(); });
  EXPECT_FALSE(state.IsActive());
  EXPECT_EQ(state.Data.Reason, RampageState::ReasonDie);
  EXPECT_EQ(Stored().level, 1);
  EXPECT_EQ(Stored().attemptNumber, 2);
  EXPECT_FALSE(Game().Find<RampageWeaponsScreenHandler>()->IsOpened());
}

TEST_F(GangsTest, AFightEndsAlsoWhenAGangsterAndTheBossAreTakenAway) {
  auto& units = Game().Find<npc::SpawnManager>()->Npc;
  const auto& state = Game().MiniGameMachine->RampageState;
  fight.Enter();
  bool isBossTaken = false;
  run.WaitFor(
      "the end",
      [&] {
        for (npc::HumanBotUnit* unit : units.Spawned()) {
          if (unit->Template()->UnitType() != core::UnitType::Rampage || !unit->IsActive()) continue;
          const bool isBoss = unit->Template()->Key().starts_with("units/boss_");
          if (!isBoss || !isBossTaken) {
            units.Release(unit);
            isBossTaken |= isBoss;
          } else {
            unit->Kill(Game().PlayerHandler->GetAttacker());
          }
        }
        return state.Data.Reason == RampageState::ReasonSuccess;
      },
      120);
}

}  // namespace
}  // namespace minigames
