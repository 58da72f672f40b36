#pragma once
// Beside the camera: through a scope, panes and walls far away no longer flicker through each other.

#include "engine/scene/component.h"

namespace player {

class DistantView : public engine::Component {
 public:
  void OnCreated() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1002; }  // after the shake

 private:
  // Metres ahead that are free of anything he could see.
  float FreeWay() const;

  float _near = 0;  // m, of the plain view
};

}  // namespace player
