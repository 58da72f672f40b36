#include "game/player/swimming/player_underwater_view.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/player/swimming/player_swimming.h"

namespace player {

void PlayerUnderwaterView::Init(PlayerSwimming& playerSwimming) {
  _playerSwimming = playerSwimming;
  engine::Content& content = engine::TheContent();
  _murmur = GetNode().AddComponent<engine::AudioSource>(
      content.Find<engine::AudioClip>("sounds/underwater loop"), true);
  _murmur->group = content.Find<engine::MixerGroup>("mixer/player");
}

void PlayerUnderwaterView::OnLateUpdate() {
  if (!_playerSwimming) return;
  SetFade(engine::MoveTowards(_fade, _playerSwimming->IsUnderwater() ? 1 : 0,
                              engine::TheClock().DeltaTime() / fadeTime));
}

void PlayerUnderwaterView::SetFade(float fade) {
  if (fade == _fade) return;
  engine::TheRenderer().environment.underwaterFade = _fade = fade;
  if (!_murmur) return;
  _murmur->volume = fade;
  if (fade <= 0) {
    _murmur->Stop();
  } else if (!_murmur->IsPlaying()) {
    _murmur->Play();
  }
}

}  // namespace player
