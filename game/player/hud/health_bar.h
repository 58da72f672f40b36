#pragma once
// Shows the player's health. Stands beside a Slider that nobody can move.

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Slider;
}

namespace player {

class HealthManager;

class HealthBar : public engine::Component {
 public:
  bool animated = true;
  float duration = 0.3f;  // seconds
  float size = 1.2f;      // it swells so much when the health changes

  void Init(HealthManager& healthManager);
  void Starting() { SetValue(GetCurrentHealth()); }
  void Subscribe();
  void Unsubscribe();
  float GetCurrentHealth() const;  // 0 to 1
  void SetValue(float share);

 private:
  void AnimateSlider();
  engine::Ref<HealthManager> _healthManager;
  engine::Slider* _healthBarSlider = nullptr;
  engine::Tween _valueAnimation, _sizeAnimation;
};

}  // namespace player
