#include <gtest/gtest.h>

#include "engine/testing/game_run.h"
#include "game/core/start/start_in_menu.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/reports.h"

namespace services {
namespace {

using game::test::Reports;

TEST(AdvertReportsTest, TellWhatBecomesOfAnAdvert) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  game::test::FakeAdverts network;
  core::ProviderContainer& services = *core::ProviderContainer::Instance;
  services.SaveMachine->AdvertsStorage->GetData().rewardedComplete = 2;
  auto watch = [&](bool isWatched) {
    services.AdvertsProvider->ShowRewarded("fill_nitro", {});
    isWatched ? network.Watch() : network.BreakOff();
  };
  watch(true);
  EXPECT_EQ(Reports::Named("rv_completed").back()["count"].AsInt(), 3);
  EXPECT_EQ(Reports::Named("rv_viewed_3", Journal::Firebase).size(), 1u);
  EXPECT_EQ(Reports::Named("ad_impression", Journal::Firebase).size(), 1u);
  watch(false);
  EXPECT_EQ(Reports::Named("rv_canceled").back()["placement"].AsText(), "fill_nitro");

  network.hasRewarded = false, network.hasInterstitials = true;
  watch(true);
  EXPECT_EQ(Reports::Named("int_completed").back()["is_rewarded"].AsInt(), 1);
  EXPECT_EQ(Reports::Named("rv_completed").size(), 1u);

  // What it brings is told to two services, in the forms of each.
  int revenues = 0, attributed = 0;
  for (const Journal::Entry& entry : Reports::Journal().Entries()) {
    revenues += entry.Call == "ReportAdRevenue";
    attributed += entry.Call == "logAdRevenue" && entry.Json.find("\"country\":\"ZZ\"") != std::string::npos;
  }
  EXPECT_EQ(revenues, 2);
  EXPECT_EQ(attributed, 2);
}

}  // namespace
}  // namespace services
