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

float SizedForThumbs::Scale() {
  constexpr float kOnTablet = 0.64f;
  return IsNarrowScreen() ? kOnTablet : 1;
}

void SizedForThumbs::OnUpdate() {
  auto& box = GetNode().Require<engine::Box>();
  engine::Canvas* canvas = box.GetCanvas();
  if (!canvas) return;
  const float scale = Scale();
  const engine::Vec2 room = canvas->ActualSize();
  if (room == _room && scale == _scale) return;
  _room = room, _scale = scale;
  // It fills the screen as before, and keeps to its lower edge.
  const engine::Vec2 more = room * (1 / scale - 1);
  box.SetPivot({0.5f, 0});
  box.Fill(-more.x / 2, -more.y, -more.x / 2, 0);
  GetNode().SetLocalScale({scale, scale, 1});
}

void SpotByLength::OnUpdate() {
  const bool isLong = IsLongPhone();
  if (std::exchange(_isLong, isLong) == isLong) return;
  const ScreenSpot& spot = isLong ? _onLongPhone : _usual;
  GetNode().Require<engine::Box>().SetPlace(spot.place, {-spot.x, -spot.y});  // a corner on the right
}

}  // namespace core
