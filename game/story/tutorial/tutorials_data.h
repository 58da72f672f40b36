#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {

struct FloatPair {
  std::string Key;
  float Value = 0;
  void Fields(engine::Archive& a);
};
struct IntPair {
  std::string Key;
  int Value = 0;
  void Fields(engine::Archive& a);
};
struct TutorialRemoteConfig {
  static constexpr const char* FloatKeyPopupsActivationDelay = "popups_activation_delay";
  static constexpr const char* FloatKeyInterstitialActivationDelay = "interstitial_activation_delay";
  static constexpr float FloatDefaultPopupsActivationDelay = 15;        // seconds
  static constexpr float FloatDefaultInterstitialActivationDelay = 10;  // seconds
  std::vector<FloatPair> floatValues = {
      {FloatKeyPopupsActivationDelay, FloatDefaultPopupsActivationDelay},
      {FloatKeyInterstitialActivationDelay, FloatDefaultInterstitialActivationDelay}};
  std::vector<IntPair> intValues;
  void Fields(engine::Archive& a);
};

// Not built yet: the tutorials themselves.
class TutorialsData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace story
