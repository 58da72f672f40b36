#include "game/shop/segments/segmentation_provider.h"

#include "engine/base/errors.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/time/deadline.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/session_timer_provider.h"
#include "game/core/time/times.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/shop/segments/segmentation_data.h"

namespace shop {

static const core::Config& TheConfig() { return *core::ConfigProvider::Config; }

const char* SegmentNames::GetByEnumType(SegmentNamesType type) {
  switch (type) {
    case SegmentNamesType::None:
      return None;
    case SegmentNamesType::IAP:
      return IAP;
    case SegmentNamesType::High:
      return High;
    case SegmentNamesType::Low:
      return Low;
    case SegmentNamesType::Regular:
      return Regular;
  }
  throw engine::ArgumentError("enumType");
}

// --- when he is sorted ---

void SegmentationProvider::AddListeners() {
  _session.OnSessionMinuteChangedEvent.Add(this, &SegmentationProvider::OnMinute);
  _completed = _adverts.OnRewardedCompleteEvent.Add(this, [this](const auto&...) { OnRewardedComplete(); });
  _paid = _adverts.OnRewardedPaidCounterUpdatedEvent.Add(this, [this](const auto&...) { OnRewardedPaid(); });
  _config.OnConfigUpdatedEvent.Add(this, &SegmentationProvider::OnConfigUpdated);
}
void SegmentationProvider::RemoveListeners() {
  _session.OnSessionMinuteChangedEvent.Remove(this, &SegmentationProvider::OnMinute);
  _adverts.OnRewardedCompleteEvent.Remove(_completed);
  _adverts.OnRewardedPaidCounterUpdatedEvent.Remove(_paid);
  _config.OnConfigUpdatedEvent.Remove(this, &SegmentationProvider::OnConfigUpdated);
}

void SegmentationProvider::OnMinute(int) {
  const SegmentationConfig& config = TheConfig().SegmentationConfig;
  const bool isDue = config.playtime == 0 ? GetPlaytime() == 0 : GetPlaytime() % config.playtime == 0;
  if (isDue && GetCurrentSession() >= config.sessionNumber) PerformSegmentation();
}
void SegmentationProvider::OnRewardedComplete() {
  if (!TheConfig().SegmentationConfig.triggerPaid) PerformSegmentation();
}
void SegmentationProvider::OnRewardedPaid() {
  if (TheConfig().SegmentationConfig.triggerPaid) PerformSegmentation();
}
void SegmentationProvider::OnConfigUpdated() {
  if (!IsEnabled()) ClearSegment();
}

void SegmentationProvider::PerformSegmentation() {
  if (!IsEnabled() || !CanChangeSegment()) return;
  const SegmentationConfig& config = TheConfig().SegmentationConfig;
  const int minutes = GetPlaytime();
  if (minutes < 1) return SendSegment(SegmentNames::Regular);
  const float rate = float(GetRewardCount()) / float(minutes);
  SendSegment(rate >= config.countAdvertisementHigh  ? SegmentNames::High
              : rate <= config.countAdvertisementLow ? SegmentNames::Low
                                                     : SegmentNames::Regular);
}

bool SegmentationProvider::IsEnabled() const { return TheConfig().SegmentationEnabled; }
int SegmentationProvider::GetCurrentSession() const { return _registration.GetSessions(); }
int SegmentationProvider::GetPlaytime() const { return _registration.GetPlayTimeMinutes(); }
int SegmentationProvider::GetRewardCount() const {
  const auto& counts = _adverts.GetStorageData();
  return int(TheConfig().SegmentationConfig.triggerPaid ? counts.rewardedPaid : counts.rewardedComplete);
}

// --- what it means ---

std::string SegmentationProvider::GetCurrentSegment() const {
  const std::string& segment = _storage.GetData().currentSegment;
  return segment.empty() ? SegmentNames::None : segment;
}

SegmentRemoteData SegmentationProvider::GetDefaultSettings() {
  return TheConfig().AdConfig.DefaultSegmentRemoteData();
}

SegmentRemoteData SegmentationProvider::GetConfigSettings(const std::string& segment) const {
  if (segment == SegmentNames::None) return GetDefaultSettings();
  const SegmentationSegments& segments = TheConfig().SegmentationSegments;
  SegmentRemoteData settings = segment == SegmentNames::IAP    ? segments.iap
                               : segment == SegmentNames::High ? segments.adRwHigh
                               : segment == SegmentNames::Low  ? segments.adRwLow
                                                               : segments.adRwRegular;
  if (!settings.enabled) return GetDefaultSettings();
  if (!settings.useTimers) return settings;
  SegmentationData& data = _storage.GetData();
  const int64_t now = core::Times::UtcNowDateTimeSeconds();
  const SegmentationConfig& config = TheConfig().SegmentationConfig;
  const auto mend = [&](int64_t& time, float days) {
    if (core::MendDeadline(time, now, int64_t(days * core::Times::SecondsInDay))) _storage.RequestFlush();
  };
  mend(data.dateInterstitialActivation, config.countDaysInterstitialDisabled);
  mend(data.dateBannerActivation, config.countDaysBannerDisabled);
  if (data.dateInterstitialActivation != 0 && data.dateInterstitialActivation >= now)
    settings.adInterstitialEnabled = false;
  if (data.dateBannerActivation != 0 && data.dateBannerActivation >= now) settings.adBannerEnabled = false;
  return settings;
}

void SegmentationProvider::SendSegment(const std::string& segment) {
  if (!IsEnabled()) return;
  const bool usesTimers = GetConfigSettings(segment).useTimers;
  if (segment == GetCurrentSegment() && !usesTimers) return;
  SegmentationData& data = _storage.GetData();
  if (usesTimers) {
    const SegmentationConfig& config = TheConfig().SegmentationConfig;
    const auto after = [now = float(core::Times::UtcNowDateTimeSeconds())](float days) {
      return int64_t(now + days * core::Times::SecondsInDay);
    };
    data.SetDateInterstitialActivation(after(config.countDaysInterstitialDisabled));
    data.SetDateBannerActivation(after(config.countDaysBannerDisabled));
  }
  data.SetSegment(segment);
  _storage.Flush();
  OnSegmentChangedEvent(segment);
}

void SegmentationProvider::ClearSegment() {
  if (GetCurrentSegment() == SegmentNames::None) return;
  _storage.GetData().SetSegment(SegmentNames::None);
  _storage.Flush();
  OnSegmentChangedEvent(SegmentNames::None);
}

void SegmentationProvider::SendSegmentDebug(SegmentNamesType type) {
  const char* segment = SegmentNames::GetByEnumType(type);
  if (!CanChangeSegment()) ClearSegment();
  SendSegment(segment);
  _session.OnSessionMinuteChangedEvent.Remove(this, &SegmentationProvider::OnMinute);
}

}  // namespace shop
