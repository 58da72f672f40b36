#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace vehicles {

// Ties a button that is held to what it does in a vehicle. Of two pedals, the one that is still down counts. A tap lasts
// for a frame, or a gun would miss it.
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
