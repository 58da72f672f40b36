#pragma once
// Above 160 km/h a car is deeper in a thin wall after one step than the wall is thick, and would come out behind it. This
// holds it back so far that it only touches the wall, at its full speed.

#include "engine/scene/component.h"

namespace vehicles {

class WallGuard : public engine::Component {
 public:
  // From the middle of the node to the bumpers, and how high they are. Metres.
  WallGuard(float halfLength, float height) : _halfLength(halfLength), _height(height) {}
  void OnFixedUpdate() override;

 private:
  const float _halfLength, _height;
};

}  // namespace vehicles
