#pragma once

namespace player {

// Something that the player can use: the camera looks for it, the interact button calls it.
class IInteractable {
 public:
  virtual ~IInteractable() = default;
  virtual void Interact() = 0;
};

}  // namespace player
