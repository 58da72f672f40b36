#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace core {

// Adverts. Cooldowns and leads in seconds.
class AdvertsServiceData : public engine::Asset {
 public:
  std::vector<std::string> rewarded, interstitial;  // ad unit identifiers
  std::string banner;
  bool bannerEnabled = true;
  int64_t bannerShowCooldown = 300;
  bool interEnabled = true;
  InterStyle interStyles = InterStyle::None;
  int64_t interCooldownFirstRun = 240;   // in the first session
  int64_t interCooldownRepeatRun = 120;  // in all others
  int64_t interCooldownBetween = 240;
  int64_t interCooldownRewarded = 0;  // after a rewarded advert
  int64_t rwPickupDrivingCooldown = 5;
  bool rwPaidCancelledAsCompleted = false;
  bool hideBannerOnLoad = true;
  int64_t interPreloadLead = 60;  // an interstitial is fetched so long before it is due
  bool interPreloadInMenu = true;
  bool bannerStateOn = true;  // off: no banner ever
  void Fields(engine::Archive& a) override;
};

class ConsentServiceData : public engine::Asset {
 public:
  std::string privacyUrl, termsUrl;
  void Fields(engine::Archive& a) override;
};

// Where the community meets, and what is shared there.
class MediaServiceData : public engine::Asset {
 public:
  std::string linkYoutube, linkDiscord, linkTelegram;
  std::string linkGoogleStore;
  WordIDs shareMessageText = kEmptyWord;
  WordIDs disclaimerAndroid = kEmptyWord;
  void Fields(engine::Archive& a) override;
};

struct AdaptiveOrderDifficulty {
  int orderNum = 0;          // from this order of the player on
  float timeMultiplier = 1;  // he gets so much of the time
  void Fields(engine::Archive& a);
};
class AdaptiveDifficultyData : public engine::Asset {
 public:
  std::vector<AdaptiveOrderDifficulty> orders;  // orderNum ascending; the last that fits counts
  void Fields(engine::Archive& a) override;
};

class ScreenResolutionData : public engine::Asset {
 public:
  float multiplier = 0.9f;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
