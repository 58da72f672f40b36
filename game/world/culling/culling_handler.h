#pragma once

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace engine {
class Camera;
}

namespace world {

// Gives the scene's cameras the shadows and light effects of the settings. Not built yet: switching off what is far
// away.
class CullingHandler : public engine::Tracked {
 public:
  void Init(core::SettingsProvider& settingsProvider, std::vector<engine::Ref<engine::Camera>> cameras);
  void AddListeners();
  void RemoveListeners();
  void Starting() { UpdateCameraSettings(); }

 private:
  void UpdateCameraSettings();
  void OnQualityChanged(int) { UpdateCameraSettings(); }
  void OnStateChanged(bool) { UpdateCameraSettings(); }

  core::SettingsProvider* _settingsProvider = nullptr;
  std::vector<engine::Ref<engine::Camera>> _cameras;
};

}  // namespace world
