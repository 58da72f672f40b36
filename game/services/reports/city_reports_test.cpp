#include <gtest/gtest.h>

#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/order.h"
#include "game/passes/sbp_provider.h"
#include "game/player/player_handler.h"
#include "game/profile/collections_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/player_record/player_provider.h"
#include "game/testing/reports.h"
#include "game/testing/story/story_player.h"

namespace services {
namespace {

using game::test::Reports;

TEST(CityReportsTest, WhatHappensInTheCityIsToldInItsWords) {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  game::test::Walker walker(run);
  run.Seconds(1);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  state::EventMachine& events = *game.EventMachine;

  events.FireItemPicked(game.InventoryMachine->GetMoneyItem(), 50);
  EXPECT_EQ(Reports::Named("transaction").back()["title"].AsText(), "money_pick");
  EXPECT_EQ(Reports::Named("transaction").back()["amount"].AsInt(), 50);

  // Twice the same place is one report.
  for (const char* place : {"home", "home", "bus"}) events.FirePlayerFastTravelVisible(place);
  EXPECT_EQ(Reports::Named("mission_fast_travel_visible").size(), 2u);

  auto order = std::make_shared<minigames::Order>("order", 10);
  order->CancelReason = minigames::OrderCancelReason::TimeOver;
  game.MiniGameMachine->TaxiState.OnCancelOrderEvent(order);
  EXPECT_EQ(Reports::Named("mini_order_cancel").back()["cancel_reason"].AsText(), "TimeOver");
  game.MiniGameMachine->TaxiState.OnCompleteOrderEvent(order);
  EXPECT_EQ(Reports::Named("mini_order_complete").back()["bonus_stars"].AsInt(), 0);

  game.PlayerHandler->OnPlayerDeadEvent();
  EXPECT_EQ(Reports::Named("player_killed").back()["unit_template"].AsText(), "none");
}

// Only the listed numbers are told, and one that is jumped over is not.
TEST(CityReportsTest, MilestonesAreToldOnce) {
  engine::test::GameRun run;
  run.WaitForScene("Gameplay");
  auto& player = *core::ProviderContainer::Instance->PlayerProvider;
  for (int kills : {4, 5, 6, 11, 20}) player.OnKillsCountChangedEvent({kills - 1, kills});
  EXPECT_EQ(Reports::Named("lifetime_kills").size(), 2u);
  EXPECT_EQ(Reports::Named("lifetime_kills_x20", Journal::Firebase).size(), 1u);
}

TEST(CityReportsTest, TheBookTellsHowFullItIs) {
  engine::test::GameRun run;
  run.WaitForScene("Gameplay");
  auto& book = *core::ProviderContainer::Instance->CollectionsProvider;
  profile::CollectionsContentItemData boss;
  boss.type = profile::CollectionsContentType::RampageBoss;
  boss.unitName = "butcher";
  boss.progress = 1;
  boss.maxProgress = 3;
  book.OnItemUnlockedEvent(boss, 1, "victim");
  const engine::Json told = Reports::Named("collection_item_unlocked").back();
  EXPECT_EQ(told["collection_total"].AsInt(), int(book.GetCompletionData().size()));
  EXPECT_EQ(told["type"].AsText(), "RampageBoss");
  EXPECT_EQ(told["title"].AsText(), "butcher");
  EXPECT_EQ(told["is_finished"].AsInt(), 0);
  book.OnRewardClaimedEvent(12, 2);
  EXPECT_EQ(Reports::Named("collection_reward_claimed").back()["claimed_items"].AsInt(), 2);
}

TEST(CityReportsTest, TheArcadeAndThePassAreTold) {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  run.WaitForScene("Gameplay");
  run.Seconds(1);
  auto& arcade = *scene::GamePlayHandler::Instance->Find<machines::ArcadeScreenHandler>();
  arcade.OnArcadeTypeGameOverEvent(machines::ArcadeTypes::Snake, 12, 300);
  EXPECT_EQ(Reports::Named("arcade_game_over").back()["arcade_type"].AsText(), "Snake");

  passes::PassProvider& pass = *core::ProviderContainer::Instance->SbpProvider;
  pass.OnScreenCreatedEvent({"phone", passes::TabName::Quests});
  const engine::Json told = Reports::Named("bp_screen_opened").back();
  EXPECT_EQ(told["placement"].AsText(), "phone");
  EXPECT_EQ(told["screen"].AsText(), "Quests");

  const auto quests = pass.GetQuests().GetTrackers();
  ASSERT_FALSE(quests.empty());
  pass.GetDataProvider().ClickQuestCard(*quests.front());
  const engine::Json clicked = Reports::Named("bp_quest_clicked").back();
  EXPECT_EQ(clicked["is_bp_unlocked"].AsInt(), 1);
  EXPECT_EQ(clicked["title"].AsText(), quests.front()->GetRuleId());
  EXPECT_EQ(clicked["target_count"].AsInt(), quests.front()->GetProgress().GetTargetCount());
  EXPECT_EQ(Reports::Named("start_playing").back()["quest_count"].AsInt(), int(quests.size()));
}

}  // namespace
}  // namespace services
