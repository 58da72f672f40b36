#include "game/player/hud/health_bar.h"

#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "game/player/health/player_health.h"

namespace player {

void HealthBar::Init(HealthManager& healthManager) {
  _healthManager = healthManager;
  _healthBarSlider = &GetNode().Require<engine::Slider>();
}

void HealthBar::Subscribe() {
  _healthManager->OnDamage.Add(this, &HealthBar::AnimateSlider);
  _healthManager->OnHeal.Add(this, &HealthBar::AnimateSlider);
}
void HealthBar::Unsubscribe() {
  if (!_healthManager) return;
  _healthManager->OnDamage.Remove(this, &HealthBar::AnimateSlider);
  _healthManager->OnHeal.Remove(this, &HealthBar::AnimateSlider);
}

float HealthBar::GetCurrentHealth() const {
  return _healthManager ? float(_healthManager->Health()) / float(_healthManager->maxHealth) : 0;
}
void HealthBar::SetValue(float share) { _healthBarSlider->SetValue(share); }

void HealthBar::AnimateSlider() {
  float health = GetCurrentHealth();
  _valueAnimation.Stop();
  _sizeAnimation.Stop();
  if (!animated || !GetNode().IsActive()) return SetValue(health);
  _valueAnimation =
      engine::TheTweens().Float(this, _healthBarSlider->Value(), health,
                                [this](float value) { SetValue(value); }, {.duration = duration});
  // Out and back.
  _sizeAnimation = engine::TheTweens().Run(this,
                                           [this](float t) {
                                             float scale = 1 + (size - 1) * 4 * t * (1 - t);
                                             GetNode().SetLocalScale({scale, scale, scale});
                                           },
                                           {.duration = duration, .ease = engine::ease::Linear});
}

}  // namespace player
