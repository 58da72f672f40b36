#pragma once
// A red flash over the whole picture when the player is hurt. Stands beside an Image.

#include "engine/anim/tween.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
}

namespace player {

class HealthManager;

class PlayerDamageScreenGFX : public engine::Component {
 public:
  float animationDuration = 0.8f;  // seconds

  void Init(HealthManager& healthManager);
  void Subscribe();
  void Unsubscribe();
  void OnDisabled() override;

 private:
  void PlayFlash();
  void End();
  engine::Ref<HealthManager> _healthManager;
  engine::Image* _image = nullptr;
  engine::Color _startColor, _endColor;
  engine::Tween _animation;
};

}  // namespace player
