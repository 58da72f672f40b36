#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

// How adverts are shown to one group of players. Cooldowns in seconds.
struct SegmentData {
  bool enabled = false;
  bool useTimers = false;
  std::string name;
  bool adInterstitialEnabled = true;
  int adInterstitialCooldownBetween = 240;
  int adInterstitialCooldownRepeatRun = 120;
  bool adBannerEnabled = true;
  void Fields(engine::Archive& a);
};
struct SegmentRemoteData {
  bool enabled = false;
  bool useTimers = false;
  bool adInterstitialEnabled = false;
  int adInterstitialCooldownBetween = 0;
  int adInterstitialCooldownRepeatRun = 0;
  bool adBannerEnabled = false;
};
struct SegmentationConfig {
  int sessionNumber = 0;
  int playtime = 0;                                             // minutes
  float countAdvertisementHigh = 0, countAdvertisementLow = 0;  // rewarded adverts a minute
  float countDaysInterstitialDisabled = 0, countDaysBannerDisabled = 0;
  bool triggerPaid = false;
};
struct SegmentationSegments {
  SegmentRemoteData iap, adRwHigh, adRwLow, adRwRegular;
};

class SegmentationSettingsData : public engine::Asset {
 public:
  bool active = true;            // segmentation enabled
  int sessionNumber = 3;         // first session in which automatic segmentation runs
  int segmentationPlaytime = 5;  // period in playtime minutes of the minute-driven evaluation
  // rewarded ads per playtime minute at or above which the segment is "ad_rw_high"
  float countAdvertisementHigh = 10;
  // rewarded ads per playtime minute at or below which the segment is "ad_rw_low"
  float countAdvertisementLow = 5;
  // days without interstitials after a timer-using segment is set
  float countDaysInterstitialAdvertisingDisabled = 2;
  float countDaysBannerAdvertisingDisabled = 1;  // days without banners after a timer-using segment is set
  bool triggerPaid = true;            // count paid rewarded ads (true) or completed rewarded ads (false)
  std::vector<SegmentData> segments;  // one record per segment name
  const SegmentData& GetSegment(const std::string& name) const;  // throws KeyNotFound
  void Check(const std::function<void(std::string)>& report) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
