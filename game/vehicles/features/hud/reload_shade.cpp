/*
 * Draws the time that a weapon still needs as a round shade that shrinks.
 */
#include "game/vehicles/features/hud/reload_shade.h"

#include <algorithm>

#include "engine/ui/graphic.h"

namespace vehicles {

engine::make::Element ReloadShade::Make(float size) {
  return engine::make::Picture("Reload", size, size).Center().Tint("track").Do([size](engine::Node& node) {
    auto& self = node.AddComponent<ReloadShade>();
    engine::Image& image = node.Require<engine::Image>();
    image.blocksTouches = false;
    image.radius = size / 2;
    image.filling = engine::Image::Filling::Radial;
    image.fillsBackwards = true;
    image.fill = 0;
    self._image = image;
  });
}

void ReloadShade::OnUpdate() {
  float left = secondsLeft ? secondsLeft() : 0;
  // The longest time seen counts as the whole: 4 s left fills it, 1 s left gives 0.25. Zero
  // forgets it, so a shorter reload also starts full.
  _wholeReload = left > 0 ? std::max(_wholeReload, left) : 0;
  _image->fill = left > 0 ? left / _wholeReload : 0;
}

}  // namespace vehicles
