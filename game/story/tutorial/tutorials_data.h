#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {

class TutorialData;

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
      {"main_swipeLenght", 25},
      {"main_waitTime", 6},
      {FloatKeyPopupsActivationDelay, FloatDefaultPopupsActivationDelay},
      {FloatKeyInterstitialActivationDelay, FloatDefaultInterstitialActivationDelay}};
  std::vector<IntPair> intValues = {{"main_swipeDirections", 2}, {"main_enemiesCount", 3}};

  float GetFloat(const std::string& key, float otherwise) const;
  int GetInt(const std::string& key, int otherwise) const;
  void Fields(engine::Archive& a);
};

class TutorialsData : public engine::Asset {
 public:
  std::vector<TutorialData*> Tutorials;
  TutorialData* WelcomeTutorial = nullptr;  // of the first session; may be none
  void Fields(engine::Archive& a) override;
};

}  // namespace story
