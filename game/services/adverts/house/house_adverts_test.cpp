#include "game/services/adverts/house/house_adverts.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/device/service_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/testing/street_ready.h"

namespace services {
namespace {

struct HouseAdvertsTest : testing::Test {
  HouseAdvertsTest() {
    core::BeginInMenu();
    run.WaitForScene("MainMenu");
    HouseAdverts::isOpen = true;
    provider = core::ProviderContainer::Instance->AdvertsProvider;
    run.WaitFor(
        "an advert", [this] { return provider->IsRewardedAvailable(); }, 2);
  }
  void Ask() {
    provider->ShowRewarded(
        "fill_nitro", [this] { story += "reward "; }, [this] { story += "nothing "; });
  }
  bool IsUp() const { return engine::TheUi().FindElement("Advert") != nullptr; }

  engine::test::GameRun run;
  AdvertsProvider* provider = nullptr;
  std::string story;
};

TEST_F(HouseAdvertsTest, ACardPaysWhoStays) {
  Ask();
  run.Seconds(5);
  run.Tap("CloseAdvert");
  run.Seconds(0.2);
  EXPECT_EQ(std::exchange(story, {}), "nothing ");
  EXPECT_FALSE(IsUp());

  int clicks = 0;
  provider->OnAdClickedEvent.Add([&](const AdEvent&) { ++clicks; });
  Ask();
  run.Seconds(4);
  run.Tap("Actors");
  run.Seconds(4.8);
  EXPECT_EQ(story, "") << "he has it when the card has closed";
  EXPECT_TRUE(IsUp());
  run.Seconds(0.4);
  EXPECT_FALSE(IsUp());
  EXPECT_EQ(std::exchange(story, {}), "reward ");
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(provider->GetStorageData().rewardedPaid, 1);
  EXPECT_EQ(engine::TheClock().TimeScale(), 1);
}

TEST_F(HouseAdvertsTest, NoBrandComesTwiceInARow) {
  std::string before, brand;
  provider->OnAdDisplayedEvent.Add([&](const AdEvent& event) { brand = event.CreativeIdentifier; });
  for (int i = 0; i < 15; ++i) {
    Ask();
    EXPECT_NE(brand, std::exchange(before, brand));
    run.Seconds(0.1);
    run.Tap("CloseAdvert");
    run.Seconds(0.7);
  }
}

TEST_F(HouseAdvertsTest, APauseCanBeLeftAfterThreeSeconds) {
  run.Seconds(1210);
  provider->ShowInterstitial("map_close", nullptr);
  run.Seconds(2.8);
  EXPECT_THROW(engine::TheUi().TapPoint("CloseAdvert"), engine::InvalidOperation);
  run.Tap("CloseAdvert");
  run.Seconds(0.2);
  EXPECT_FALSE(IsUp());
  EXPECT_EQ(provider->GetStorageData().interstitialComplete, 1);
}

TEST(HouseAdvertsInTheStreetTest, WhoSitsThroughAPauseGetsTheGiftThatTheSignHasShown) {
  engine::test::GameRun run;
  engine::TheContent().Find<core::AdvertsServiceData>("settings/adverts")->interCooldownFirstRun = 20;
  shop::AdvertsGiftsData gifts;
  gifts.data = {engine::TheContent().Find<shop::GiftDayItem>("GiftDayItem 1")};
  engine::TheContent().Find<shop::GiftsServiceData>("settings/gifts")->advertsGifts = {&gifts};
  game::test::WaitForStreet(run);
  HouseAdverts::isOpen = true;
  run.Seconds(22);
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  std::string given;
  game.GiftsController->OnLootPickedEvent.Add(
      [&](const shop::GiftDayItem& gift) { given = gift.CountOrDescription(); });
  game.PlayerHandler->GetPlayerInputManager()->TriggerPhoneDown();
  run.Tap("PhoneOff");
  const std::string shown =
      run.WaitForElement("BreakSign", 5).Find("GiftCount")->Require<engine::Label>().Text();
  EXPECT_FALSE(shown.empty());
  run.WaitForElement("Advert", 4);
  run.Seconds(3.1);
  run.Tap("CloseAdvert");
  run.Seconds(0.2);
  EXPECT_EQ(given, shown);
  EXPECT_EQ(engine::TheClock().TimeScale(), 1);

  game.PlayerHandler->GetPlayerInputManager()->TriggerPhoneDown();
  run.Tap("PhoneOff");
  run.Seconds(1);
  EXPECT_FALSE(engine::TheUi().FindElement("BreakSign")) << "the next one comes ten minutes later";
}

}  // namespace
}  // namespace services
