#pragma once

#include <functional>

#include "engine/ui/make.h"

namespace engine {
class Image;
}

namespace vehicles {

// Lies over the round button of a vehicle's weapon and runs out while the weapon reloads. The button can still be
// pressed: a shot that is asked for a moment too early goes off when the weapon is ready.
class ReloadShade : public engine::Component {
 public:
  static engine::make::Element Make(float size);

  std::function<float()> secondsLeft;

  void OnUpdate() override;

 private:
  engine::Ref<engine::Image> _image;
  float _wholeReload = 0;  // seconds; 0 while the weapon is ready
};

}  // namespace vehicles
