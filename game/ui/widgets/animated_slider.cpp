#include "game/ui/widgets/animated_slider.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"

namespace ui {

engine::Slider& AnimatedSlider::Slider() const { return GetNode().Require<engine::Slider>(); }
float AnimatedSlider::Value() const { return Slider().Value(); }

void AnimatedSlider::SetValue(float value) {
  if (!IsActive()) return InitValue(value);
  _value = engine::Clamp(value, Slider().Min(), Slider().Max());
  if (!_isAnimated) _animation = StartCoroutine(Glide());
}

void AnimatedSlider::InitValue(float value) {
  StopCoroutine(std::exchange(_animation, {}));
  _isAnimated = false;
  Slider().SetValue(value);
}

// The glide ends with its node; without this the bar would wait for it for ever.
void AnimatedSlider::OnDisabled() {
  if (_isAnimated) InitValue(_value);
}

engine::Routine AnimatedSlider::Glide() {
  constexpr float kNear = 0.001f;
  _isAnimated = true;
  engine::Ref<engine::Slider> slider = Slider();
  float start = slider->Value(), end = _value, share = 0;
  while (share < 1 && std::fabs(end - slider->Value()) > kNear) {
    co_yield engine::Wait::Frame();
    if (!slider) break;
    share += engine::TheClock().DeltaTime() * speed;
    slider->SetValue(engine::Lerp(start, end, share));
  }
  _isAnimated = false;
  if (slider) slider->SetValue(_value);
}

}  // namespace ui
