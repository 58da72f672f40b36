// Which offers come by themselves, when, and how often.

#include "engine/engine.h"
#include "game/shop/offers/game_start_offers_handler.h"
#include "game/shop/offers/offer_impression_provider.h"
#include "game/shop/offers/offer_impression_storage.h"
#include "game/shop/purchases/shop_fixture.h"

namespace shop::test {
namespace {

struct Routines : core::ICoroutineHandler {
  engine::RoutineHandle StartCoroutine(engine::Routine routine) override {
    return engine::TheRoutines().Start(std::move(routine), nullptr);
  }
  void StopCoroutine(engine::RoutineHandle handle) override { engine::TheRoutines().Stop(handle); }
};

struct OfferImpressionsTest : Shop {
  OfferImpressionsTest() {
    core::ConfigProvider::Config->ShowOfferSession = 0;
    GameStartOffersHandler::isOpen = true;  // a test before may have closed it
    provider.AddListeners();
  }
  ~OfferImpressionsTest() override { provider.RemoveListeners(); }
  int Shown(const std::string& offer) const {
    return provider.GetImpressionsCount(Product("offer_" + offer));
  }
  void Minute(int minute) { session.OnSessionMinuteChangedEvent(minute); }

  Routines routines;
  bool isBusy = false, isAtLeisure = true;
  OfferImpressionData rules = Find<OfferImpressionData>("settings/offer_impressions");
  OfferImpressionProvider provider{{*save.OfferImpressionStorage, rules, tutorial, routines, shop,
                                    registration, session, inventory, [this] { return isBusy; },
                                    [this] { return isAtLeisure; }}};
};

TEST_F(OfferImpressionsTest, TheyTakeTurnsAsTimeGoesBy) {
  constexpr int64_t kPause = 43'201;
  Minute(1);
  EXPECT_EQ(Shown("night_shift"), 0) << "he has only just begun";
  isBusy = true;
  Minute(2);
  EXPECT_EQ(Shown("night_shift"), 0);
  isBusy = false;
  Minute(3);
  EXPECT_EQ(Shown("night_shift"), 1);
  SetDate(kPause - 1);
  Minute(4);
  EXPECT_EQ(Shown("long_shot"), 0);
  for (int i = 1; i <= 10; ++i) {
    SetDate(i * kPause);
    Minute(4);
  }
  EXPECT_EQ(Shown("night_shift"), 3);
  EXPECT_EQ(Shown("long_shot"), 3);
  EXPECT_EQ(Shown("island_hopper"), 3);
}

TEST_F(OfferImpressionsTest, DebtsBringOneAndWhatIsHisNeverComes) {
  inventory.ChangeMoneyAmount(-Has("money") - 1);
  EXPECT_EQ(Shown("helping_hand"), 1) << "what he can pay for without money";
  rules.rules = {
      {.product = &Product("offer_night_shift"), .offerTrigger = OfferTriggerEvent::NegativeBalance},
      {.product = &Product("offer_long_shot"), .offerTrigger = OfferTriggerEvent::NegativeBalance}};
  Set("money", 10);
  EXPECT_EQ(Shown("night_shift"), 0);
  inventory.ChangeMoneyAmount(-15);
  EXPECT_EQ(Has("money"), -5) << "a debt is not forgotten";
  EXPECT_EQ(Shown("night_shift"), 1);
  inventory.ChangeMoneyAmount(2);
  EXPECT_EQ(Shown("night_shift"), 1);
  Set("revolver", 1);
  inventory.ChangeMoneyAmount(-2);
  EXPECT_EQ(Shown("night_shift"), 1);
  EXPECT_EQ(Shown("long_shot"), 1);
}

TEST_F(OfferImpressionsTest, WhoDrivesOrFightsGetsHisLaterUnlessItsReasonHasGone) {
  core::ConfigProvider::Config->NewMonetizationData.OffersShowsMaxPerSession =
      0;  // there is no street to open it
  for (const bool hasPaid : {true, false}) {
    isAtLeisure = false;
    inventory.ChangeMoneyAmount(-Has("money") - 10);
    engine.Seconds(5);
    EXPECT_EQ(Shown("helping_hand"), 0);
    if (hasPaid) Set("money", 10);
    isAtLeisure = true;
    engine.Seconds(1);
    EXPECT_EQ(Shown("helping_hand"), hasPaid ? 0 : 1);
  }
}

}  // namespace
}  // namespace shop::test
