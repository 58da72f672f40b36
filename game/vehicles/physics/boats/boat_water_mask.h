#pragma once
// Keeps the sea out of an open boat, as long as it floats upright and the water stands below its rim. Beside a
// SeaMask, on a node of its own below the boat.

#include "engine/scene/component.h"

namespace engine {
class SeaMask;
}

namespace vehicles {

class BoatController;

class BoatWaterMask : public engine::Component {
 public:
  BoatWaterMask(const BoatController& controller, engine::SeaMask& mask)
      : _controller(controller), _mask(mask) {}

  // m in the boat's frame. From the second up, the mask's outline fits into the hull.
  float rimHeight = 0, sectionHeight = 0;
  float surfaceOffset = 0.2f;  // m that it lies above the water
  void Setup(float rim, float section) { rimHeight = rim, sectionHeight = section; }

  void OnLateUpdate() override;

 private:
  const BoatController& _controller;
  engine::SeaMask& _mask;
};

}  // namespace vehicles
