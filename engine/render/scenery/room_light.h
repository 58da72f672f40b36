#pragma once
// Lamps that burn day and night: in a box round its node, along the world's axes, they stand in for sun and sky.
// Only the room that is nearest to the camera is lit.

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class RoomLight : public Component {
 public:
  RoomLight(Vec3 size, Color color) : size(size), color(color) {}
  Vec3 size;  // m; let it end within the walls
  Color color;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
