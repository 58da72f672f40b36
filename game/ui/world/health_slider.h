#pragma once
// A health bar over somebody's head. The template "ui/health_slider" makes one.

#include "engine/scene/component.h"

namespace ui {

class AnimatedSlider;
class CameraFacedSticker;

class HealthSlider : public engine::Component {
 public:
  engine::Ref<AnimatedSlider> slider;
  engine::Ref<CameraFacedSticker> sticker;

  // Health from 0 to 1.
  void Init(engine::Node* target, float health);
  void SetHealth(float health);
};

}  // namespace ui
