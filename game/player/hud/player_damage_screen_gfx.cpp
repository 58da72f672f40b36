#include "game/player/hud/player_damage_screen_gfx.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/graphic.h"
#include "game/player/health/player_health.h"

namespace player {

void PlayerDamageScreenGFX::Init(HealthManager& healthManager) {
  _healthManager = healthManager;
  _image = &GetNode().Require<engine::Image>();
  _startColor = _endColor = _image->color;
  _startColor.a = 1;
  _endColor.a = 0;
  End();
}

void PlayerDamageScreenGFX::Subscribe() {
  _healthManager->OnDamage.Add(this, &PlayerDamageScreenGFX::PlayFlash);
}
void PlayerDamageScreenGFX::Unsubscribe() {
  if (_healthManager) _healthManager->OnDamage.Remove(this, &PlayerDamageScreenGFX::PlayFlash);
}

void PlayerDamageScreenGFX::PlayFlash() {
  _animation.Stop();
  _image->SetEnabled(true);
  _animation = engine::TheTweens().Run(
      this, [this](float t) { _image->color = engine::Color::Lerp(_startColor, _endColor, t); },
      {.duration = animationDuration, .ease = engine::ease::Out, .onComplete = [this] { End(); }});
}

void PlayerDamageScreenGFX::End() {
  _image->color = _endColor;
  _image->SetEnabled(false);
}

void PlayerDamageScreenGFX::OnDisabled() {
  _animation.Stop();
  if (_image) End();
}

}  // namespace player
