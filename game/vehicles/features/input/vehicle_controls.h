#pragma once
// Ties a widget of the driving screen to what it steers. Each sits beside its widget.

#include <functional>

#include "engine/scene/component.h"

namespace vehicles {

// Tells where a stick points for as long as a thumb holds it, and once more when it is let go.
class VehicleStick : public engine::Component {
 public:
  explicit VehicleStick(std::function<void(engine::Vec2)> steer) : _steer(std::move(steer)) {}
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  std::function<void(engine::Vec2)> _steer;
  bool _wasHeld = false;
};

// The same for a button that is held. So of two pedals, the one that is still down counts. A tap lasts for a frame, or a
// gun would miss it.
class VehiclePedal : public engine::Component {
 public:
  explicit VehiclePedal(std::function<void(bool)> press) : _press(std::move(press)) {}
  void OnCreated() override;
  void OnUpdate() override;

 private:
  std::function<void(bool)> _press;
  int _pressedInFrame = -1;
  bool _isTap = false;  // it was let go in the same frame
};

}  // namespace vehicles
