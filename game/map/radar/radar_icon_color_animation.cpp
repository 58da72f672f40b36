#include "game/map/radar/radar_icon_color_animation.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/graphic.h"

namespace map {

void RadarIconColorAnimation::SetPlaying(bool playing) {
  _playing = playing;
  _elapsed = 0;
  Show();
}

void RadarIconColorAnimation::OnEnabled() {
  if (_settings.PlayOnEnable) Play();
}

void RadarIconColorAnimation::OnUpdate() {
  if (!_playing) return;
  _elapsed += engine::TheClock().UnscaledDeltaTime();
  Show();
}

void RadarIconColorAnimation::Show() {
  if (!_settings.Image || _settings.Colors.empty()) return;
  size_t step = size_t(_elapsed / std::max(_settings.Interval, 0.01f));
  _settings.Image->color = _settings.Colors[step % _settings.Colors.size()];
}

}  // namespace map
