#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace core {

// Not built yet: settings are neither applied nor changed.
class SettingsProvider {
 public:
  SettingsProvider(state::Storage<state::SettingsStorage>&, SettingsData*, services::AdvertsProvider&,
                   SceneProvider&, ConfigProvider&) {}
  void Initialize(TimeScaleProvider&, state::EventMachine&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace core
