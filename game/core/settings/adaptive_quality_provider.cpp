/*
 * Picks a quality profile by memory, battery and measured frame rate, and hands it to the
 * settings. Choosing and applying are separate: the select methods only set a requested index, and
 * ApplyQualityProfile makes it the current one and tells the listeners. Initialize does both at
 * once for the first profile. Later ones follow from SetFPSRate, then SelectQualityProfile, then
 * ApplyQualityProfile. The rate must be set before the decision, as it starts at 0 and would count
 * as too slow under any positive alert rate.
 */
#include "game/core/settings/adaptive_quality_provider.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/app/window.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/device/memory_observer_provider.h"
#include "game/core/device/weak_profile.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/text/composite_format.h"

namespace core {
namespace {

const AdaptiveQualityConfig& Rules() { return ConfigProvider::Config->AdaptiveQualityConfig; }

// A weak device takes only profiles of quality level 0. A negative battery level skips the battery
// test; otherwise a charge of 0.3 rules out a profile that needs 0.4.
bool Suits(const QualityProfile& profile, float memory, float battery) {
  return (!WeakProfile::IsActive() || profile.qualityLevel < 1) &&
         (battery < 0 || battery >= profile.battery) && memory >= float(profile.totalRam);
}

}  // namespace

AdaptiveQualityProvider::AdaptiveQualityProvider(SettingsProvider& settingsProvider)
    : _settingsProvider(settingsProvider), _profiles(settingsProvider.GetAdaptiveQualityProfiles()) {}

void AdaptiveQualityProvider::Initialize() {
  if (!IsEnabled() || IsInitialized()) return;
  // Without a graphics card it would come down to the plainest anyway, stuttering all the way. Pictures that are
  // taken off screen have time.
  bool isSlow = engine::TheRenderer().DrawsInSoftware() && engine::TheWindow().IsVisible();
  SelectQualityProfile(isSlow ? int(_profiles.size()) - 1 : 0);
  // The current index is still -1, so even a request for profile 0 counts as a change and is
  // applied.
  ApplyQualityProfile();
}

void AdaptiveQualityProvider::AddListeners() {
  _settingsProvider.OnQualityChanged.Add(this, &AdaptiveQualityProvider::OnQualityChanged);
}
void AdaptiveQualityProvider::RemoveListeners() {
  _settingsProvider.OnQualityChanged.Remove(this, &AdaptiveQualityProvider::OnQualityChanged);
}

// The level is ignored, since the settings are asked instead. SetAdaptiveQuality raises this same
// event again; the nested call ends there because the profile's name is already the one in force.
void AdaptiveQualityProvider::OnQualityChanged(int) {
  if (!IsEnabled()) {
    _settingsProvider.SetAdaptiveQuality(QualityProfile::Zero);
  } else if (IsInitialized()) {
    _settingsProvider.SetAdaptiveQuality(GetQualityProfile());  // Auto again: where it was
  } else {
    Initialize();
  }
}

bool AdaptiveQualityProvider::IsEnabled() const { return _settingsProvider.IsAdaptiveQualityEnabled(); }
bool AdaptiveQualityProvider::IsBannedEnabled() const {
  return !IsEnabled() || !Rules().bannerControl || GetQualityProfile().banner;
}
float AdaptiveQualityProvider::GetPercentileMultiplier() const { return Rules().percentileFpsRate; }

const QualityProfile& AdaptiveQualityProvider::GetQualityProfile() const {
  static const QualityProfile off = [] {
    QualityProfile profile;
    profile.name = "off";
    profile.banner = true;
    return profile;
  }();
  return IsInitialized() ? _profiles[size_t(_qualityProfileIndex)] : off;
}

void AdaptiveQualityProvider::SetFPSRate(float rate, float avg, float min, float med) {
  _fpsRate = rate;
  _fpsAvgRate = avg;
  _fpsMinRate = min;
  _fpsMedRate = med;
}

AdaptiveQualityProvider::Decision AdaptiveQualityProvider::SelectQualityProfile(bool canUpgrade) {
  // The alert comes before any upgrade. With an alert rate of 25, a measured 24 goes down and
  // exactly 25 does not.
  if ((IsLowQuality() ? Rules().alertLowQualityFpsRate : Rules().alertFpsRate) > _fpsRate) {
    SelectQualityProfileDown();
    return {};
  }
  if (!CanUpgradeQuality() || !canUpgrade) return {};
  bool upgraded = TryUpgradeQuality();
  return {upgraded, !upgraded};
}

// Going down from the last of three profiles starts at 3, is cut to 2 and so requests no change.
// With an empty list the index becomes -1, equal to the initial current index, and nothing is ever
// applied.
void AdaptiveQualityProvider::SelectQualityProfile(int startIndex) {
  float memory = MemoryObserverProvider::GetTotalMemoryRounded();
  float battery = engine::TheApplication().BatteryLevel();
  int last = int(_profiles.size()) - 1;
  int index = std::min(startIndex, last);
  while (index < last && !Suits(_profiles[size_t(index)], memory, battery)) ++index;
  _requestedQualityProfileIndex = index;
}

// True means that the rate was high enough, not that the profile will change: if the better one
// does not suit the device, the search moves on and may end at the current index again.
bool AdaptiveQualityProvider::TryUpgradeQuality() {
  if (!CanUpgradeQuality() || _fpsRate <= Rules().tierUpFpsRate) return false;
  SelectQualityProfileUp();
  return true;
}

void AdaptiveQualityProvider::ApplyQualityProfile() {
  if (!IsRequestedQualityProfile()) return;
  // Set before the settings are told: their event comes back to OnQualityChanged, which would
  // otherwise find no profile yet and start Initialize again.
  _qualityProfileIndex = _requestedQualityProfileIndex;
  // After 0, 1, 2 and back to 1 the maximum stays 2, so CanUpgradeQuality is false at 1 until the
  // quality has dropped to 2 again.
  _maximalProfileIndex = std::max(_maximalProfileIndex, _qualityProfileIndex);
  _settingsProvider.SetAdaptiveQuality(GetQualityProfile());
  OnAdaptiveQualityProfileChanged(GetQualityProfile());
}

// The RAM under "Current" is the unrounded figure, while profiles are chosen by the rounded one,
// so the two can differ near a limit.
std::string AdaptiveQualityProvider::Stats() const {
  const QualityProfile& profile = GetQualityProfile();
  const engine::Application& device = engine::TheApplication();
  return Format("Enabled: {0}\n", {IsEnabled()}) + "Name: " + profile.name +
         "\nQualityLevel: " + NameOf(engine::QualityLevel(profile.qualityLevel)) + "\n" +
         Format("Max FPS: {0}\n", {profile.MaxFps()}) + "\nRequirements\n" +
         Format("Batter: {0}\n", {profile.battery}) + Format("RAM: {0}\n", {profile.totalRam}) +
         Format("Alert FPS: {0:F1}\n", {Rules().alertFpsRate}) +
         Format("Alert Low Quality FPS: {0:F1}\n", {Rules().alertLowQualityFpsRate}) +
         Format("FPS percentile: {0:F2}\n", {Rules().percentileFpsRate}) + "\nCurrent\n" +
         Format("Target FPS: {0:F1}\n", {device.performance.frameRate}) +
         Format("FPS rate: {0:F1}, min: {1:F1}, avg: {2:F1}, med: {3:F1}\n",
                {_fpsRate, _fpsMinRate, _fpsAvgRate, _fpsMedRate}) +
         Format("RAM.: {0}\n", {device.SystemMemoryMb()}) +
         Format("Battery: {0:F1}", {device.BatteryLevel()});
}

}  // namespace core
