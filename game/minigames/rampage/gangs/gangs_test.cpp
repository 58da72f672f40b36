// Fights against the gangs in the running game.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/text/label.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/dropped_loot_box_storage.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/minigames/rampage/gangs/rampage_rewards_screen_handler.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"
#include "game/minigames/rampage/gangs/rampage_weapons_screen_handler.h"
#include "game/minigames/rampage/rampage_storage.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/fake_adverts.h"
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

TEST_F(GangsTest, WhoHasOnlyAPistolGetsAShotgunForMoneyOrAnAdvert) {
  game::test::FakeAdverts adverts;
  state::InventoryMachine& inventory = *Game().InventoryMachine;
  const auto& weapons = *Game().Find<RampageWeaponsScreenHandler>();
  const auto& state = Game().MiniGameMachine->RampageState;
  auto enter = [&] {
    player.PutAt({-50, 0.1f, 5}, 0);
    run.WaitFor(
        "the street", [&] { return !state.IsActive(); }, 10);
    fight.GoNear();
    player.PutAt(Game().Find<RampageRewardsScreenHandler>()->GetNearestRampage()->Position(), 0);
    run.WaitFor(
        "the offers", [&] { return weapons.IsOpened(); }, 10);
    run.Seconds(0.5);
  };
  inventory.AddItem(engine::TheContent().Find<state::ItemObject>("items/pistol"), 1);
  inventory.ChangeMoneyAmount(-inventory.GetItemAmount(inventory.GetMoneyItem()));
  ASSERT_EQ(weapons.GetMissingCategory(), core::WeaponCategory::Shotgun);

  enter();
  run.Tap("RentWeaponButton");
  adverts.BreakOff();
  EXPECT_TRUE(weapons.IsOpened());
  EXPECT_EQ(weapons.GetMissingCategory(), core::WeaponCategory::Shotgun);
  run.Tap("BuyWeaponButton");  // too dear
  run.Tap("Packs/Buy");        // for an advert
  adverts.Watch();
  const int pack = inventory.GetItemAmount(inventory.GetMoneyItem());
  EXPECT_GT(pack, 0);
  EXPECT_TRUE(weapons.IsOpened());
  run.Tap("RentWeaponButton");
  adverts.Watch();
  EXPECT_FALSE(weapons.IsOpened());
  EXPECT_EQ(weapons.GetMissingCategory(), core::WeaponCategory::Rifle);

  Game().PlayerHandler->SetImmortal(false);
  enter();
  run.Tap("SuperPowerButton");
  adverts.Watch();
  EXPECT_FALSE(weapons.IsOpened());
  EXPECT_TRUE(Game().PlayerHandler->IsImmortal());

  inventory.ChangeMoneyAmount(100'000 - pack);
  enter();
  run.Tap("BuyWeaponButton");
  EXPECT_FALSE(weapons.IsOpened());
  EXPECT_LT(inventory.GetItemAmount(inventory.GetMoneyItem()), 100'000);
  EXPECT_EQ(weapons.GetMissingCategory(), core::WeaponCategory::Sniper);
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
