#include "game/shop/segments/segmentation_settings_data.h"

#include "engine/base/errors.h"
#include "engine/data/archive.h"

ENGINE_ASSET(shop::SegmentationSettingsData);

namespace shop {

void SegmentData::Fields(engine::Archive& a) {
  a("enabled", enabled)("useTimers", useTimers)("name", name)("adInterstitialEnabled", adInterstitialEnabled)(
      "adInterstitialCooldownBetween", adInterstitialCooldownBetween)(
      "adInterstitialCooldownRepeatRun", adInterstitialCooldownRepeatRun)("adBannerEnabled", adBannerEnabled);
}
void SegmentationSettingsData::Fields(engine::Archive& a) {
  a("active", active)("sessionNumber", sessionNumber)("segmentationPlaytime", segmentationPlaytime)(
      "countAdvertisementHigh", countAdvertisementHigh)("countAdvertisementLow", countAdvertisementLow)(
      "countDaysInterstitialAdvertisingDisabled", countDaysInterstitialAdvertisingDisabled)(
      "countDaysBannerAdvertisingDisabled", countDaysBannerAdvertisingDisabled)("triggerPaid", triggerPaid)(
      "segments", segments);
}

const SegmentData& SegmentationSettingsData::GetSegment(const std::string& name) const {
  const SegmentData* found = nullptr;
  for (const SegmentData& segment : segments) {
    if (segment.name != name) continue;
    if (found) throw engine::ArgumentError("The segment " + name + " is there twice.");
    found = &segment;
  }
  if (!found) throw engine::KeyNotFound("There is no segment " + name + ".");
  return *found;
}
void SegmentationSettingsData::Check(const std::function<void(std::string)>& report) const {
  for (const char* name : {"iap", "ad_rw_high", "ad_rw_low", "ad_rw_regular"}) {
    try {
      GetSegment(name);
    } catch (const engine::Error& error) {
      report(error.what());
    }
  }
}

}  // namespace shop
