#pragma once

#include "game/core/forward.h"
#include "game/shop/segmentation_settings_data.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: players are not sorted into segments, so everybody has the settings of none.
class SegmentationProvider {
 public:
  SegmentationProvider(core::SessionTimerProvider&, core::ConfigProvider&, core::RegistrationProvider&,
                       state::Storage<state::SegmentationData>&, services::AdvertsProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
  bool IsEnabled() const { return false; }
  SegmentRemoteData GetConfigSettings() const;
};

}  // namespace shop
