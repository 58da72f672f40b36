#pragma once

#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/state/storage/storage.h"

namespace shop {

struct SegmentationData;

// Not built yet: players are not sorted into segments, so everybody has the settings of none.
class SegmentationProvider {
 public:
  SegmentationProvider(core::SessionTimerProvider&, core::ConfigProvider&, core::RegistrationProvider&,
                       state::Storage<SegmentationData>&, services::AdvertsProvider&) {}
  engine::Event<const std::string&> OnSegmentChangedEvent;
  void AddListeners() {}
  void RemoveListeners() {}
  std::string GetCurrentSegment() const { return "none"; }
  bool IsEnabled() const { return false; }
  SegmentRemoteData GetConfigSettings() const;
};

}  // namespace shop
