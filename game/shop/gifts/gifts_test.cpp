// What gifts give, and which of them waits on which day.

#include <gmock/gmock.h>

#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/engine.h"
#include "engine/testing/expect_log.h"
#include "game/core/device/review_provider.h"
#include "game/core/start/provider_container.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/purchases/shop_fixture.h"
#include "game/state/storage/trade_trial.h"

namespace shop::test {
namespace {

using testing::ElementsAre;
using enum GiftState;

struct GiftsTest : Shop {
  std::vector<GiftState> States() {
    std::vector<GiftState> states;
    for (const GiftData& row : gifts.CreateOrderedGifts()) states.push_back(row.State);
    return states;
  }
  // As the gifts' window does it.
  void Take() {
    const int day = gifts.GetCurrentDay();
    gifts.ApplyGifts(*gifts.GetDailyItem(day), 1, true);
    save.GiftsStorage->GetData().lastDay = day;
    save.GiftsStorage->GetData().lastReceivedTime = engine::TheClock().UnixSeconds();
  }
  static state::ItemObject* Item(const char* name) { return &Find<state::ItemObject>(name); }
};

TEST_F(GiftsTest, SevenDaysBringAWeaponAndGoldHoweverLongHeStaysAway) {
  EXPECT_THAT(States(), ElementsAre(Ready, Next, Future, FutureVisible, Future, Future, FutureVisible));
  const int money = Has("money"), light = Has("ammo_light");
  int64_t now = 0;
  for (int day = 1; day <= 7; ++day) {
    Take();
    if (day == 7) break;
    SetDate(now + 86'399);
    EXPECT_EQ(States()[size_t(day)], Progress);
    SetDate(now += day == 3 ? 10 * 86'400 : 86'400);
    EXPECT_EQ(States()[size_t(day)], Ready);
  }
  EXPECT_FALSE(gifts.HasGifts());
  EXPECT_EQ(gifts.GetDailyItem(8), nullptr);
  EXPECT_EQ(Has("money") - money, 8500);
  EXPECT_EQ(Has("ammo_light") - light, 60);
  EXPECT_EQ(Has("ammo_heavy"), 90);
  EXPECT_EQ(Has("token"), 25);
  EXPECT_EQ(Has("gold"), 10);
  EXPECT_EQ(Has("balloon_gun"), 1);

  events.OnGotLastDailyReward();
  for (const ProductItemData* drop : data.shopData->dailyDropCategory->products)
    EXPECT_EQ(timers.GetRemainingTime(drop->productTimer->id), drop->productTimer->cooldown);
}

TEST_F(GiftsTest, AClockThatOnceStoodAheadOnlyStartsTheWaitAnew) {
  SetDate(3 * 365 * 86'400ll);
  Take();
  SetDate(0);
  EXPECT_EQ(States()[1], Progress);
  SetDate(86'400);
  EXPECT_EQ(States()[1], Ready);
}

TEST_F(GiftsTest, WhatADamagedRecordNoLongerTellsCountsAsTaken) {
  engine::test::ExpectLogs("is damaged");
  for (const char* record : {"{", R"({"lastDay":2,"lastReceivedTime":"x"})", R"({"lastReceivedTime":-5})",
                             R"({"lastDay":"x","lastReceivedTime":0})", R"({"lastDay":2})"}) {
    SetDate(0);
    engine::ThePreferences().Set("gifts.storage", engine::EncodeBase64(record));
    save.GiftsStorage->TryLoad();
    EXPECT_FALSE(gifts.HasReadyGift()) << record;
    SetDate(86'400);
    EXPECT_TRUE(gifts.HasReadyGift()) << record;
  }
}

TEST_F(GiftsTest, GivesEveryKindOfThingAndKnowsWhatIsHis) {
  auto gift =
      GiftDayItem::Create("all", {{Item("items/money"), 500}, {&Find<engine::Asset>("products/pico"), 1}});
  EXPECT_FALSE(gifts.IsOwned(gift.get()));
  const int money = Has("money");
  gifts.ApplyGifts(*gift, 2, false);
  EXPECT_EQ(Has("money") - money, 1000);
  EXPECT_EQ(Has("pico"), 1);
  EXPECT_TRUE(gifts.IsOwned(gift.get()));
  EXPECT_FALSE(gifts.IsOwned(GiftDayItem::Create("money", {{Item("items/money"), 5}}).get()));
  EXPECT_FALSE(gifts.IsOwned(GiftDayItem::Create("nothing", {}).get()));
  EXPECT_THROW(gifts.ApplyGifts(*GiftDayItem::Create("broken", {{nullptr, 1}}), 1, false),
               engine::InvalidOperation);
}

TEST_F(GiftsTest, RoundsAreAGiftOnlyForWhoHasTheirWeapon) {
  const auto& bolts = Find<GiftDayItem>("gifts/advert_bolts");
  EXPECT_FALSE(gifts.IsUseful(bolts));
  inventory.AddItem(Item("items/crossbow"), 1);
  EXPECT_TRUE(gifts.IsUseful(bolts));
}

TEST_F(GiftsTest, AWeaponsCornerShowsItsRoundsOrTheOnlyOtherThing) {
  const DayContent gun{Item("items/smg"), 1}, money{Item("items/money"), 50}, gold{Item("items/gold"), 5};
  const DayContent own{static_cast<state::WeaponObject*>(Item("items/smg"))->ammunitionType, 60};
  for (const auto& [contents, expected] : {std::pair{std::vector{gun, own, money}, 60},
                                           {{gun, money}, 50},
                                           {{gun, money, gold}, 0},
                                           {{money}, 0}}) {
    state::ItemObject* companion = nullptr;
    int count = 0;
    EXPECT_EQ(GiftDayItem::Create("", contents)->TryGetWeaponCompanion(companion, count), expected > 0);
    EXPECT_EQ(count, expected);
  }
}

}  // namespace
}  // namespace shop::test
