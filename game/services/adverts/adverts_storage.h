#pragma once
// How many adverts the player has seen.

#include <atomic>
#include <cstdint>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace services {

struct AdvertsStorage {
  int64_t bannerCooldown = 0;  // Unix seconds at which the banner's cool-down began
  int rewardedComplete = 0;    // watched to the end
  int rewardedPaid = 0;        // with a reported revenue; count up with IncrementRewardedPaid
  int interstitialComplete = 0;
  double rewardedRevenue = 0, interstitialRevenue = 0;

  template <class A>
  void Fields(A& a) {
    core::SavedTime(a, "bannerCooldown", bannerCooldown);
    a("rewardedComplete", rewardedComplete, engine::Count);
    a("rewardedPaid", rewardedPaid, engine::Count);
    a("interstitialComplete", interstitialComplete, engine::Count);
    a("rewardedRevenue", rewardedRevenue, engine::AtLeast(0));
    a("interstitialRevenue", interstitialRevenue, engine::AtLeast(0));
  }
  // From any thread.
  int IncrementRewardedPaid() { return ++std::atomic_ref(rewardedPaid); }
};

}  // namespace services
