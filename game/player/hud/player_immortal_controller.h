#pragma once
// While the player is immortal, a bar of the time that is left stands in place of his health.

#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"

namespace ui {
class AnimatedSlider;
}

namespace player {

class PlayerImmortalFeature;

class PlayerImmortalController {
 public:
  PlayerImmortalController(PlayerImmortalFeature& feature, engine::Node& health, engine::Node& immortal,
                           ui::AnimatedSlider& immortalSlider);
  void OnEnable();  // whenever the display is shown
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void Show(bool isImmortal);

  engine::Ref<PlayerImmortalFeature> _feature;
  engine::Ref<engine::Node> _health, _immortal;
  engine::Ref<ui::AnimatedSlider> _immortalSlider;
  core::Subscriptions _listening;
};

}  // namespace player
