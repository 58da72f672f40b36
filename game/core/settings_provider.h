/*
 * Reads the sensitivity from the stored settings on each call and keeps no copy of its own, so a
 * changed value in the storage shows at the next read.
 */
#pragma once

#include "engine/base/event.h"
#include "game/core/forward.h"
#include "game/state/save_machine.h"
#include "game/state/settings_storage.h"
#include "game/state/storage.h"

namespace core {

// Not built yet: settings are neither applied nor changed.
class SettingsProvider {
 public:
  SettingsProvider(state::Storage<state::SettingsStorage>& storage, SettingsData*, services::AdvertsProvider&,
                   SceneProvider&, ConfigProvider&)
      : _storage(storage) {}
  engine::Event<float> OnSensitivityChanged;
  float GetSensitivity() const { return _storage.GetData().GetSensitivity(); }  // of looking around
  void Initialize(TimeScaleProvider&, state::EventMachine&) {}
  void AddListeners() {}
  void RemoveListeners() {}

 private:
  // Borrowed, not owned: the storage has to outlive this provider.
  state::Storage<state::SettingsStorage>& _storage;
};

}  // namespace core
