#include "game/core/config/service_container_data.h"

#include <gtest/gtest.h>

#include "engine/testing/expect_log.h"
#include "game/wanted/zones/zones_settings.h"

namespace core {
namespace {

TEST(ServiceContainerDataTest, ReportsWhoReadsADeferredAssetTooEarlyOnce) {
  ServiceContainerData data;
  engine::test::ExpectLog("[DeferredConfigs] ZonesSettings accessed before deferred configs are ready");
  EXPECT_EQ(data.ZonesSettings(), nullptr);
  EXPECT_EQ(data.ZonesSettings(), nullptr);
  wanted::ZonesSettings zones;
  data.SetDeferredConfigs(nullptr, &zones, nullptr);
  EXPECT_EQ(data.ZonesSettings(), &zones);
}

}  // namespace
}  // namespace core
