#pragma once

namespace player {

// Something that a finger taps. Whoever plays by mouse or gamepad pulls the trigger while he looks at it from nearby, and
// then fires no shot.
class IClickable {
 public:
  virtual ~IClickable() = default;
  virtual void Click() = 0;
};

}  // namespace player
