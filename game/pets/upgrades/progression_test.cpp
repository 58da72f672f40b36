// The upgrades: prices, marks, the day's tokens, and a step that is bought by touches.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>

#include "engine/content/content.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/mini_map_module.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/units/car_unit.h"
#include "game/pets/upgrades/progression_handler.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_handler.h"
#include "game/pets/upgrades/progression_storage.h"
#include "game/pets/upgrades/step_preview.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/purchase.h"
#include "game/testing/reports.h"
#include "game/testing/street_ready.h"
#include "game/testing/walker.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace pets {
namespace {

using core::ProgressionTypes;
using testing::ElementsAre;

// Each test starts on the ready street with no tokens. The helpers go through the Instance on
// every call, so none of them keeps a reference across run.Restart().
class ProgressionTest : public testing::Test {
 protected:
  ProgressionTest() {
    game::test::WaitForStreet(run);
    SetTokens(0);
  }
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  static ProgressionProvider& Upgrades() { return *Game().ProviderContainer->ProgressionProvider; }
  static state::InventoryMachine& Inventory() { return *Game().InventoryMachine; }
  static void SetTokens(int amount) { Inventory().SetItemAmount(Inventory().GetTokenItem(), amount); }
  engine::test::GameRun run;
};

TEST_F(ProgressionTest, EachStepIsPaidOnceAndBringsWhatItPromises) {
  std::vector<int> prices;
  int steps = 0;
  for (const ProgressionData* tree : Upgrades().GetTypes()) {
    for (const VariantEntry& entry : Upgrades().GetVariants(tree->Type)) {
      for (const StepData& step : entry.GetSteps()) prices.push_back(step.UnlockPrice), ++steps;
    }
  }
  // The purse gets exactly the sum of all prices. Ending with no tokens and no step left then
  // shows that every step was charged once, at its listed price.
  const int all = std::accumulate(prices.begin(), prices.end(), 0);
  SetTokens(all);
  for (const ProgressionData* tree : Upgrades().GetTypes()) {
    for (const VariantEntry& entry : Upgrades().GetVariants(tree->Type)) {
      // Nothing may be bought yet. The loop below then buys until UpdateProgression answers false,
      // taking one off the count for each step.
      EXPECT_FALSE(entry.Unlocked || entry.Completed);
      while (Upgrades().UpdateProgression(tree->Type, entry.Variant->ID)) --steps;
      for (const StepData& step : entry.Variant->Steps) {
        if (step.UnlockedItemObject)
          EXPECT_TRUE(Inventory().HasPersistentItem(step.UnlockedItemObject))
              << step.UnlockedItemObject->Key();
      }
    }
  }
  // Counted up once for each listed step and down once for each purchase: a step refused too early
  // leaves it above 0, one sold twice brings it below.
  EXPECT_EQ(steps, 0);
  EXPECT_EQ(Inventory().GetTokenAmount(), 0);
  // Without an id the provider picks the variant itself; with every robot finished it has to
  // settle on the last one.
  EXPECT_EQ(Upgrades().GetCurrentVariant(ProgressionTypes::Robot).Variant->ID, "copperhead") << "the last";
  run.Restart();
  run.WaitForScene("MainMenu");
  // In the main menu the services come straight from the container, not through the gameplay
  // handler that Game() dereferences.
  const core::ProviderContainer& services = *core::ProviderContainer::Instance;
  // Both the finished steps and the item that they brought must come back from the save, as
  // nothing is bought after the restart.
  EXPECT_TRUE(services.ProgressionProvider->GetCurrentVariant(ProgressionTypes::Vehicle, "buggy").Completed);
  EXPECT_TRUE(services.InventoryMachine->HasPersistentItem(
      engine::TheContent().Find<state::ItemObject>("items/buggy")));
}

TEST_F(ProgressionTest, AKillNeverTakesTheTokensWithoutTheStep) {
  SetTokens(60);
  state::SaveMachine& save = *Game().SaveMachine;
  // The step is kept in one storage and the tokens in the other, so a save that catches only one
  // of them would lose tokens or give a step away. The purchase runs inside the check to have both
  // changes watched together.
  EXPECT_EQ(state::SplitBy({save.ProgressionStorage, save.InventoryStorage},
                           [] { EXPECT_TRUE(Upgrades().UpdateProgression(ProgressionTypes::Pet, "dog")); }),
            "");
  std::string told;
  Game().EventMachine->OnFailNotify.Add([&](const std::string& text) { told = text; });
  // The 60 tokens went on the first step, so a second purchase must be refused, tell the player
  // why and leave him at step 0.
  EXPECT_FALSE(Upgrades().UpdateProgression(ProgressionTypes::Pet, "dog"));
  EXPECT_NE(told, "");
  EXPECT_EQ(Upgrades().GetCurrentVariant(ProgressionTypes::Pet, "dog").StepUnlocked, 0);
}

TEST_F(ProgressionTest, AfterTheDaysTokensRewardsAreCut) {
  std::vector<int> goals;
  Upgrades().OnProgressGoalAchievedEvent.Add([&](int percent) { goals.push_back(percent); });
  ProgressionStorage& saved = Upgrades().GetStorage().GetData();
  // The day starts from zero here, whatever the start of the game has already counted.
  saved.totalCoinsToday = 0, saved.totalPercentToday = 0;
  Inventory().ChangeTokenAmount(1);  // the slot is there
  EXPECT_EQ(Upgrades().GetTokens(25), 25);
  // With 300 a day, 1 + 179 = 180 is 60 percent, which passes the goals 25 and 50 in one go.
  // Spending 100 takes nothing off the day's count, so 120 more make 300 and reach the goal of
  // 100.
  Inventory().ChangeTokenAmount(179);
  Inventory().ChangeTokenAmount(-100);
  Inventory().ChangeTokenAmount(120);
  EXPECT_THAT(goals, ElementsAre(25, 50, 100));
  // At a rate of 0.1 the fraction is dropped, but at least one token is given: 15 gives 1.5 and so
  // 1, 25 gives 2.5 and so 2, while 9 and even 0 are raised to 1.
  const std::pair<int, int> cut[] = {{9, 1}, {15, 1}, {25, 2}, {0, 1}};
  for (auto [reward, given] : cut) EXPECT_EQ(Upgrades().GetTokens(reward), given) << reward;
  // The last reset now lies a day back, so the next question about tokens has to start a new day:
  // the full reward again and nothing earned.
  saved.lastResetDateTicks -= core::TimeSpan::kDay;
  EXPECT_EQ(Upgrades().GetTokens(25), 25);
  EXPECT_EQ(Upgrades().GetTokensEarnedToday(), 0);
}

TEST_F(ProgressionTest, ACounterCallsWhileANewStepCanBePaid) {
  auto count = [] {
    return Game().ProviderContainer->CountersProvider->GetCount(TokenAmountListener::CounterId);
  };
  SetTokens(60);
  Upgrades().UpdateProgression(ProgressionTypes::Pet, "dog");
  EXPECT_EQ(count(), 0);
  // The dog's first step took the 60 tokens and its next one costs 120. So 119 must not call the
  // player, and 120 must.
  SetTokens(119);
  EXPECT_EQ(count(), 0);
  SetTokens(120);
  EXPECT_EQ(count(), 1);
  // Too few tokens again: the notified mark falls back from 0 to -1, and the call is withdrawn
  // though the player has not looked.
  SetTokens(10);
  EXPECT_EQ(count(), 0);
  // The step can be paid again, but once step 0 is marked as seen, seen is no longer below
  // notified and the counter goes quiet.
  SetTokens(130);
  Upgrades().UpdateSeenStep(ProgressionTypes::Pet, "dog", 0);
  EXPECT_EQ(count(), 0);
}

TEST_F(ProgressionTest, HeBuysAStepByTouches) {
  // The first robot step costs 80, which leaves 20. That is too little for the next one, so the
  // second tap on Upgrade opens the packs instead of the question.
  SetTokens(100);
  EarningType led = EarningType::None;
  Game().ProgressionScreenHandler->OnEarningTypeContinueEvent.Add([&](EarningType type) { led = type; });
  Game().EventMachine->FireProgressionScreenShown({"game_screen", ProgressionTypes::Robot});
  run.Seconds(1);
  EXPECT_TRUE(Upgrades().IsScreenOpened);
  run.Tap("Progression/Upgrade");
  run.Tap("Question/Yes");
  EXPECT_EQ(Inventory().GetTokenAmount(), 20);
  EXPECT_EQ(Upgrades().GetCurrentVariant(ProgressionTypes::Robot).StepUnlocked, 0);
  run.Seconds(0.5);
  run.Tap("Progression/Upgrade");  // 120 tokens
  // The money pays for exactly one small pack of 50 tokens: 20 + 50 = 70, and no money is left.
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 1500);
  run.Seconds(0.5);
  game::test::Buy(run, "tokens_small/Buy");
  EXPECT_EQ(Inventory().GetTokenAmount(), 70);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 0);
  run.Seconds(0.5);
  run.Tap("Great");
  run.Seconds(0.5);
  run.Tap("TokenPacks/EarnTokens");
  // This works only if his level has unlocked taxi rides; for a locked activity the card fires the
  // blocked event and no instructions open.
  run.Tap("TaxiEarning");
  run.Tap("Question/Yes");
  run.Seconds(0.5);
  EXPECT_FALSE(Upgrades().IsScreenOpened);
  EXPECT_EQ(led, EarningType::Taxi);
  EXPECT_THAT(game::test::Reports::Names(),
              testing::IsSupersetOf({"progression_open", "progression_confirm_accept", "progression_unlock",
                                     "progression_purchase_open", "progression_tab_select",
                                     "progression_instruction_open", "progression_instruction_continue"}));
}

TEST_F(ProgressionTest, FinishedRobotsAndVehiclesComeToHimAndStandPaintedAtTheFair) {
  auto& spawner = *Game().Find<vehicles::ManualSpawnerController>();
  map::MiniMapModule& map = *Game().MiniMapModule;
  size_t came = 0;
  for (ProgressionTypes type : {ProgressionTypes::Robot, ProgressionTypes::Vehicle}) {
    for (const VariantEntry& entry : Upgrades().GetVariants(type)) {
      // This must cover all steps of any one variant. Otherwise the loop stops early, the variant
      // stays unfinished and the wait below runs out.
      SetTokens(1000);
      while (Upgrades().UpdateProgression(type, entry.Variant->ID)) {
      }
      ++came;
      // Each finished variant adds one vehicle, so the count tells when the new one has arrived,
      // and back() below is that one.
      run.WaitFor(entry.Variant->ID, [&] { return spawner.SpawnedVehicles().size() == came; });
      run.engine.Frames(2);
      const engine::Vec3 place = spawner.SpawnedVehicles().back()->GetConcreteUnit()->Position();
      ASSERT_TRUE(map.GpsDestination()) << entry.Variant->ID;
      EXPECT_LT(engine::Vec3::Distance(*map.GpsDestination(), place), 6) << entry.Variant->ID;
    }
  }
  Game().EventMachine->FireProgressionScreenShown({"game_screen", ProgressionTypes::Vehicle});
  run.Seconds(1);
  EXPECT_FALSE(game::test::CanTap("Progression/Upgrade")) << "all is bought";
  run.Restart();
  const game::test::Walker walker(run);
  // Looked up after the restart, because the platforms belong to the newly loaded scene.
  const ProgressionBindings fair = ProgressionBindings::Find();
  for (const auto& platform : {fair.RobotConstructor, fair.VehicleConstructor}) {
    ASSERT_TRUE(platform);
    run.WaitFor("the model", [&] { return platform->GetFirstBelow<ShaderStepPreview>(true) != nullptr; });
    run.Seconds(1);
    for (const StepInfo& step : platform->GetFirstBelow<ShaderStepPreview>(true)->steps) {
      // SetStep gives locked parts an alpha of 0.62, so 1 on every part means that the whole model
      // counts as built.
      for (const auto& part : step.renderers) EXPECT_EQ(part->tint.a, 1);
    }
  }
}

TEST_F(ProgressionTest, AMessageLeadsToTheUpgradesOnceTheNextStepCanBePaid) {
  SetTokens(60);
  Upgrades().UpdateProgression(ProgressionTypes::Pet, "dog");
  run.WaitForElement("Toast");
  // This pays for the second step. The change of the inventory makes TokenAmountListener mark it
  // and ask for the message.
  SetTokens(120);
  // Other messages may be shown first, so the text is compared and not just the presence of a
  // message.
  run.WaitFor("its turn", [] {
    const engine::Node* said = engine::TheUi().FindElement("QuestMessage/Said");
    return said && said->GetFirstBelow<engine::Label>()->Text() ==
                       core::Ln::Get(core::WordIDs::progress_step_notification);
  });
  run.Tap("QuestMessage/Lead");
  run.Seconds(0.5);
  EXPECT_TRUE(Upgrades().IsScreenOpened);
}

}  // namespace
}  // namespace pets
