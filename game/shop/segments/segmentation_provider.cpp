#include "game/shop/segments/segmentation_provider.h"

#include "game/core/config/config_provider.h"

namespace shop {

SegmentRemoteData SegmentationProvider::GetConfigSettings() const {
  return core::ConfigProvider::Config->AdConfig.DefaultSegmentRemoteData();
}

}  // namespace shop
