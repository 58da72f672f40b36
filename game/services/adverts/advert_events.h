#pragma once
// What the adverts service tells of its adverts.

#include <string>

#include "engine/data/enum.h"

namespace services {

enum class AdFormatType { Rewarded = 1, Interstitial = 2, Banner = 3 };

// A step of one advert, with all that the network says of it.
struct AdEvent {
  std::string AdPlatform, AdUnitIdentifier, AdFormat, NetworkName, NetworkPlacement, Placement, SdkPlacement,
      CreativeIdentifier;
  double Revenue = 0;
  std::string RevenuePrecision, DspName, AdCurrency;
  services::AdFormatType AdFormatType = services::AdFormatType::Rewarded;
  bool IsRewarded = false;  // an interstitial in the place of an advert with a reward
  std::string RequestId;
};

struct AdCompleteEvent {
  bool IsRewarded = false;  // an interstitial in the place of an advert with a reward
  std::string RequestId, Placement;
  int Count = 0;       // of all that were watched
  double Revenue = 0;  // of all that were watched
  std::string Unit;
};

struct AdCancelEvent {
  std::string Placement, Unit;
  bool Paid = false;
};

struct AdPaidEvent {
  std::string Placement;
  int Count = 0;  // of all that were paid
  std::string Unit;
};

// A step of an interstitial that stands in for an advert with a reward.
struct AdFallbackEvent {
  std::string RequestId, Placement, Unit, Action, Reason;
  int ErrorCode = 0;
  float Duration = 0;  // seconds since it was asked for
};

}  // namespace services
