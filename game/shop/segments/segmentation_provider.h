#pragma once
// Sorts the player into a group by how many adverts he watches of his own will. Each group has its own rules for those
// that come unasked.

#include <string>

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/state/storage/storage.h"

namespace services {
struct AdCompleteEvent;
}

namespace shop {

struct SegmentationData;

ENGINE_ENUM(SegmentNamesType, None, IAP, High, Low, Regular);

struct SegmentNames {
  static constexpr const char *None = "none", *IAP = "iap", *High = "ad_rw_high", *Low = "ad_rw_low",
                              *Regular = "ad_rw_regular";
  static const char* GetByEnumType(SegmentNamesType type);  // throws ArgumentError
};

class SegmentationProvider : public engine::Tracked {
 public:
  SegmentationProvider(core::SessionTimerProvider& session, core::ConfigProvider& config,
                       core::RegistrationProvider& registration, state::Storage<SegmentationData>& storage,
                       services::AdvertsProvider& adverts)
      : _session(session),
        _config(config),
        _registration(registration),
        _storage(storage),
        _adverts(adverts) {}
  engine::Event<const std::string&> OnSegmentChangedEvent;
  void AddListeners();
  void RemoveListeners();

  bool IsEnabled() const;
  std::string GetCurrentSegment() const;
  bool CanChangeSegment() const { return GetCurrentSegment() != SegmentNames::IAP; }
  SegmentRemoteData GetConfigSettings() const { return GetConfigSettings(GetCurrentSegment()); }
  SegmentRemoteData GetConfigSettings(const std::string& segment) const;
  static SegmentRemoteData GetDefaultSettings();
  void SendSegment(const std::string& segment);
  void ClearSegment();
  void SendSegmentDebug(SegmentNamesType type);  // it stays for the run

  int GetCurrentSession() const;
  int GetPlaytime() const;  // minutes
  int GetRewardCount() const;

 private:
  void PerformSegmentation();
  void OnMinute(int);
  void OnRewardedComplete();
  void OnRewardedPaid();
  void OnConfigUpdated();

  core::SessionTimerProvider& _session;
  core::ConfigProvider& _config;
  core::RegistrationProvider& _registration;
  state::Storage<SegmentationData>& _storage;
  services::AdvertsProvider& _adverts;
  int _completed = 0, _paid = 0;  // subscriptions
};

}  // namespace shop
