#pragma once
// Auto quality: which profile suits this device, and when to try another. Profiles are ordered from the best
// to the plainest, so a higher index is a lower quality.

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/settings/settings_data.h"

namespace core {

class AdaptiveQualityProvider : public engine::Tracked {
 public:
  explicit AdaptiveQualityProvider(SettingsProvider& settingsProvider);
  void Initialize();  // the first profile, when Auto is chosen
  void AddListeners();
  void RemoveListeners();
  void OnQualityChanged(int level);

  engine::Event<const QualityProfile&> OnAdaptiveQualityProfileChanged;

  bool IsEnabled() const;
  bool IsInitialized() const { return _qualityProfileIndex >= 0; }
  bool IsRequestedQualityProfile() const { return _requestedQualityProfileIndex != _qualityProfileIndex; }
  bool CanUpgradeQuality() const {
    return _qualityProfileIndex > 0 && _qualityProfileIndex == _maximalProfileIndex;
  }
  const QualityProfile& GetQualityProfile() const;  // named "off" before the first one
  const std::string& GetQualityProfileName() const { return GetQualityProfile().name; }
  bool IsLowQuality() const { return GetQualityProfile().lowQuality; }
  bool IsBannedEnabled() const;  // the advert banner may show

  // Measured frames per second: at the configured percentile, on average, the worst, the median.
  void SetFPSRate(float rate, float avg, float min, float med);
  float GetFPSRate() const { return _fpsRate; }
  float GetFPSAvgRate() const { return _fpsAvgRate; }
  float GetPercentileMultiplier() const;

  struct Decision {
    bool triedUpgrade = false, upgradeFailed = false;
  };
  // After a measurement: one profile down, one up, or stay.
  Decision SelectQualityProfile(bool canUpgrade);
  // Requests the first profile from this one on that suits the device, else the last.
  void SelectQualityProfile(int startIndex);
  void SelectQualityProfileDown() { SelectQualityProfile(_qualityProfileIndex + 1); }
  void SelectQualityProfileUp() { SelectQualityProfile(std::max(0, _qualityProfileIndex - 1)); }
  void SelectQualityProfileMax() { SelectQualityProfile(0); }
  bool TryUpgradeQuality();
  void ApplyQualityProfile();  // the requested one

  std::string Stats() const;

 private:
  SettingsProvider& _settingsProvider;
  const std::vector<QualityProfile>& _profiles;
  int _qualityProfileIndex = -1, _requestedQualityProfileIndex = 0;
  int _maximalProfileIndex = 0;  // the plainest so far: only from there may it go up again
  float _fpsRate = 0, _fpsAvgRate = 0, _fpsMinRate = 0, _fpsMedRate = 0;
};

}  // namespace core
