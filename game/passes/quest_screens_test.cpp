// What the street and the phone tell of the day's quests, by touches.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/passes/quest_notifications.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/sbp_quest_progress_view.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"

namespace passes {
namespace {

using testing::ElementsAre;

struct QuestScreensTest : testing::Test {
  QuestScreensTest() {
    game::test::SavedGame{}.Store();
    game::test::WaitForStreet(run);
    Services().EventMachine->OnNotificationShowed.Add(
        [this](BaseNotificationPresenter* message) { told.push_back(message->GetPlacement()); });
  }
  static core::ProviderContainer& Services() { return *core::ProviderContainer::Instance; }
  static SbpProvider& Pass() { return *Services().SbpProvider; }
  static bool Shows(const char* element) { return engine::TheUi().FindElement(element); }
  // Of a set that is always the same: those with several steps, without tokens and short ones first.
  static std::vector<QuestPtr> OpenQuests() {
    Pass().GetQuests().CreateCheckupBundle(false);
    std::vector<QuestPtr> open;
    for (const QuestPtr& quest : Pass().GetQuests().GetTrackers()) {
      if (Pass().GetQuests().CanBeSkipped(*quest) && quest->GetProgress().GetTargetCount() > 1)
        open.push_back(quest);
    }
    std::ranges::sort(open, {}, [](auto& quest) {
      return std::pair(quest->GetRewardToken(), quest->GetProgress().GetTargetCount());
    });
    return open;
  }
  static int CardsOf(const IQuestTracker& quest) {
    int cards = 0;
    for (auto* card : scene::GameObjects::GetSceneObjects<SbpQuestProgressView>())
      cards += card->GetTracker().get() == &quest;
    return cards;
  }

  std::vector<std::string> told;
  engine::test::GameRun run;
};

TEST_F(QuestScreensTest, TheStreetTellsHowHisQuestsGo) {
  run.WaitForElement("QuestMessage", 5);
  run.Seconds(0.5);
  run.Tap("QuestMessage/Lead");
  EXPECT_TRUE(Pass().HasScreen());
  const std::vector<QuestPtr> open = OpenQuests();
  ASSERT_GE(open.size(), 3u);
  open[2]->Skip();
  EXPECT_EQ(CardsOf(*open[2]), 0) << "he sees it in the window";
  Pass().CloseScreen();
  run.Seconds(0.5);

  open[0]->TriggerIncrement();
  run.Seconds(1);
  EXPECT_EQ(CardsOf(*open[0]), 1);
  run.Seconds(2.5);
  EXPECT_EQ(CardsOf(*open[0]), 0);

  int arrived = 0;
  Pass().OnXpReceivedUIEvent.Add([&] { ++arrived; });
  open[0]->Skip();
  open[1]->Skip();
  EXPECT_EQ(CardsOf(*open[0]) + CardsOf(*open[1]), 2);
  run.Seconds(3);
  EXPECT_EQ(arrived, 1) << "one after the other";
  Pass().GetQuests().SetTrackerRewardReceived(*open[0]);
  run.Seconds(3);
  EXPECT_FALSE(Shows("QuestMessage")) << "he has taken it";
  run.WaitForElement("QuestMessage", 5);
  EXPECT_EQ(arrived, 2);
  run.Seconds(0.5);
  run.Tap("QuestMessage/Lead");
  EXPECT_TRUE(Pass().HasScreen());
  EXPECT_THAT(told, ElementsAre("msg_startup_rewards", "msg_startup_quests", "msg_realtime_rewards"));
}

TEST_F(QuestScreensTest, ThePhoneListsThemAndPaysOnce) {
  state::InventoryMachine& inventory = *Services().InventoryMachine;
  run.Seconds(2);
  run.Tap("Phone");
  run.Seconds(0.5);
  run.Tap("AppQuests");
  run.Seconds(0.5);
  EXPECT_FALSE(Shows("DailyQuests/Claim"));
  const QuestPtr quest = OpenQuests().front();
  quest->Skip();
  run.Seconds(0.3);
  const int money = inventory.GetMoneyAmount();
  run.Tap("DailyQuests/Claim");
  run.Seconds(0.3);
  EXPECT_EQ(inventory.GetMoneyAmount(), money + quest->reward.xp + quest->reward.money);
  EXPECT_FALSE(Shows("DailyQuests/Claim"));
  run.Tap("DailyQuests/Close");
  run.Seconds(0.5);
  EXPECT_FALSE(Shows("DailyQuests"));
  EXPECT_TRUE(Shows("Device")) << "the phone is still in his hand";
}

}  // namespace
}  // namespace passes
