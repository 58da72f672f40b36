#pragma once
// To which group of players this one belongs.

#include <cstdint>
#include <string>

namespace shop {

struct SegmentationData {
  std::string currentSegment;
  // Unix seconds from which these adverts are allowed again; 0: not set.
  int64_t dateInterstitialActivation = 0, dateBannerActivation = 0;

  template <class A>
  void Fields(A& a) {
    a("currentSegment", currentSegment);
    a("dateInterstitialActivation", dateInterstitialActivation, engine::LongWait);
    a("dateBannerActivation", dateBannerActivation, engine::LongWait);
  }
  void SetSegment(std::string segment) { currentSegment = std::move(segment); }
  void SetDateInterstitialActivation(int64_t date) { dateInterstitialActivation = date; }
  void SetDateBannerActivation(int64_t date) { dateBannerActivation = date; }
};

}  // namespace shop
