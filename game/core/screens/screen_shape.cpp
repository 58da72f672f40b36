#include "game/core/screens/screen_shape.h"

#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

namespace core {

bool IsLongPhone() {
  constexpr float kLow = 1040;  // units
  return engine::TheUi().ScreenSize().y / engine::Canvas::Scale() < kLow;
}

bool IsNarrowScreen() {
  const engine::Vec2 screen = engine::TheUi().ScreenSize();
  return screen.x < screen.y * 1.6f;
}

void SpotByLength::OnUpdate() {
  const bool isLong = IsLongPhone();
  if (std::exchange(_isLong, isLong) == isLong) return;
  const ScreenSpot& spot = isLong ? _onLongPhone : _usual;
  GetNode().Require<engine::Box>().SetPlace(spot.place, {-spot.x, -spot.y});  // a corner on the right
}

}  // namespace core
