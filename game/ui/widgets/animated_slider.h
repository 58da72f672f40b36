#pragma once
// A bar that glides to each new value. Stands beside its Slider:
//
//   pieces::Gauge("Health", "heart", "danger", 272).Component<AnimatedSlider>().Keep(_health)

#include "engine/scene/component.h"

namespace engine {
class Slider;
}

namespace ui {

class AnimatedSlider : public engine::Component {
 public:
  explicit AnimatedSlider(float speed = 10) : speed(speed) {}
  float speed;  // a glide takes 1 / speed seconds

  engine::Slider& Slider() const;
  float Value() const;  // what it shows now

  // At once while it is switched off. A value that arrives during a glide is jumped to at the glide's end.
  void SetValue(float value);
  void InitValue(float value);  // always at once

  void OnDisabled() override;

 private:
  engine::Routine Glide();

  float _value = 0;
  bool _isAnimated = false;
  engine::RoutineHandle _animation;
};

}  // namespace ui
