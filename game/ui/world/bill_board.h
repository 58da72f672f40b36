#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"

namespace ui {

// Keeps its node parallel to the screen. Its forward is the camera's, so a sheet on it reads the right way round.
class BillBoard : public engine::Component {
 public:
  void OnLateUpdate() override {
    if (const engine::Camera* camera = engine::Camera::Main())
      GetNode().SetRotation(engine::Quat::LookRotation(camera->GetNode().Forward(), camera->GetNode().Up()));
  }
  int UpdateOrder() const override { return 2000; }  // after the cameras have moved
};

}  // namespace ui
