#include "game/core/config/config_provider.h"

#include <gmock/gmock.h>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/core/config/service_container_data.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/state/inventory/items.h"

namespace core {
namespace {

using testing::ElementsAre;

struct ConfigProviderTest : testing::Test {
  engine::test::TestEngine engine;
  ServiceContainerData& data = *engine::TheContent().Find<ServiceContainerData>("ServiceContainerData");
};

TEST_F(ConfigProviderTest, GathersWhatTheAssetsSay) {
  ConfigProvider provider(data);
  const Config& config = *ConfigProvider::Config;
  EXPECT_EQ(config.ShowMenuSession, 2);
  EXPECT_EQ(config.WorldCellUnloadRadius, 0);
  EXPECT_EQ(config.SpawnConfig.pedestrians.totalSpawnLimit, 25);
  EXPECT_EQ(config.SpawnConfig.vehicles.totalSpawnLimit, 14);
  EXPECT_EQ(config.DetectionConfig.detectors.at(0).distance, 28);
  EXPECT_EQ(config.WantedConfig.rules.size(), 6u);
  EXPECT_EQ(config.WantedConfig.rules.at(1).npcList.at(0).units.at(0), "units/patrolman");
  EXPECT_THAT(config.HamsterConfig.actionsPerKey, ElementsAre(5, 7, 9, 9));
  EXPECT_THAT(config.MiniGameConfig.taxi.rewardsLevels, ElementsAre(2, 4, 7));
  EXPECT_TRUE(config.MiniGameConfig.kitchen.rewardsLevels.empty());
  EXPECT_EQ(config.MiniGameConfig.kitchen.levels.back().xp, 500);
  EXPECT_FLOAT_EQ(config.MiniGameConfig.kitchen.levels.back().multiplier, 2.5f);
  auto* inventory = engine::TheContent().Find<state::InventorySettings>("inventory/settings");
  for (int id : config.PremiumConfig.rentItems) EXPECT_TRUE(inventory->GetById(id));
}

TEST_F(ConfigProviderTest, PicksEachSegmentByItsNameAndRefusesADoubtfulOne) {
  shop::SegmentationSettingsData& segments = *data.segmentationSettingsData;
  {
    ConfigProvider provider(data);
    EXPECT_FALSE(ConfigProvider::Config->SegmentationSegments.iap.adBannerEnabled);
    EXPECT_EQ(ConfigProvider::Config->SegmentationSegments.adRwLow.adInterstitialCooldownBetween, 600);
  }
  EXPECT_EQ(ConfigProvider::Config, nullptr);
  segments.segments.push_back(segments.segments.front());
  EXPECT_THROW(ConfigProvider{data}, engine::ArgumentError);
  segments.segments.clear();
  EXPECT_THROW(ConfigProvider{data}, engine::KeyNotFound);
}

TEST_F(ConfigProviderTest, IsReadyEvenWhenAListenerFails) {
  ConfigProvider provider(data);
  provider.OnConfigUpdatedEvent.Add([] { throw engine::InvalidOperation("no config for me"); });
  engine::test::ExpectLog("no config for me");
  provider.LoadConfig().Forget();
  EXPECT_TRUE(ConfigProvider::IsReady);
}

}  // namespace
}  // namespace core
