#include "game/vehicles/features/input/vehicle_controls.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"

namespace vehicles {

void VehiclePedal::OnCreated() {
  auto& button = GetNode().Require<engine::HoldButton>();
  button.OnDown.Add(this, [this] {
    _pressedInFrame = engine::TheClock().FrameCount();
    _press(true);
  });
  button.OnUp.Add(this, [this] {
    _isTap = engine::TheClock().FrameCount() == _pressedInFrame;
    if (!_isTap) _press(false);
  });
}

void VehiclePedal::OnUpdate() {
  if (GetNode().Require<engine::HoldButton>().IsHeld()) return _press(true);
  if (!_isTap || engine::TheClock().FrameCount() == _pressedInFrame) return;
  _isTap = false;
  _press(false);
}

}  // namespace vehicles
