#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace player {

class PlayerController;

// Makes kerbs and stairs soft for the eye: the view rises and sinks a little later than the body. Moves its node up and
// down within the camera's pivot.
class StepSmoother : public engine::Component {
 public:
  explicit StepSmoother(float seconds) : seconds(seconds) {}
  float seconds;  // that the view takes for a step

  void OnCreated() override;
  void OnEnabled() override { _offset = _speed = 0; }
  void OnLateUpdate() override;

 private:
  engine::Ref<PlayerController> _playerController;
  float _lastHeight = 0, _offset = 0, _speed = 0;
};

}  // namespace player
