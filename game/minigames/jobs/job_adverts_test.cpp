// What the jobs do with adverts, once there are any.

#include <gtest/gtest.h>

#include "engine/ui/ui.h"
#include "game/core/config/config_provider.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/street_watch.h"

namespace minigames {
namespace {

using game::test::FakeAdverts;
using game::test::JobShift;
using services::AdvertsPlacements;
constexpr auto kTaxi = core::MiniGameType::Taxi;

TEST(JobAdvertsTest, AdvertsUnlockTheTaxiDoubleItsFareAndRepairIt) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  JobShift shift(run);
  TaxiState& taxi = shift.jobs.TaxiState;
  FakeAdverts adverts;
  auto& config = const_cast<core::Config*>(core::ConfigProvider::Config)->MiniGameConfig;
  config.isUnlockerEnabled = true;
  config.maxRewardsMultiplier = 2;
  shift.game.ProviderContainer->ConfigProvider->OnConfigUpdatedEvent();

  // The job waits for an advert that is watched to its end.
  ASSERT_TRUE(shift.Take("units/taxi"));
  engine::Node& car = *shift.walker.Player().GetCurrentVehicle()->GetVehicleGo();
  ASSERT_EQ(adverts.showing, AdvertsPlacements::MiniGameRewardUnlocker(kTaxi));
  adverts.BreakOff();
  run.Seconds(1);
  EXPECT_FALSE(taxi.IsActive());
  run.Tap("Exit");
  run.Seconds(1);
  ASSERT_TRUE(shift.driver.GetIn(car));
  ASSERT_TRUE(adverts.showing);
  adverts.Watch();
  run.WaitFor(
      "the first passenger", [&] { return taxi.IsDelivering(); }, 4);
  EXPECT_TRUE(shift.jobs.AmbulanceState.IsLocked);

  // Each advert adds the fare once more, up to the limit.
  shift.Appear(taxi.Order()->Destination.Transform->Position());
  run.Tap("Multiply");
  ASSERT_EQ(adverts.showing, AdvertsPlacements::MiniGameRewardMultiply(kTaxi));
  adverts.BreakOff();
  run.Tap("Multiply");
  adverts.Watch();
  run.Seconds(0.5);
  EXPECT_FALSE(engine::TheUi().FindElement("Multiply"));
  const OrderCompleteData order = *shift.completed;
  const int money = shift.Money() + 2 * (order.Price + order.Bonus);
  const int tokens = shift.game.InventoryMachine->GetTokenAmount() + 2 * order.Token;
  run.Tap("Continue");
  EXPECT_EQ(shift.Money(), money);
  EXPECT_EQ(shift.game.InventoryMachine->GetTokenAmount(), tokens);
  EXPECT_EQ(shift.game.MasteringHandler->GetCurrentLevelSumXp(kTaxi),
            2 * shift.game.MasteringHandler->GetXpByStars(kTaxi, order.Stars));

  // A repair for nothing.
  run.Seconds(1);
  scene::IDamage& health = *taxi.GetVehicle()->GetDamageSystem();
  health.DoDamage(health.GetHealth() - health.GetMaxHealth() / 6, nullptr, false);
  const auto broken = health.GetHealth();
  run.Tap("RepairJobVehicleForFree");
  ASSERT_TRUE(adverts.showing);
  adverts.BreakOff();
  EXPECT_EQ(health.GetHealth(), broken);
  run.Tap("RepairJobVehicleForFree");
  adverts.Watch();
  EXPECT_EQ(health.GetHealth(), health.GetMaxHealth());
  EXPECT_TRUE(taxi.IsSearching());
  EXPECT_EQ(shift.Money(), money);
}

}  // namespace
}  // namespace minigames
