#pragma once

#include "engine/render/cameras/virtual_camera.h"
#include "game/scene/objects/updatable.h"

namespace scene {

// Moves the scene's camera once a frame, after everything that it looks at or from.
class CameraManualUpdater : public ILateUpdatable {
 public:
  explicit CameraManualUpdater(engine::Ref<engine::CameraBrain> brain) : _brain(brain) {}
  void LateUpdateFrame() override {
    if (_brain) _brain->ManualUpdate();
  }

 private:
  engine::Ref<engine::CameraBrain> _brain;
};

}  // namespace scene
