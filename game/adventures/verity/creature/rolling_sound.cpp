/*
 * Plays a looped sound on a ball and sets its volume from how fast the ball moves over the ground.
 * AddTo puts the source and this component on the node; each frame then compares the place with
 * the last one.
 */
#include "game/adventures/verity/creature/rolling_sound.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace adventures {

void RollingSound::AddTo(engine::Node& ball) {
  auto& source = ball.AddComponent<engine::AudioSource>(
      engine::TheContent().Find<engine::AudioClip>("beasts/verity roll loop"), true);
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  source.spatialBlend = 1;
  source.maxDistance = 25;
  ball.AddComponent<RollingSound>(source);
}

// Without this the first frame would measure the way from an old place.
void RollingSound::OnEnabled() { _last = GetNode().Position(); }

void RollingSound::OnUpdate() {
  constexpr float kRolls = 0.3f, kLoud = 7, kSettles = 8;  // m/s, m/s, a second
  const float delta = engine::TheClock().DeltaTime();
  // A stopped clock would make the speed a division by zero.
  if (delta <= 0) return;
  const engine::Vec3 place = GetNode().Position();
  const float speed = (place - std::exchange(_last, place)).Flat().Length() / delta;
  // 3.5 m/s gives half the volume, 7 m/s and more the whole. Above 21 m/s it counts as moved by
  // hand and is silent.
  const float wanted =
      speed < kRolls || speed > 3 * kLoud ? 0 : std::min(speed / kLoud, 1.0f);  // or it was put there
  _source.volume += (wanted - _source.volume) * engine::Clamp01(delta * kSettles);
  // The easing only creeps towards zero, so a small threshold decides when to stop the source.
  const bool isHeard = _source.volume > 0.02f;
  if (isHeard && !_source.IsPlaying()) _source.Play();
  if (!isHeard && _source.IsPlaying()) _source.Stop();
}

}  // namespace adventures
