#pragma once
// Beside the camera: through a scope, panes and walls far away no longer flicker through each other.

#include "engine/scene/component.h"

namespace engine {
class VirtualCamera;
}

namespace player {

class DistantView : public engine::Component {
 public:
  explicit DistantView(const engine::VirtualCamera& eyes) : _eyes(eyes) {}
  void OnCreated() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1002; }  // after the shake

 private:
  // Metres ahead that are free of anything he could see.
  float FreeWay() const;

  engine::Ref<const engine::VirtualCamera> _eyes;
  float _near = 0;  // m, of the plain view
};

}  // namespace player
