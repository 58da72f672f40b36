/*
 * Feeds deeds, belongings and balances straight into the tracker and looks at what reaches a fake
 * service and the stored record. No listeners are attached, so each test calls the public methods
 * itself. The rules come from the real settings asset, so a change of its thresholds can change
 * the numbers expected here.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/core/device/service_data.h"
#include "game/minigames/jobs/adaptive_difficulty_provider.h"
#include "game/profile/awards/achievement_rules.h"
#include "game/profile/awards/achievements_tracker.h"
#include "game/profile/awards/i_achievement_service.h"
#include "game/profile/game_service_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"

namespace profile {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes what is sent, in order, and never calls the success callbacks.
struct Service : IAchievementService {
  void Initialize() override {}
  bool IsReady() const override { return true; }
  void ShowAchievements() override {}
  void ShowLeaderboards() override {}
  void SendAchievement(const AchievementRule& rule, const OnSuccess&) override {
    unlocked.push_back(engine::NameOf(rule.achievement));
  }
  void SendScore(const LeaderboardRule&, int64_t score, const OnSuccess&) override {
    scores.push_back(score);
  }
  std::vector<std::string> unlocked;
  std::vector<int64_t> scores;
};

struct AwardsTest : state::StateFixture {
  void Own(state::ItemObject& item, int amount = 1, bool isTemporary = false) {
    // The slot lives only for this call, which is enough because OnOwned reads it and keeps
    // nothing of it.
    state::InventorySlot slot(inventory, &item, amount);
    slot.SetTemporary(isTemporary);
    tracker.OnOwned(slot);
  }
  int Count(AchievementCounterType type) { return storage.GetData().GetCount(type); }

  state::Storage<GameServiceData> storage{"services.storage"};
  Service service;
  state::InventoryObject inventory;
  // Declared after the storage and the service, as it holds references to both and has to go
  // before them.
  AchievementsTracker tracker{
      storage, *engine::TheContent().Find<AchievementsManagerData>("settings/achievements"), service};
};

TEST_F(AwardsTest, OrdersUnlockTheirLevelsAndMakeLaterOnesHarder) {
  minigames::AdaptiveDifficultyProvider difficulty(
      storage, engine::TheContent().Find<core::AdaptiveDifficultyData>("settings/difficulty"));
  EXPECT_FLOAT_EQ(difficulty.GetOrderTimeMultiplier(AchievementCounterType::MissionTaxi), 1.6f);
  for (int i = 0; i < 10; ++i) tracker.IncrementCounterType(AchievementCounterType::MissionTaxi);
  // Ten orders bring exactly two levels, each sent once although the rules are checked after every
  // order.
  EXPECT_THAT(service.unlocked, ElementsAre("TaxiLevel1", "TaxiLevel2"));
  EXPECT_FLOAT_EQ(difficulty.GetOrderTimeMultiplier(AchievementCounterType::MissionTaxi), 1);
  // The last of the four jobs unlocks what needs all of them.
  for (auto job : {AchievementCounterType::MissionAmbulance, AchievementCounterType::MissionHunter,
                   AchievementCounterType::MissionKitchen})
    tracker.IncrementCounterType(job);
  // The last job first unlocks its own level through a counter rule, and the combination follows
  // in the same pass, so it stands last.
  EXPECT_EQ(service.unlocked.back(), "MiniGamesLevel1");
  Pass(1.2);
  // The unlocked name has to reach the stored text, not just the service.
  EXPECT_NE(Stored("services.storage").find("MiniGamesLevel1"), std::string::npos);
}

TEST_F(AwardsTest, ThingsCountOnceInALife) {
  state::WeaponObject pistol, fists;
  // The home keeps its default type, which has to be Realty for the count below.
  state::NonConsumableObject home, card;
  pistol.id = 12, home.id = 13, fists.id = 14, card.id = 15;
  fists.weaponCategory = core::WeaponCategory::Hand;
  card.nonConsumableType = state::NonConsumableType::Card;
  // Lent first, on purpose: had this noted the pistol's id, owning it afterwards would no longer
  // count.
  Own(pistol, 1, true);
  EXPECT_EQ(Count(AchievementCounterType::PurchaseGun), 0) << "it was only lent";
  for (state::ItemObject* item :
       std::initializer_list<state::ItemObject*>{&pistol, &pistol, &home, &fists, &card})
    Own(*item);
  EXPECT_EQ(Count(AchievementCounterType::PurchaseGun), 1);
  EXPECT_EQ(Count(AchievementCounterType::PurchaseHome), 1);
  tracker.OnMountainVisited("peak");
  tracker.OnMountainVisited("peak");
  EXPECT_EQ(Count(AchievementCounterType::VisitMountain), 1);
}

TEST_F(AwardsTest, MoneyFollowsTheBalanceAndItsBestIsSent) {
  state::ConsumableObject money;
  money.consumableType = state::ConsumableType::Money;
  // 999 is below the minimum and 1000 is sent. 1400 beats it by too little, 1500 by enough, and 20
  // is no record.
  for (int balance : {999, 1000, 1400, 1500, 20}) Own(money, balance);
  EXPECT_THAT(service.scores, ElementsAre(1000 * AchievementsTracker::MoneyMultiplier,
                                          1500 * AchievementsTracker::MoneyMultiplier));
  EXPECT_EQ(Count(AchievementCounterType::EarnMoney), 20);
  // The achievement stays though the balance has dropped to 20.
  EXPECT_TRUE(storage.GetData().HasAchievement(Achievement::MoneyLevel1));
}

}  // namespace
}  // namespace profile
