#pragma once
// The interstitials of this run, so that what the network tells late finds the request it belongs to.

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace services {

struct InterstitialRequest {
  std::string Id, Placement;
  std::string SdkPlacement;  // the network's name for it: one of its own when it stands in for a reward
  std::string Unit;
  bool IsRewarded = false;  // it stands in for an advert with a reward
  bool Displayed = false;
  bool Finished = false;              // closed, failed or timed out
  bool IsGiven = false;               // the reward that it stands in for
  bool CounterHidden = false;         // it has hidden the countdown
  bool RestartCounterOnLoad = false;  // which waits for the next loaded interstitial
  float RequestedAt = 0;              // seconds of unscaled time
  std::function<void()> OnRewarded, OnCancel;
};
using InterstitialRequestPtr = std::shared_ptr<InterstitialRequest>;

class InterstitialRequests {
 public:
  static constexpr size_t Limit = 128;

  // In the place of one with the same unit and placement. When there are too many, the oldest goes, but never `current`
  // nor one that hides the countdown.
  void Remember(const InterstitialRequestPtr& request, const InterstitialRequestPtr& current);
  InterstitialRequestPtr Find(const std::string& unit, const std::string& sdkPlacement) const;  // or null
  const std::vector<InterstitialRequestPtr>& All() const { return _all; }  // in the order in which they came

 private:
  std::vector<InterstitialRequestPtr> _all;
};

}  // namespace services
