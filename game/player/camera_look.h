#pragma once

#include "engine/scene/component.h"

namespace player {

// Not built yet: the camera does not turn.
class CameraLook : public engine::Component {
 public:
  bool canRotateCamera = true;
};

}  // namespace player
