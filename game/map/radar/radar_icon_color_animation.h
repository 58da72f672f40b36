#pragma once
// The pulse of an icon: one colour after the other, also in a pause.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {
class Graphic;
}  // namespace engine

namespace map {

class RadarIconColorAnimation : public engine::Component {
 public:
  struct AnimationSettings {
    engine::Ref<engine::Graphic> Image;
    float Interval = 0.25f;  // seconds a colour
    std::vector<engine::Color> Colors;
    bool PlayOnEnable = false;
  };
  explicit RadarIconColorAnimation(AnimationSettings settings) : _settings(std::move(settings)) {}

  void Play() { SetPlaying(true); }
  void Stop() { SetPlaying(false); }
  void SetPlaying(bool playing);  // either way from the first colour

  void OnEnabled() override;
  void OnDisabled() override { Stop(); }
  void OnUpdate() override;

 private:
  void Show();
  AnimationSettings _settings;
  bool _playing = false;
  float _elapsed = 0;
};

}  // namespace map
