#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine
namespace ui {
class UIButtonCooldown;
}

namespace weapons {

// The pictures of all fire buttons on the screen, and their rests.
class PlayerUIControlsStateManager : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Image>> fireIcons;
  const engine::Sprite* defaultFireIcon = nullptr;
  std::vector<engine::Ref<ui::UIButtonCooldown>> fireButtonCooldowns;

  void SetDefaultFireIcon() { SetFireIcon(defaultFireIcon); }
  void SetFireIcon(const engine::Sprite* sprite);
  void ResetFireCooldowns();
  void SetFireCooldowns(float seconds);
};

}  // namespace weapons
